import { lerp, smoothStep } from "../../core/easing";
import type {
  BaseSample,
  Box,
  FieldOptions,
  GroundSample,
  Landform,
  RiverHit,
  RoadNear,
  RouteIndex as Index,
  RoutePath,
  Side,
  TerrainField as Field,
} from "../records";
import { pointInPolygon } from "../space/cells";
import { RouteIndex } from "../routes/routeIndex";
import { fbmNoise } from "../space/valueNoise";
import { CoarseGround, noCoastM } from "./coarseGround";
import { carveCoast, coastLineOffset } from "./coastLine";
import { Lakes } from "./lakes";
import { landformFor } from "./landform";
import { NearRoads, sideOf } from "./nearRoads";
import { findPeaks, type Peak, peakOpen } from "./peaks";
import { plainRelief } from "./plainRelief";
import { Ponds } from "./ponds";
import { Rivers } from "./rivers";
import { lakeReachM, pondReachM, ShoreRims } from "./shoreRims";
import { TunnelHills } from "./tunnelHills";
import { Valleys } from "./valleys";
import { carveWorldLake } from "./worldLake";

/** Metres by which the land lies below the road. */
const belowRoadM = 0.3;

/**
 * The ground of one world and the water on it, at any place. It only depends on the route, not on the order in which
 * places are asked for.
 */
export class TerrainField implements Field {
  readonly index: Index;
  readonly landform: Landform | undefined;
  readonly flatR: number;
  readonly blendR: number;
  readonly aRef: number;
  readonly insideSide: Side;
  readonly #near = new NearRoads();
  readonly #coarse: CoarseGround;
  readonly #lakes: Lakes;
  readonly #ponds: Ponds;
  readonly #rivers: Rivers;
  readonly #rims: ShoreRims;
  readonly #valleys: Valleys | undefined;
  readonly #tunnelHills: TunnelHills | undefined;
  readonly #peaks: readonly Peak[];
  /**
   * Reused records, so that asking for a height leaves no garbage. The second is for levels of water, which are worked
   * out while the first is in use.
   */
  readonly #ground = emptySample();
  readonly #level = emptySample();

  constructor(
    readonly route: RoutePath,
    readonly opt: FieldOptions,
    index: Index = new RouteIndex(route),
  ) {
    const { shape, seed, flatR, rivers, ponds, lakes, coast } = opt;
    const baseHeight = (x: number, z: number) => this.baseHeight(x, z);
    this.index = index;
    this.landform = landformFor(shape, seed);
    this.flatR = flatR;
    this.blendR = flatR + 24;
    this.aRef = index.sa.reduce((sum, alt) => sum + alt, 0) / Math.max(1, index.sa.length);
    this.#near.add(route, index);
    const polygon = opt.lake && route.loop ? { xs: index.sx, zs: index.sz } : undefined;
    this.insideSide = polygon ? insideSideOf(route) : 1;
    this.#coarse = new CoarseGround({ roads: this.roads, aRef: this.aRef, coast, polygon });
    this.#lakes = new Lakes(lakes, seed, this.landform, flatR);
    this.#ponds = new Ponds(ponds, baseHeight);
    this.#rivers = new Rivers(rivers, baseHeight);
    this.#rims = new ShoreRims(
      [
        ...lakes.map(({ x, z, r, level }) => ({ x, z, r: lakeReachM(r), level: () => level })),
        ...ponds.map(({ x, z, r }, pond) => ({ x, z, r: pondReachM(r), level: () => this.#ponds.level(pond) })),
      ],
      flatR,
    );
    this.#valleys =
      this.landform && rivers.length > 0 ? new Valleys(this.#rivers.lines, this.landform.valley) : undefined;
    this.#tunnelHills = route.tunnels.length > 0 ? new TunnelHills(route, seed) : undefined;
    this.#peaks = findPeaks(route);
  }

  get roads(): readonly { route: RoutePath; index: Index }[] {
    return this.#near.roads;
  }

  get cachedBlocks(): number {
    return this.#coarse.cachedBlocks;
  }

  get riverCount(): number {
    return this.#rivers.lines.length;
  }

  addRoads(routes: readonly RoutePath[]): void {
    for (const route of routes) this.#near.add(route, new RouteIndex(route));
    this.#coarse.forget();
    this.#rivers.forgetLevels();
    this.#ponds.forgetLevels();
  }

  sample(x: number, z: number, step = 0): GroundSample {
    const { h, d, lake } = this.#groundAt(x, z, step);
    return { h, d, lake };
  }

  heightAt(x: number, z: number): number {
    return this.#groundAt(x, z, 0).h;
  }

  base(x: number, z: number): BaseSample {
    return this.#baseAt(x, z, emptySample());
  }

  baseHeight(x: number, z: number): number {
    return this.#baseAt(x, z, this.#level).h;
  }

  waterAt(x: number, z: number): number | undefined {
    const { lake, coast } = this.opt;
    if (lake) return lake.level;
    if (coast && this.#baseAt(x, z, this.#level).sea) return coast.level;
    return this.lakeAt(x, z);
  }

  lakeAt(x: number, z: number): number | undefined {
    return this.#lakes.levelAt(x, z) ?? this.#ponds.levelAt(x, z);
  }

  riverAt(x: number, z: number): RiverHit | undefined {
    return this.#rivers.at(x, z);
  }

  riverClear(x: number, z: number): number {
    return this.#rivers.clear(x, z);
  }

  riverBox(river: number): Box {
    return this.#rivers.boxes[river];
  }

  riverWidth(river: number): number {
    return this.#rivers.shapes[river].width;
  }

  riverPath(river: number): { xs: Float64Array; zs: Float64Array; alts: Float64Array } {
    return { ...this.#rivers.lines[river], alts: this.#rivers.alts(river) };
  }

  prepareRivers(box: Box): void {
    this.#rivers.boxes.forEach(({ minX, maxX, minZ, maxZ }, river) => {
      if (minX <= box.maxX && maxX >= box.minX && minZ <= box.maxZ && maxZ >= box.minZ) this.#rivers.alts(river);
    });
  }

  pondLevel(pond: number): number {
    return this.#ponds.level(pond);
  }

  near(x: number, z: number): RoadNear | undefined {
    return this.#near.find(x, z) ? { ...this.#near.found } : undefined;
  }

  nearestIdx(x: number, z: number): number {
    return this.#coarse.nearestIdx(x, z);
  }

  sideOf(sample: number, x: number, z: number): Side {
    return sideOf(this.route, sample, x, z);
  }

  lakeRadius(lake: number, x: number, z: number): number {
    return this.#lakes.radius(lake, x, z);
  }

  /**
   * The base with ponds and river beds cut in. With the `step` of a grid, it also keeps below the edges of roads and
   * sea cliffs between two nodes.
   */
  #groundAt(x: number, z: number, step: number): BaseSample {
    const ground = this.#baseAt(x, z, this.#ground);
    ground.h = this.#rivers.carved(this.#rims.raised(this.#ponds.carved(ground.h, x, z), x, z, ground.d), x, z);
    if (step > 0) {
      // Between two nodes the ground is straight: near a road's edge it would come through the asphalt.
      if (ground.nearD < 5.6 + 1.45 * step) ground.h = Math.min(ground.h, ground.foot - belowRoadM - 0.08);
      if (ground.wallSlope > 0 && ground.seaS < 0 && ground.seaS > -1.5 * step) {
        ground.h = Math.min(ground.h, Math.max(ground.wallFoot + ground.wallSlope * ground.seaS, ground.wallFoot - 30));
      }
    }
    return ground;
  }

  #baseAt(x: number, z: number, ground: BaseSample): BaseSample {
    const { opt, flatR, blendR, landform } = this;
    const { seed, coast, lake } = opt;
    this.#coarse.at(x, z);
    let { hr: reference, d, inside, edge } = this.#coarse.found;
    ground.foot = NaN;
    ground.nearD = Infinity;
    if (d < 130 && this.#near.find(x, z)) {
      const near = this.#near.found;
      const away = smoothStep(blendR, blendR + 30, near.d);
      const roadAlt = lerp(near.footAlt, near.idw, smoothStep(0.6 * flatR, flatR + 10, near.d));
      reference = lerp(roadAlt, reference, away);
      d = lerp(near.d, d, away);
      inside = lerp(near.side === this.insideSide ? 1 : 0, inside, away);
      // Only the main road's samples know the coast. Where a side road still shares its course, either road may be the
      // nearest.
      if (coast && near.road === 0)
        edge = lerp(near.side === coast.side ? coast.extra[near.idx] : noCoastM, edge, away);
      ground.foot = near.footAlt;
      ground.nearD = near.d;
    }
    if (!lake) inside = 0;
    if (landform) reference = lerp(reference, this.aRef, smoothStep(600, 1100, d));

    const open = smoothStep(flatR, blendR + 40, d);
    ground.d = d;
    ground.lake = inside;
    ground.sea = false;
    ground.seaS = NaN;
    ground.wallFoot = NaN;
    ground.wallSlope = 0;
    ground.brinkS = NaN;
    ground.h = reference - belowRoadM + this.#relief(x, z, d, open * (1 - inside));
    if (this.#tunnelHills) ground.h += this.#tunnelHills.at(x, z, d) * (1 - inside);
    if (open > 0) ground.h += fbmNoise(x / 36, z / 36, seed + 7, 2) * opt.shape.microAmp * open;

    if (lake && inside > 0) carveWorldLake(ground, lake, opt, inside, x, z);
    this.#lakes.carve(ground, x, z, open);
    if (coast && edge < noCoastM - 1)
      carveCoast(ground, coast, coastLineOffset(flatR, edge, x, z, seed), flatR, x, z, seed);
    return ground;
  }

  /** Height of the relief. `weight` is 0 where the road or a lake within the loop leaves none. */
  #relief(x: number, z: number, d: number, weight: number): number {
    if (weight <= 0) return 0;
    const { landform, opt } = this;
    const basin = this.#lakes.basin(x, z);
    const open = weight * peakOpen(this.#peaks, x, z);
    if (!landform) return open * (1 - 0.8 * basin) * plainRelief(opt.shape, opt.seed, this.flatR, x, z, d);
    const share = open * (1 - landform.basinFlat * basin) * (this.#valleys?.at(x, z) ?? 1);
    return share > 0 ? share * (1 - landform.farDrop * smoothStep(680, 1000, d)) * landform.relief(x, z, d) : 0;
  }
}

function emptySample(): BaseSample {
  return {
    h: NaN,
    d: NaN,
    lake: NaN,
    foot: NaN,
    nearD: NaN,
    sea: false,
    seaS: NaN,
    wallFoot: NaN,
    wallSlope: NaN,
    brinkS: NaN,
  };
}

function insideSideOf(route: RoutePath): Side {
  const { x, z, dirX, dirZ } = route.pointAt(0);
  return pointInPolygon(x - 5 * dirZ, z + 5 * dirX, route.xs, route.zs) ? 1 : -1;
}
