import { smoothStep } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Circle, WorldLayout } from "../../../records";
import { isAtRace } from "../../../routes/eventSpots";
import { villageCircles } from "../../../routes/villageReach";
import { CropLattice } from "../../../terrain/cropLattice";
import { fieldsFromM, grassyMargin } from "../../../terrain/standingCrops";
import { GroundTone } from "../../../terrain/surface/groundTone";
import { dryM, groundMix, type GroundMix, sampleGroundMix } from "../../../terrain/tiles/groundMix";
import { treadM, troddenAt } from "../../../terrain/troddenGround";
import { fbmNoise, valueNoise } from "../../../space/valueNoise";
import { SquareRing } from "./squareRing";

const stepM = treadM;
/** Distance from a road's middle up to which its verge shows above the land. */
const vergeM = 8;
/** Height of the verge above the land beyond which there is no verge: the road crosses a bridge. */
const mostVergeM = 1.6;
/** Distance from a road's middle up to which people stand beside a race. */
const raceM = 17;
/** Distance from a road's middle up to which people at a race stand close together, behind the barriers. */
const crowdM = 10;
/** Half the distance from high grass to low grass and back. */
const stretchM = 70;
/** Weight of forest floor and trees, and slope of the land, beyond which nothing is sown. */
const [mostWood, mostSlope] = [0.22, 0.24];
const dry = -Infinity;
const weights = 7;

export interface CropPlace {
  x: number;
  z: number;
  /** Distance to the edge of the crop. */
  insideM: number;
  crop: number;
  /** Random number of the plot, 0 to 1. */
  pick: number;
}

/**
 * Finds out about the ground for what grows on it. Water, woods, slopes and noise are asked for once in each square of
 * 4 m: on coasts, that takes long.
 */
export class CoverGround {
  /** Colour of the ground where `look` has looked last. All values below are for that place, too. */
  readonly tone: GroundTone;
  /** Weights of rock, shore, forest floor, snow and tint, then metres to the road, and how much stands above. */
  readonly cover = new Float32Array(weights);
  openSky = 1;
  /** Height in metres above still water, and distance to a river; infinite without any. */
  aboveWaterM = Infinity;
  besideRiverM = Infinity;
  /** How high grass stands, 0 to 1. It changes slowly along the road, never from one tuft to the next. */
  tall = 0;
  /** Where flowers stand together, −1 to 1. */
  drifts = 0;
  /** How far people have trodden the grass down, 0 to 1. Towards 2, nothing is left of it. */
  trodden = 0;
  readonly #ring: SquareRing;
  readonly #mix: GroundMix;
  readonly #water: Float32Array;
  readonly #river: Float32Array;
  readonly #thickness: Float32Array;
  readonly #tall: Float32Array;
  readonly #drifts: Float32Array;
  readonly #trodden: Float32Array;
  readonly #crops: CropLattice | undefined;
  readonly #isPasture: readonly boolean[];
  readonly #isVines: readonly boolean[];
  readonly #villages: readonly Circle[];

  constructor(
    readonly world: WorldLayout,
    readonly heightAt: HeightAt,
    readonly groundAt: HeightAt,
    reachM: number,
  ) {
    const side = Math.ceil((2 * reachM) / stepM) + 6;
    this.#ring = new SquareRing(side);
    this.#mix = groundMix(side * side);
    this.#water = new Float32Array(side * side);
    this.#river = new Float32Array(side * side);
    this.#thickness = new Float32Array(side * side);
    this.#tall = new Float32Array(side * side);
    this.#drifts = new Float32Array(side * side);
    this.#trodden = new Float32Array(side * side);
    this.tone = new GroundTone(world);
    const { fields } = world.theme;
    this.#crops = fields && new CropLattice(fields, world.def.seed);
    this.#isPasture = fields?.crops.map(({ kind }) => kind === "pasture") ?? [];
    this.#isVines = fields?.crops.map(({ kind }) => kind === "vines") ?? [];
    this.#villages = fields ? villageCircles(world) : [];
  }

  /** Height of the land, or beside a road of its verge. */
  heightBeside(x: number, z: number, toRoadM: number): number {
    const land = this.heightAt(x, z);
    if (toRoadM > vergeM) return land;
    const verge = this.groundAt(x, z);
    return verge - land < mostVergeM ? verge : land;
  }

  /** Whether a place lies within a plot that isn't a pasture. */
  isInPlot(x: number, z: number): boolean {
    const crops = this.#crops;
    if (!crops) return false;
    const { edge, pick } = crops.at(x, z);
    return edge > crops.margin && !this.#isPasture[crops.cropOf(pick)];
  }

  /**
   * Whether something is sown within a plot, where `look` has looked last. Like `fieldColour`, it leaves out roadsides,
   * villages, trees and steep slopes. Vineyards count everywhere.
   */
  isSown(x: number, z: number): boolean {
    const {
      cover,
      world: { grid },
    } = this;
    const crops = this.#crops!;
    return (
      this.#isVines[crops.cropOf(crops.at(x, z).pick)] ||
      (cover[5] > fieldsFromM &&
        cover[2] < mostWood &&
        cover[6] < mostWood &&
        grid.slopeAt(x, z) < mostSlope &&
        !this.#villages.some((village) => (village.x - x) ** 2 + (village.z - z) ** 2 < village.r ** 2))
    );
  }

  /**
   * Finds the crop that a place belongs to, and the nearest place at least `rimM` within it. False outside of fields,
   * and more than half a metre before their edge.
   */
  findCrop(at: CropPlace, rimM: number): boolean {
    const crops = this.#crops;
    if (!crops) return false;
    const { edge, ex, ez, pick } = crops.at(at.x, at.z);
    const missingM = rimM + grassyMargin * crops.margin - edge;
    if (missingM > rimM + 0.5) return false;
    if (missingM > 0) {
      const share = missingM / Math.max(edge, 0.01);
      at.x -= ex * share;
      at.z -= ez * share;
    }
    at.insideM = edge - grassyMargin * crops.margin;
    at.crop = crops.cropOf(pick);
    at.pick = pick;
    return true;
  }

  /** How thick the grass stands, 0.1 to 1: in patches, with thinner turf between them. */
  thicknessAt(x: number, z: number): number {
    const ix = Math.floor(x / stepM);
    const iz = Math.floor(z / stepM);
    const thickness = this.#thickness;
    const u = x / stepM - ix;
    const v = z / stepM - iz;
    const low = thickness[this.#node(ix, iz)] * (1 - u) + thickness[this.#node(ix + 1, iz)] * u;
    return (
      low * (1 - v) + (thickness[this.#node(ix, iz + 1)] * (1 - u) + thickness[this.#node(ix + 1, iz + 1)] * u) * v
    );
  }

  /** Works out what the ground is like at a place, whose height is `y`. */
  look(x: number, y: number, z: number): void {
    const ix = Math.floor(x / stepM);
    const iz = Math.floor(z / stepM);
    const a = this.#node(ix, iz);
    const b = this.#node(ix + 1, iz);
    const c = this.#node(ix, iz + 1);
    const d = this.#node(ix + 1, iz + 1);
    const u = x / stepM - ix;
    const v = z / stepM - iz;
    const [wa, wb, wc, wd] = [(1 - u) * (1 - v), u * (1 - v), (1 - u) * v, u * v];
    const { aMix, aTint, aShade, aRoad, aWood } = this.#mix;
    const { cover } = this;
    for (let k = 0; k < 4; k++)
      cover[k] = aMix[4 * a + k] * wa + aMix[4 * b + k] * wb + aMix[4 * c + k] * wc + aMix[4 * d + k] * wd;
    cover[4] = aTint[a] * wa + aTint[b] * wb + aTint[c] * wc + aTint[d] * wd;
    cover[5] = aRoad[a] * wa + aRoad[b] * wb + aRoad[c] * wc + aRoad[d] * wd;
    cover[6] = aWood[a] * wa + aWood[b] * wb + aWood[c] * wc + aWood[d] * wd;
    this.openSky = 1 - (aShade[a] * wa + aShade[b] * wb + aShade[c] * wc + aShade[d] * wd);
    const water = this.#water;
    this.aboveWaterM = y - Math.max(water[a], water[b], water[c], water[d]);
    const tall = this.#tall;
    this.tall = tall[a] * wa + tall[b] * wb + tall[c] * wc + tall[d] * wd;
    const drifts = this.#drifts;
    this.drifts = drifts[a] * wa + drifts[b] * wb + drifts[c] * wc + drifts[d] * wd;
    const trodden = this.#trodden;
    this.trodden = trodden[a] * wa + trodden[b] * wb + trodden[c] * wc + trodden[d] * wd;
    const river = this.#river;
    this.besideRiverM =
      river[a] === Infinity || river[b] === Infinity || river[c] === Infinity || river[d] === Infinity
        ? Infinity
        : river[a] * wa + river[b] * wb + river[c] * wc + river[d] * wd;
    this.tone.at(x, z, cover);
  }

  #node(ix: number, iz: number): number {
    const slot = this.#ring.slot(ix, iz);
    if (this.#ring.claim(slot, ix, iz)) return slot;
    const { grid, field } = this.world;
    const x = ix * stepM;
    const z = iz * stepM;
    const h = grid.heightAt(x, z);
    const slope = grid.slopeAt(x, z);
    sampleGroundMix(this.world, x, z, h, 1 / Math.sqrt(1 + slope * slope), slot, this.#mix);
    const aboveWater = this.#mix.aWl[slot];
    this.#water[slot] = aboveWater >= dryM ? dry : h - clamp(aboveWater, -dryM, dryM);
    this.#river[slot] = field.riverClear(x, z);
    const seed = this.world.def.seed + 501;
    this.#tall[slot] = smoothStep(-0.45, 0.45, valueNoise(x / stretchM, z / stretchM, seed + 17));
    this.#thickness[slot] = 0.55 + 0.45 * fbmNoise(x / 23, z / 23, seed, 2);
    this.#drifts[slot] = fbmNoise(x / 38, z / 38, seed + 9, 2);
    const roadM = grid.dRoadAt(x, z);
    this.#trodden[slot] =
      roadM < raceM && this.#isAtRace(x, z) ? (roadM < crowdM ? 2 : 1) : troddenAt(this.world, ix, iz);
    return slot;
  }

  #isAtRace(x: number, z: number): boolean {
    const { field, route } = this.world;
    return isAtRace(this.world, field.nearestIdx(x, z) * route.ds);
  }
}
