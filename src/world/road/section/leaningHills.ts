import type { BufferGeometry } from "three";
import { lerp, smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { Side, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import type { PlacedLandmark } from "../../scenery/landmarks/siting/placedLandmark";
import { routeLandmarks } from "../../scenery/landmarks/siting/routeLandmarks";
import { fbmNoise } from "../../space/valueNoise";
import type { RoadKit } from "../roadKit";
import { type LandPoint, landSurface } from "./landSurface";
import { packSnow } from "./packedSnow";
import { isInSection, type RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";

/** Earth behind a wall, along one side of the road. */
export interface Hill {
  side: Side;
  /** Whether snow covers it, however steep it is: it has slid there. */
  isSnowy?: boolean;
  /** Lines of points away from the road, in the order of their distances. */
  rows: readonly HillRow[];
}

export interface HillRow {
  distanceM: number;
  /**
   * Metres by which a point is moved along the road, for its distance behind the wall. Without it, the row runs
   * straight away from the road.
   */
  beyondAt?: (behindM: number) => number;
  /** Distance from the road's middle to the wall's back. */
  wallLat: number;
  /** Height above the road, for a distance behind the wall; 0 where there is no hill. */
  heightAt: (behindM: number) => number;
}

/** Distance from the road's middle at which hills end, and the land is as it was. */
const edgeLat = 54;
const behindWall = [0, 1.5, 3.5, 6, 8, 10, 12, 14, 16, 18, 21, 25, 31, 38];
const buriedM = 1;

/**
 * Finds the hills of a world. Roads have level ground beside them, but galleries and portals are built to hold back a
 * slope.
 */
export function leaningHills(world: WorldLayout): Hill[] {
  const {
    def,
    route: { tunnels },
  } = world;
  return routeLandmarks(def.id, world).flatMap((landmark): Hill[] => {
    if (landmark.kind === "lawinengalerie") return [galleryHill(landmark)];
    if (landmark.kind !== "tunnelportal") return [];
    const outward = tunnels.some(([from]) => landmark.at < from && from - landmark.at < 5) ? -1 : 1;
    return [wingHill(landmark, outward, -1), wingHill(landmark, outward, 1)];
  });
}

/** How far the walls at a gallery's ends reach into the hill. */
const endWallM = 3.6;
const longestEndM = 34;

/**
 * Makes the hill behind an avalanche gallery: as high as its roof, and rising from there, so that snow slides over the
 * roof. At both ends, the slope turns around the gallery's end walls.
 */
function galleryHill({ at, path = [], p = {} }: PlacedLandmark): Hill {
  const { side = 1, w = 0, snowy = 0 } = p;
  const halfM = 2 * (path.length - 1);
  const wallLat = w + 1.2;
  const rowAlong = (along: number): HillRow => {
    const inwards = smoothStep(0, 16, halfM - Math.abs(along));
    return {
      distanceM: at + along,
      wallLat,
      heightAt: (behindM) => 8 + (3.4 * Math.min(1, behindM / 6) + 0.1 * behindM) * inwards,
    };
  };
  const rowBeyond = (way: Side, share: number): HillRow => ({
    distanceM: at + way * halfM,
    wallLat,
    beyondAt: (behindM) => way * share * Math.min(longestEndM, 0.4 + 1.7 * Math.max(0, behindM - endWallM)),
    heightAt: () => 8 * (1 - smoothStep(0, 1, share)),
  });
  const shares = [0.15, 0.3, 0.45, 0.6, 0.75, 0.9, 1.05];
  return {
    side: side > 0 ? 1 : -1,
    isSnowy: snowy > 0,
    rows: [
      ...shares.map((share) => rowBeyond(-1, share)).reverse(),
      ...Array.from({ length: 13 }, (_, k) => rowAlong(halfM * (k / 6 - 1))),
      ...shares.map((share) => rowBeyond(1, share)),
    ],
  };
}

const wingM = 9.3;

/** Makes the hill behind one wing wall of a tunnel's portal. Wings open outwards and get lower as they do. */
function wingHill({ at, p = {} }: PlacedLandmark, outward: Side, side: Side): Hill {
  const { w = 0 } = p;
  const rows = [-0.6, 1.2, 2.8, 4.7, 7, 9.3, 12, 15, 19, 24, 30].map((out): HillRow => ({
    distanceM: at + outward * out,
    wallLat: w + 5.3 + 0.625 * clamp(out, 0, wingM),
    heightAt: (behindM) => clamp(7.2 - 0.75 * Math.max(0, out) + 0.45 * behindM, 0, 8.2),
  }));
  return { side, rows: outward > 0 ? rows : rows.reverse() };
}

/** Returns the points of one row, from left to right. */
export function hillPoints(
  { route, field, def: { seed } }: Pick<WorldLayout, "route" | "field" | "def">,
  side: Side,
  { distanceM, beyondAt = () => 0, wallLat, heightAt }: HillRow,
): LandPoint[] {
  const edge = besideRoute(route, route.wrap(distanceM), side * edgeLat);
  const edgeM = field.heightAt(edge.x, edge.z);
  const points = [...behindWall, edgeLat - wallLat].map((behindM): LandPoint => {
    const lat = Math.min(edgeLat, wallLat + behindM);
    const { x, z, alt } = besideRoute(route, route.wrap(distanceM + beyondAt(behindM)), side * lat);
    const land = field.heightAt(x, z);
    const height = heightAt(behindM);
    const rough = fbmNoise(x / 9, z / 9, seed + 79, 2) * Math.min(1, behindM / 4) * Math.min(1, height / 3);
    const rock = lerp(alt + height + rough, Math.min(alt + height, edgeM - 3), smoothStep(22, edgeLat, lat));
    const blendM = behindM > 0 ? 2 : 0;
    const overlap = Math.max(0, blendM - Math.abs(land - rock));
    return {
      x,
      z,
      bare: 0,
      hasLedges: false,
      y: Math.max(land, rock) + (overlap > 0 ? (overlap * overlap) / (4 * blendM) : 0),
      buriedM: lat === edgeLat ? 3 : height === 0 ? buriedM : clamp(0.6 * (land - rock - blendM), 0, 3),
    };
  });
  return side > 0 ? points : points.reverse();
}

/** Adds the section's part of each hill: the rows that begin in it, and the next one. */
export function* addLeaningHills(section: RoadSection, kit: RoadKit, meshes: SectionMeshes): Steps {
  const {
    world,
    world: { route },
  } = section;
  for (const { side, rows, isSnowy = false } of leaningHills(world)) {
    const isOurs = ({ distanceM }: HillRow) => isInSection(section, route.wrap(distanceM));
    const first = rows.findIndex(isOurs);
    const ours = first < 0 ? [] : rows.slice(first, rows.findLastIndex(isOurs) + 2);
    if (ours.length < 2) continue;
    const points: LandPoint[] = [];
    for (const row of ours) {
      points.push(...hillPoints(world, side, row));
      yield;
    }
    const surface = yield* landSurface(section, points, points.length / ours.length);
    if (isSnowy) coverInSnow(surface);
    meshes.add(surface, kit.terrainMat);
  }
}

function coverInSnow({ attributes: { normal, aMix } }: BufferGeometry): void {
  for (let vertex = 0; vertex < normal.count; vertex++) {
    packSnow(normal, vertex);
    aMix.setXYZW(vertex, 0, 0, 0, 1);
  }
}
