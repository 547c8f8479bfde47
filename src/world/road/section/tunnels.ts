import { type BufferGeometry, ExtrudeGeometry, Shape, Vector2 } from "three";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { Span } from "../../records";
import { tunnelLamps } from "../../shaders/tunnelLight";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute } from "./extrude";
import { type LandPoint, landSurface } from "./landSurface";
import { onSide, portalFace, tunnelKerb, tunnelVault } from "./profiles";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { type Stand, standMatrix } from "./stands";
import { mountainLats, mountainPoints, type MountainRow, mountainRows, portalM } from "./tunnelMountain";

/**
 * Distance from the road's middle, beyond its worn edge, whose ground cover the mountain has above the road. One of
 * `mountainLats`.
 */
const besideRoadM = 9;

/** Builds vaults, the mountain over them, portals and lamps. */
export function* addTunnels(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): Steps {
  const { route, start, from, to } = section;
  const lamps: Stand[] = [];
  for (const tunnel of section.tunnels) {
    const [t0, t1] = tunnel;
    const vault = [Math.max(from, t0), Math.min(to, t1)] as const;
    if (vault[1] - vault[0] > 0.5) {
      for (const profile of [tunnelVault, onSide(tunnelKerb, -1), tunnelKerb]) {
        meshes.add(
          extrudeAlongRoute(route, ...vault, profile, { step: 2, vScale: 5, uMeters: 5 }, start),
          kit.tunnelInner,
        );
      }
    }
    if (t1 - t0 > 2.5) {
      const mountain = yield* mountainOver(section, tunnel);
      if (mountain) meshes.add(mountain, kit.terrainMat);
    }
    for (const [d, behindM] of [
      [t0, -portalM],
      [t1, 0],
    ] as const) {
      if (isInSection(section, d))
        meshes.add(
          portal(behindM).applyMatrix4(standMatrix(route, start, { d, lat: 0, h: 0, turnRad: 0 })),
          kit.stoneMat,
        );
    }
    for (let d = t0 + tunnelLamps.firstM; d < t1 - tunnelLamps.lastM; d += tunnelLamps.everyM) {
      if (isInSection(section, d)) lamps.push({ d, lat: 0, h: tunnelLamps.heightM, turnRad: 0 });
    }
  }
  meshes.addMany(
    kit.lamp,
    kit.lampMat,
    lamps.map((lamp) => standMatrix(route, start, lamp)),
    false,
  );
}

/** The section's part of the mountain: the rows that begin in it, and the next one. */
function* mountainOver(section: RoadSection, tunnel: Span): Steps<BufferGeometry | undefined> {
  const { world, route } = section;
  const all = mountainRows(tunnel);
  const isOurs = ({ distanceM }: MountainRow) => isInSection(section, clamp(distanceM, ...tunnel));
  const first = all.findIndex(isOurs);
  const rows = all.slice(first, all.findLastIndex(isOurs) + 2);
  if (first < 0 || rows.length < 2) return undefined;
  const across = mountainLats.length;
  const points: LandPoint[] = [];
  for (const row of rows) {
    points.push(...mountainPoints(route, { field: world.field, seed: world.def.seed }, tunnel, row));
    yield;
  }

  // Ground near a road is worn, but no road runs up here: the middle takes its cover from further out.
  return yield* landSurface(section, points, across, (i) => {
    const column = i % across;
    return Math.abs(mountainLats[column]) < besideRoadM
      ? points[i - column + mountainLats.indexOf(besideRoadM)]
      : points[i];
  });
}

function portal(behindM: number): BufferGeometry {
  const face = new Shape(portalFace.map(([x, y]) => new Vector2(x, y)));
  const geometry = new ExtrudeGeometry(face, { depth: portalM, bevelEnabled: false }).translate(0, 0, behindM);
  const { uv } = geometry.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) / 4, uv.getY(i) / 4);
  return geometry;
}
