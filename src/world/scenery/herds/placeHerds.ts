import type { Steps } from "../../../core/steps";
import type { CropFields, Place } from "../../records";
import { hash3 } from "../../space/random";
import { cropPlotAt } from "../../terrain/cropLattice";
import { isLandAnimal } from "../catalog/animalTraits";
import { catalogHerdSpecs, type HerdSpec } from "../catalog/herds";
import { propModels } from "../catalog/propModels";
import { themeCatalogProps } from "../catalog/themeCatalogProps";
import { themeDecorKits, themeHerds } from "../catalog/themeDecorKits";
import { pickSeeded } from "../placement/draws";
import { footprintOf, isInRoadside, overlapM } from "../placement/footprint";
import type { HousePlot } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { herdPlaces } from "./herdPlaces";
import { type PenFence, penPieces, putPen } from "./pen";

const triesPerHerd = 40;
const triesPerPause = 8;
const usualOff = [16, 66] as const;
/** Least distance between a road and the animals that shun it, between fields. */
const shyM = 70;
const penShare = 0.55;
/** Width of the strip along the road in which tame animals rather graze: from 45 m off, a cow is a speck. */
const besideM = 14;
const fenceRoomM = 14;
const nextPastureM = 15;
/**
 * Metres below a world's snow line up to which tame herds graze. The line wavers: from there up, patches of snow lie in
 * the grass.
 */
const lastGrassM = 60;

interface Pasture {
  x: number;
  z: number;
  /** Radians: its fences run along (cos, sin) in x and z, and across. */
  angle: number;
  spreadM: number;
  /** Distance from the road to the nearest animal. */
  roadM: number;
  fence?: PenFence;
}

/** Grazing herds, some behind fences, and wild animals further off. */
export function* placeHerds(placer: SectionPlacer): Steps {
  const {
    world: { theme, def },
    section: { i },
    shelf,
    km,
    random,
    streamA,
    streamB,
  } = placer;
  const own = themeHerds(theme.id);
  const others = catalogHerdSpecs(
    themeCatalogProps(theme.id).animals.filter(({ name }) => isLandAnimal(name) && shelf.has(name)),
  );
  const fence = pastureFence(placer);
  for (const [k, herd] of [...own, ...others].entries()) {
    const draw = k === 0 ? streamA : k < own.length ? streamB : random;
    const wanted = shelf.has(herd.def.name) ? Math.floor(herd.perKm * km + hash3(i, 1 + 13 * k, def.seed)) : 0;
    for (let tries = wanted * triesPerHerd, placed = 0; placed < wanted && tries > 0; tries--) {
      if (tries % triesPerPause === 0) yield;
      const pasture = findPasture(placer, herd, fence, draw, tries % 3 > 0);
      if (!pasture) continue;
      placeHerd(placer, herd, pasture, draw);
      placed++;
      yield;
    }
    yield;
  }
}

function pastureFence({ world: { theme, def }, section: { i }, shelf }: SectionPlacer): PenFence | undefined {
  const fences = themeDecorKits[theme.id].pens ? [propModels.rail] : themeCatalogProps(theme.id).pasture;
  const name = pickSeeded(
    fences.filter((fence) => shelf.has(fence.name)),
    i,
    9,
    def.seed,
  )?.name;
  const span = name && shelf.span(name);
  return span ? { name, lengthM: span.len } : undefined;
}

/** Looks for a pasture once, near the road or anywhere. */
function findPasture(
  placer: SectionPlacer,
  { def: { name }, spread, off = usualOff, free, wild }: HerdSpec,
  fence: PenFence | undefined,
  draw: () => number,
  isNear: boolean,
): Pasture | undefined {
  const {
    world: { theme, grid, route },
    section: { a, b },
  } = placer;
  const spreadM = spread ?? (name === propModels.sheep.name ? 18 : 22);
  const fromM = a + draw() * (b - a);
  const side = draw() < 0.5 ? -1 : 1;
  // A fence around them needs its room beside the road.
  const nearestM = isNear && !wild && !free ? Math.max(off[0], spreadM / 2 + fenceRoomM) : off[0];
  const farthestM = isNear && !wild ? Math.min(off[1], nearestM + besideM) : off[1];
  const lateralM = side * (nearestM + draw() * (farthestM - nearestM));
  const {
    fields,
    ground: { snowLine },
  } = theme;
  const atM = fields && !wild ? nextPasture(placer, fields, fromM, lateralM, Math.min(12, spreadM)) : fromM;
  if (atM === undefined) return undefined;
  const [x, z] = placer.ground.side(atM, lateralM);
  if (!wild && snowLine > 0 && placer.groundAt(x, z) - route.minAlt > snowLine - lastGrassM) return undefined;
  if (fields && wild && grid.dRoadAt(x, z) < shyM) return undefined;
  const roadM = off[0] - 2;
  if (!placer.ground.isFree(x, z, Math.min(8, spreadM / 2), Math.min(14, roadM))) return undefined;
  const { dirX, dirZ } = route.pointAt(atM);
  const isFenced =
    !free && !wild && (fields ? themeDecorKits[theme.id].pens : hash3(Math.round(x), Math.round(z), 23) < penShare);
  return {
    x,
    z,
    spreadM,
    roadM: Math.min(12, roadM),
    angle: fields ? (fields.angle * Math.PI) / 180 : Math.atan2(dirZ, dirX),
    ...(isFenced && { fence }),
  };
}

/** Between vines and grain there are few pastures: a herd moves on along the road until it comes to one. */
function nextPasture(
  placer: SectionPlacer,
  fields: CropFields,
  fromM: number,
  lateralM: number,
  roomM: number,
): number | undefined {
  for (let atM = fromM; atM < placer.section.b; atM += nextPastureM) {
    const { crop, edge } = cropPlotAt(fields, placer.world.def.seed, ...placer.ground.side(atM, lateralM));
    if (edge >= roomM && fields.crops[crop].kind === "pasture") return atM;
  }
  return undefined;
}

function placeHerd(
  placer: SectionPlacer,
  { def: { name }, min, max }: HerdSpec,
  { x, z, angle, spreadM, roadM, fence }: Pasture,
  draw: () => number,
): void {
  const count = min + Math.floor(draw() * (max - min + 1));
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  const toWorld = ([u, v]: Place): Place => [x + u * cos - v * sin, z + u * sin + v * cos];
  const size = placer.shelf.size(name)!;
  const places = herdPlaces(count, spreadM, size, draw, (place) => placer.ground.isFree(...toWorld(place), 0.6, roadM));
  // Planned before the animals take the ground that the fence runs around.
  const pen = fence && places.length > 0 ? penPieces(placer, [x, z], angle, spreadM / 2 + 4, fence) : undefined;
  const taken: HousePlot[] = [];
  for (const { place, yaw } of places) {
    const [atX, atZ] = toWorld(place);
    const scale = 0.85 + 0.3 * draw();
    const ground = footprintOf({ x: atX, z: atZ, yaw: acrossSlope(placer, atX, atZ, yaw - angle), scale }, size);
    // On a slope they turn, and may have no room for that.
    if (isInRoadside(placer, ground) || taken.some((other) => overlapM(other, ground) > 0)) continue;
    taken.push(ground);
    // The others' ground stays taken: what is placed later stands where it does on strong machines.
    if (placer.isLow && taken.length % lowEvery !== 1) placer.ground.mark(atX, atZ, 1.5 * scale);
    else placer.animal(name, atX, atZ, ground.yaw, scale);
  }
  if (pen) putPen(placer, pen, fence!);
}

/** Plain machines show every third animal. */
const lowEvery = 3;
const levelSlope = 0.06;

/** On a slope animals stand across it: no leg can be longer than the others. */
function acrossSlope({ groundAt }: SectionPlacer, x: number, z: number, yaw: number): number {
  const upX = groundAt(x + 1, z) - groundAt(x - 1, z);
  const upZ = groundAt(x, z + 1) - groundAt(x, z - 1);
  if (Math.hypot(upX, upZ) / 2 < levelSlope) return yaw;
  const across = Math.atan2(upZ, -upX);
  const turn = yaw - across;
  return across + (Math.cos(turn) < 0 ? Math.PI : 0) + 0.3 * Math.sin(2 * turn);
}
