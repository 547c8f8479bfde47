import { BoxGeometry, type BufferGeometry } from "three";
import type { Steps } from "../../../../core/steps";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import type { Place, Side } from "../../../records";
import type { RoadsideThing } from "../../../road/section/roadsideThings";
import { apartAlong } from "../../../routes/loopDistance";
import { hash3 } from "../../../space/random";
import { addStill, composeMatrix, localFrame, paintGeometry } from "../../eggs/eggShapes";
import { withSurface } from "../../eggs/route/withSurface";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { putFence } from "../../placement/fence";
import { isLamp } from "../../placement/isLamp";
import type { Placed } from "../../placement/placed";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { villageHomes } from "../../villages/homes";
import { isOpenRoadside } from "../../villages/openRoadside";
import type { EggSink } from "../eggSink";
import { gardenFence } from "./gardens";

/** Between two pieces of a wall. Whatever is wider is a road, or the village's end. */
const [narrowestM, widestM] = [2, 12];
/** What two leaves of a gate can close. */
const widestGateM = 4.6;
const leafM = 1.7;
/** Of its leaves, one stands open for a car, and the other one is ajar. */
const [wideOpenRad, ajarRad] = [1.35, 0.3];
const highM = 1.05;
const slatM = 0.12;
const wood = 0x7A6A55;

/** An opening in the wall before a village's houses. */
interface Opening { from: number; to: number; side: Side; lat: number }

/** Gates stand open where drives lead through a village's walls; other gaps are closed by the fence of its gardens. */
export function* placeVillageGates(placer: SectionPlacer, sink: EggSink): Steps {
  const { world, world: { def, route }, section } = placer;
  const villages = def.villages.flatMap((_, village) => world.sections.some((other) => Math.abs(other.i - section.i) < 2 && other.villages.includes(village)) ? [village] : []);
  const drives = villages.flatMap((village) => villageHomes(world, village).lanes);
  for (const opening of wallOpenings(placer.ground.road.things)) {
    const { from, to, side, lat } = opening;
    const middleM = (from + to) / 2;
    if (middleM < section.a || middleM >= section.b || !isOpenRoadside(world, middleM, side)) continue;
    if (drives.some((drive) => drive.side === side && from < drive.atM && drive.atM < to)) {
      if (to - from > widestGateM) continue;
      const isFirstOpen = hash3(Math.round(middleM), side, 33) < 0.5;
      for (const [hingeM, way] of [[from, 1], [to, -1]] as const) {
        const openRad = way > 0 === isFirstOpen ? wideOpenRad : ajarRad;
        const [hingeX, hingeZ] = placer.ground.side(hingeM, lat);
        const [x, z] = placer.ground.side(hingeM + way * Math.cos(openRad) * leafM / 2, lat + side * Math.sin(openRad) * leafM / 2);
        if (placer.isRoadsideFree(hingeM, x, z, 0.1, isLampPost)) addStill({ sink }, gateLeaf(), localFrame(x, placer.groundAt(x, z), z, Math.atan2(x - hingeX, z - hingeZ)));
      }
    } else {
      const awayM = (village: number) => apartAlong(route, def.villages[village].at * route.length, middleM);
      const nearest = villages.toSorted((one, other) => awayM(one) - awayM(other))[0];
      // Without gardens, people still have fences.
      closeGap(placer, opening, (gardenFence(placer, nearest) ?? themeCatalogProps(world.theme.id).pasture.find(({ name }) => placer.shelf.has(name)))?.name);
    }
    yield;
  }
}

/** They stand before the wall. */
const isLampPost = ({ name }: Placed): boolean => isLamp(name);

function wallOpenings(things: readonly RoadsideThing[]): Opening[] {
  return ([-1, 1] as const).flatMap((side) => {
    const walls = things.filter(({ isVillageWall, left }) => isVillageWall && left * side > 0).toSorted((one, other) => one.a - other.a);
    return walls.slice(1).flatMap(({ a, left, right }, i) => {
      const widthM = a - walls[i].b;
      return widthM > narrowestM && widthM < widestM ? [{ from: walls[i].b, to: a, side, lat: (left + right) / 2 }] : [];
    });
  });
}

function closeGap(placer: SectionPlacer, { from, to, lat }: Opening, name: string | undefined): void {
  const span = name === undefined ? undefined : placer.shelf.span(name);
  if (!name || !span) return;
  const pieces = Math.max(1, Math.round((to - from) / span.len));
  const lengthM = (to - from) / pieces;
  const places = Array.from({ length: pieces }, (_, k) => from + (k + 0.5) * lengthM).map((atM) => ({ atM, place: placer.ground.side(atM, lat) }));
  const hasRoom = ({ atM, place }: { atM: number; place: Place }) => placer.isRoadsideFree(atM, ...place, lengthM / 2 - 0.1, isLampPost);
  if (!places.every(hasRoom)) return;
  for (const { atM, place } of places) putFence(placer, name, ...place, placer.ground.roadYaw(atM) + Math.PI / 2, lengthM);
}

function gateLeaf(): BufferGeometry[] {
  const box = (w: number, h: number, d: number, y: number, z: number) => withSurface(paintGeometry(new BoxGeometry(w, h, d), wood, composeMatrix(0, y, z)), surfaceKinds.holz);
  const slats = [0.25, 0.57, 0.89].map((y) => box(0.03, slatM, leafM, y, 0));
  return [...slats, ...[-1, 1].map((end) => box(0.06, highM, 0.07, highM / 2 + 0.06, end * (leafM / 2 - 0.04)))];
}
