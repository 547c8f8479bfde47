import { BufferGeometry, ExtrudeGeometry, Float32BufferAttribute, Shape, Vector2 } from "three";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { Span } from "../../records";
import { tunnelLamps } from "../../shaders/tunnelLight";
import { groundMix, sampleGroundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute } from "./extrude";
import { onSide, portalFace, tunnelKerb, tunnelVault } from "./profiles";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { type Stand, standMatrix } from "./stands";
import { mountainLats, type MountainPoint, mountainPoints, type MountainRow, mountainRows, portalM } from "./tunnelMountain";

/** One of the mountain's own distances, beyond the road's worn edge. */
const besideRoadM = 9;

/** Vault, the mountain over it, portals and lamps. */
export function* addTunnels(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): Steps {
  const { route, start, from, to } = section;
  const lamps: Stand[] = [];
  for (const tunnel of section.tunnels) {
    const [t0, t1] = tunnel;
    const vault = [Math.max(from, t0), Math.min(to, t1)] as const;
    if (vault[1] - vault[0] > 0.5) {
      for (const profile of [tunnelVault, onSide(tunnelKerb, -1), tunnelKerb]) {
        meshes.add(extrudeAlongRoute(route, ...vault, profile, { step: 2, vScale: 5, uMeters: 5 }, start), kit.tunnelInner);
      }
    }
    if (t1 - t0 > 2.5) {
      const mountain = yield* mountainOver(section, tunnel);
      if (mountain) meshes.add(mountain, kit.terrainMat);
    }
    for (const [d, behindM] of [[t0, -portalM], [t1, 0]] as const) {
      if (isInSection(section, d)) meshes.add(portal(behindM).applyMatrix4(standMatrix(route, start, { d, lat: 0, h: 0, turnRad: 0 })), kit.stoneMat);
    }
    for (let d = t0 + tunnelLamps.firstM; d < t1 - tunnelLamps.lastM; d += tunnelLamps.everyM) {
      if (isInSection(section, d)) lamps.push({ d, lat: 0, h: tunnelLamps.heightM, turnRad: 0 });
    }
  }
  meshes.addMany(kit.lamp, kit.lampMat, lamps.map((lamp) => standMatrix(route, start, lamp)), false);
}

/** The section's part of the mountain: the rows that begin in it, and the next one. */
function* mountainOver(section: RoadSection, tunnel: Span): Steps<BufferGeometry | undefined> {
  const { world, route, start } = section;
  const all = mountainRows(tunnel);
  const isOurs = ({ distanceM }: MountainRow) => isInSection(section, clamp(distanceM, ...tunnel));
  const first = all.findIndex(isOurs);
  const rows = all.slice(first, all.findLastIndex(isOurs) + 2);
  if (first < 0 || rows.length < 2) return undefined;
  const across = mountainLats.length;
  const points: MountainPoint[] = [];
  for (const row of rows) {
    points.push(...mountainPoints(route, { field: world.field, seed: world.def.seed }, tunnel, row));
    yield;
  }

  const geometry = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(points.flatMap(({ x, y, z }) => [x - start.x, y, z - start.z]), 3))
    .setIndex(rows.slice(1).flatMap((_, k) => mountainLats.slice(1).flatMap((_, j) => {
      const here = k * across + j;
      const next = here + across;
      return [here, here + 1, next + 1, here, next + 1, next];
    })));
  geometry.computeVertexNormals();

  // Light and cover are those of the whole surface, also where it dips below the land.
  const { position, normal } = geometry.attributes;
  const mix = groundMix(points.length);
  for (const [i, { y, buriedM, bare, hasLedges }] of points.entries()) {
    // The ground along a road is worn, but none runs up here.
    const column = i % across;
    const cover = Math.abs(mountainLats[column]) < besideRoadM ? points[i - column + mountainLats.indexOf(besideRoadM)] : points[i];
    sampleGroundMix(world, cover.x, cover.z, y, hasLedges ? 1 : normal.getY(i), i, mix);
    // No grass between rock and snow, and some snow in the cracks.
    mix.aMix[4 * i] = Math.max(mix.aMix[4 * i], Math.min(1, 2 * bare));
    mix.aMix[4 * i + 3] *= 1 - 0.7 * bare;
    position.setY(i, y - buriedM);
    if (i % across === across - 1) yield;
  }
  setGroundMix(geometry, mix);
  return geometry;
}

function portal(behindM: number): BufferGeometry {
  const face = new Shape(portalFace.map(([x, y]) => new Vector2(x, y)));
  const geometry = new ExtrudeGeometry(face, { depth: portalM, bevelEnabled: false }).translate(0, 0, behindM);
  const { uv } = geometry.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) / 4, uv.getY(i) / 4);
  return geometry;
}
