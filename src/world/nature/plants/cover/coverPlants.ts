import { lerp, smoothStep } from "../../../../core/easing";
import { isCityPaved } from "../../../city/sites/cityPaving";
import { hash3 } from "../../../space/random";
import { valueNoise } from "../../../space/valueNoise";
import { fieldsFromM, plotTint } from "../../../terrain/standingCrops";
import type { CoverForms } from "./coverForms";
import type { CoverGround, CropPlace } from "./coverGround";
import { SquareRing } from "./squareRing";

/** Side of the squares that hold one plant each, or two near the rider. */
export const squareM = 1.25;
/**
 * How far plants are drawn beyond the cover's radius, for the way that its middle makes until the next build is there.
 */
export const marginM = 5.5;
/** Factors on the height of grass in towns: where it is mown, and on islands in large lawns. */
const [lawn, island] = [0.4, 1.3];
/**
 * Greatest height of a plain tuft in metres. However thick it grows, riders look over it: to the sea, and to what
 * stands behind.
 */
const highestM = 0.8;
/** Distance from a road's middle within which nothing grows. */
export const clearM = 5.85;
/** Value of `trodden` above which no grass is left. */
const bareFrom = 1.3;
/** Distance from a road's middle at which its trodden and mown verge ends. */
const vergeEndM = 7.8;
/** Distance from a tunnel's middle to behind its walls. */
const tunnelM = 9;
const steepest = 0.75;
/**
 * Factors on how densely grass stands: usually, and within a short radius. There is no room for thinning out there, and
 * a few lone tufts would be all.
 */
const [usual, shortest] = [1.6, 2.4];
/**
 * Shares of the squares that carry a stone: on the verge, in the open, on scree, and on a verge where the road was cut
 * through scree.
 */
const [vergeStones, openStones, screeStones, screeVergeStones] = [0.09, 0.012, 0.34, 0.55];
/** Heights above the tree line at which the meadow begins to give way to scree, and has done so. */
const [thinM, screeM] = [95, 150];
/**
 * Share of its height that grass loses among flowers, which need it thin and low. It gets lower long before one reaches
 * them.
 */
const lowInDrifts = 0.4;
/** Weight of snow above which it hides what is small. */
const deepSnow = 0.5;
/** Value of `keep` for what is never thinned out: stones, and crops in fields. */
const stoneKeep = -1;
/**
 * Distances behind the edge of a field. At the first, pieces stand in line; beyond the second, they show only what
 * looks out above the others.
 */
const [rimM, innerM] = [0.5, 1.7];

/**
 * How many numbers each plant has, and where they stand. Some have a `model`, which takes the place of their form near
 * the rider.
 */
export const plantSize = 13;
export const plantAt = { form: 0, model: 1, x: 2, y: 3, z: 4, cos: 5, sin: 6, scale: 7, keep: 8, tone: 9 } as const;
const { form, model, x: px, y: py, z: pz, cos, sin, scale: size, keep, tone } = plantAt;
const nothing = -1;
const notAsked = -2;

/**
 * How far a square was worked out: not yet, fully, or only that something may stand there in a field, which is asked
 * first.
 */
const [unsure, known, perhapsSown] = [0, 1, 2];

/**
 * Knows which plants each square of 1.25 m carries. They are always the same ones, from wherever somebody comes. Hashes
 * decide first, the ground is asked only for plants that are close enough to be drawn.
 */
export class CoverPlants {
  /** Two plants for each square: its first one, and another tuft that shows near the rider. */
  readonly plants: Float32Array;
  /**
   * Middle and radius of what is to be drawn. Like `away` a list: as arguments for thousands of squares, these numbers
   * would be garbage.
   */
  readonly around = new Float64Array(3);
  readonly away = new Float64Array(1);
  readonly #ring: SquareRing;
  readonly #state: Uint8Array;
  /** How early each square's tuft is left out with growing distance: the higher, the earlier. */
  readonly #keep: Float32Array;
  readonly #seed: number;
  readonly #hasScree: boolean;
  readonly #crop: CropPlace = { x: 0, z: 0, insideM: 0, crop: 0, pick: 0 };

  constructor(
    private readonly forms: CoverForms,
    private readonly ground: CoverGround,
    reachM: number,
    private readonly isLow: boolean,
  ) {
    const side = Math.ceil((2 * reachM) / squareM) + 6;
    this.#ring = new SquareRing(side);
    this.#state = new Uint8Array(side * side);
    this.#keep = new Float32Array(side * side);
    this.plants = new Float32Array(2 * plantSize * side * side);
    this.#seed = ground.world.def.seed + 501;
    this.#hasScree = ground.world.route.maxAlt - ground.world.route.minAlt > ground.world.theme.scatter.treeLine;
  }

  /**
   * Finds where a square's plants stand in `plants`; −1 where nothing grows or all is left out so far from the middle.
   * `away[0]` is then the distance from the middle.
   */
  at(ix: number, iz: number): number {
    const slot = this.#ring.slot(ix, iz);
    if (!this.#ring.claim(slot, ix, iz)) this.#begin(slot, ix, iz);
    const { plants, around } = this;
    const at = 2 * plantSize * slot;
    const dx = plants[at + px] - around[0];
    const dz = plants[at + pz] - around[1];
    const away = Math.sqrt(dx * dx + dz * dz);
    if (away > around[2] + marginM) return nothing;
    if (this.#state[slot] === perhapsSown) this.#state[slot] = this.#sow(at, ix, iz, slot) ? known : unsure;
    const closeness = Math.max(0, 1 - Math.max(0, away - marginM) / around[2]);
    if (this.#keep[slot] > 0.18 + 1.07 * closeness * closeness) return nothing;
    if (this.#state[slot] === unsure) {
      this.#state[slot] = known;
      this.#plant(at, ix, iz, slot);
    }
    this.away[0] = away;
    return plants[at + form] >= 0 ? at : nothing;
  }

  /** Whether a square's second plant is there. Ask for its first one before. */
  growsMore(at: number, ix: number, iz: number): boolean {
    const second = at + plantSize;
    if (this.plants[second + form] === notAsked) this.#plantMore(second, ix, iz);
    return this.plants[second + form] >= 0;
  }

  #draw(ix: number, iz: number, n: number): number {
    return hash3(ix, iz, this.#seed + n);
  }

  #begin(slot: number, ix: number, iz: number): void {
    const {
      plants,
      forms: { dens, stones },
    } = this;
    const at = 2 * plantSize * slot;
    plants[at + form] = nothing;
    plants[at + plantSize + form] = dens > 0 ? notAsked : nothing;
    this.#state[slot] = unsure;
    plants[at + px] = (ix + this.#draw(ix, iz, 1)) * squareM;
    plants[at + pz] = (iz + this.#draw(ix, iz, 2)) * squareM;
    if (
      this.#draw(ix, iz, 11) < (this.#hasScree ? screeVergeStones : vergeStones) * stones &&
      this.#placeStone(at, ix, iz)
    ) {
      this.#state[slot] = known;
      this.#keep[slot] = stoneKeep;
      plants[at + plantSize + form] = nothing;
      return;
    }
    this.#keep[slot] =
      dens > 0
        ? this.#draw(ix, iz, 0) /
          (this.ground.thicknessAt(plants[at + px], plants[at + pz]) * dens * (this.isLow ? shortest : usual))
        : Infinity;
    if (!this.isLow && this.#findStand(at)) this.#state[slot] = perhapsSown;
  }

  /** Whether a square belongs to a field with a standing crop. Then `#crop` tells where its piece stands. */
  #findStand(at: number): boolean {
    const {
      forms: { standAt, stands },
      plants,
    } = this;
    if (standAt < 0) return false;
    const crop = this.#crop;
    crop.x = plants[at + px];
    crop.z = plants[at + pz];
    return this.ground.findCrop(crop, rimM) && stands[crop.crop] !== undefined;
  }

  #sow(at: number, ix: number, iz: number, slot: number): boolean {
    const {
      plants,
      forms,
      ground,
      ground: {
        world: { grid, theme },
      },
    } = this;
    const crop = this.#crop;
    if (!this.#findStand(at)) return false;
    const behindRoadM = grid.dRoadAt(crop.x, crop.z) - fieldsFromM;
    if (behindRoadM < -0.5) return false;
    if (behindRoadM < rimM) {
      const [east, south] = [
        grid.dRoadAt(crop.x + 1, crop.z) - behindRoadM - fieldsFromM,
        grid.dRoadAt(crop.x, crop.z + 1) - behindRoadM - fieldsFromM,
      ];
      const share = (rimM - behindRoadM) / Math.max(0.5, Math.hypot(east, south));
      crop.x += east * share;
      crop.z += south * share;
    }
    const y = ground.heightAt(crop.x, crop.z);
    ground.look(crop.x, y, crop.z);
    if (!ground.isSown(crop.x, crop.z) || ground.aboveWaterM < 0.5 || ground.besideRiverM < 0.4) return false;
    const { picture, rgb } = forms.stands[crop.crop]!;
    const isInner = Math.min(crop.insideM, behindRoadM) > innerM;
    // Pieces along an edge follow it. Rows of them all over the field would be lines to somebody who looks down on it.
    const yaw = (isInner ? 2 * Math.PI : 0.6) * this.#draw(ix, iz, 51) - (theme.fields!.angle * Math.PI) / 180;
    const scale = 0.93 + 0.14 * this.#draw(ix, iz, 52);
    plants[at + form] = forms.standAt;
    plants[at + model] = nothing;
    plants[at + px] = crop.x;
    plants[at + py] = y;
    plants[at + pz] = crop.z;
    plants[at + cos] = Math.cos(yaw) * scale;
    plants[at + sin] = Math.sin(yaw) * scale;
    plants[at + size] = scale;
    plants[at + keep] = picture + (isInner ? 0.5 : 0);
    const own = (7 * crop.pick) % 1;
    const light = ground.tone.cropLight();
    for (let k = 0; k < 3; k++) plants[at + tone + k] = light * rgb[k] * lerp(plotTint[0][k], plotTint[1][k], own);
    plants[at + tone + 3] = ground.openSky;
    plants[at + plantSize + form] = nothing;
    this.#keep[slot] = stoneKeep;
    return true;
  }

  /** Stones gather on the verge, but not where people stand. Nobody leaves any on a town's lawns. */
  #placeStone(at: number, ix: number, iz: number): boolean {
    if (this.ground.world.def.city) return false;
    const {
      plants,
      forms: { stones, stoneAt },
      ground,
    } = this;
    const pick = this.#draw(ix, iz, 11);
    const x = plants[at + px];
    const z = plants[at + pz];
    const roadM = ground.world.grid.dRoadAt(x, z);
    const [least, most] = roadM < vergeEndM ? [vergeStones, screeVergeStones] : [openStones, screeStones];
    if (roadM <= clearM || pick >= (this.#hasScree ? most : least) * stones || isCityPaved(ground.world, x, z))
      return false;
    const y = this.#groundFor(x, z, roadM);
    if (Number.isNaN(y) || ground.trodden > 0) return false;
    const scree = this.#screeAt(y);
    const isSnowy = ground.cover[3] > deepSnow;
    if (pick >= (isSnowy ? openStones : lerp(least, most, scree)) * stones) return false;
    const large = this.#draw(ix, iz, 12);
    plants[at + py] = y - 0.02;
    // Frost has broken scree small.
    plants[at + size] = lerp((0.75 + 1.2 * large) * (large > 0.9 ? 1.5 : 1), 0.35 + 0.9 * large ** 2, scree);
    plants[at + keep] = stoneKeep;
    this.#write(at, stoneAt[Math.floor(this.#draw(ix, iz, 13) * stoneAt.length)], 900 * pick);
    return true;
  }

  #plant(at: number, ix: number, iz: number, slot: number): void {
    const { plants, forms, ground } = this;
    const x = plants[at + px];
    const z = plants[at + pz];
    const roadM = ground.world.grid.dRoadAt(x, z);
    if (roadM < clearM || ground.world.grid.slopeAt(x, z) > steepest || isCityPaved(ground.world, x, z)) return;
    const y = this.#groundFor(x, z, roadM);
    if (Number.isNaN(y) || ground.trodden > bareFrom) return;
    const scree = this.#screeAt(y);
    if (scree > 0 && (ground.cover[3] > deepSnow || this.#draw(ix, iz, 41) < 0.3 * scree)) return;

    const { tuftAt, flowerAt, modelGrassAt, modelFlowerAt, flowers } = forms;
    let sort = this.#draw(ix, iz, 0) < 0.04 ? tuftAt[2] : this.#draw(ix, iz, 3) < 0.35 ? tuftAt[1] : tuftAt[0];
    let other = nothing;
    // A chance between the two limits below means no model: at low graphics quality and in mown parks there are none.
    const chance = this.isLow || ground.world.def.city ? 0.5 : this.#draw(ix, iz, 21);
    const isMeadow = scree < 0.5;
    let isFlower = false;
    if (isMeadow && modelGrassAt.length > 0 && chance < 0.07) {
      other = modelGrassAt[Math.floor(this.#draw(ix, iz, 22) * modelGrassAt.length)];
    } else if (isMeadow && flowers > 0) {
      const drift = this.#driftHere();
      if (drift > 0 && this.#draw(ix, iz, 6) < 0.55 * drift) {
        isFlower = true;
        const colour = valueNoise(x / 140, z / 140, this.#seed + 13);
        sort = flowerAt[colour < -0.17 ? 0 : colour <= 0.17 ? 1 : 2];
        if (modelFlowerAt.length > 0 && chance > 0.75)
          other = modelFlowerAt[Math.floor(this.#draw(ix, iz, 22) * modelFlowerAt.length)];
      }
    }
    plants[at + py] = y - 0.05;
    const lush = lerp(this.#lushness(x, z, roadM), 0.95, scree);
    // On a high verge, flowers as high as its grass would be shrubs.
    plants[at + size] = isFlower
      ? (0.75 + 0.35 * this.#draw(ix, iz, 5)) * Math.min(1.05, lush)
      : (0.7 + 0.7 * this.#draw(ix, iz, 5)) * lush * this.#besideFlowers();
    plants[at + keep] = this.#keep[slot];
    this.#write(at, sort, 6.283 * this.#draw(ix, iz, 4));
    plants[at + model] = other;
  }

  #plantMore(at: number, ix: number, iz: number): void {
    const {
      plants,
      forms: { dens, tuftAt, stoneAt },
      ground,
    } = this;
    plants[at + form] = nothing;
    const first = at - plantSize;
    if (
      plants[first + form] === nothing ||
      this.#draw(ix, iz, 31) >= ground.thicknessAt(plants[first + px], plants[first + pz]) * (this.isLow ? 0.9 : 1) ||
      dens <= 0
    )
      return;
    const x = plants[first + px] + (this.#draw(ix, iz, 32) - 0.5) * squareM;
    const z = plants[first + pz] + (this.#draw(ix, iz, 33) - 0.5) * squareM;
    const roadM = ground.world.grid.dRoadAt(x, z);
    if (roadM < clearM || isCityPaved(ground.world, x, z)) return;
    const y = ground.heightBeside(x, z, roadM);
    ground.look(x, y, z);
    if (ground.trodden > bareFrom) return;
    plants[at + px] = x;
    plants[at + py] = y - 0.05;
    plants[at + pz] = z;
    const scree = this.#screeAt(y);
    if (stoneAt.length > 0 && this.#draw(ix, iz, 42) < 0.75 * scree) {
      // Gravel between the tufts.
      plants[at + size] = 0.22 + 0.4 * this.#draw(ix, iz, 34);
      plants[at + py] = y - 0.01;
      plants[at + keep] = stoneKeep;
      this.#write(at, stoneAt[Math.floor(this.#draw(ix, iz, 35) * stoneAt.length)], 6.283 * this.#draw(ix, iz, 36));
      return;
    }
    plants[at + size] =
      (0.6 + 0.6 * this.#draw(ix, iz, 34)) * lerp(this.#lushness(x, z, roadM), 0.95, scree) * this.#besideFlowers();
    // Tufts of one place come and go together.
    plants[at + keep] = plants[first + keep];
    this.#write(at, this.#draw(ix, iz, 35) < 0.3 ? tuftAt[1] : tuftAt[0], 6.283 * this.#draw(ix, iz, 36));
  }

  /**
   * Height of the grass, as a factor. Verges are mown along the asphalt, and trodden down beside races. Behind, along
   * fences, and at the water, grass grows high.
   */
  #lushness(x: number, z: number, roadM: number): number {
    const {
      aboveWaterM,
      besideRiverM,
      tall,
      trodden,
      tone: { cut, high: uncut },
      world,
    } = this.ground;
    if (world.def.city) return lerp(lawn, island, uncut);
    const high = smoothStep(6.3, 8.6, roadM) * (1 - 0.6 * smoothStep(10, 14, roadM));
    // Thick patches are a little higher: nowhere does an even hedge of grass follow the road.
    const patch = lerp(0.5, 1, tall) * (0.75 + 0.25 * smoothStep(0.25, 0.8, this.ground.thicknessAt(x, z)));
    const lush =
      Math.max(0.5 + (0.3 + 0.75 * high) * patch, aboveWaterM < 1.8 || besideRiverM < 5 ? 1.35 : 0) *
      (1 - 0.6 * cut) *
      (1 + uncut);
    return Math.min(lush, highestM / this.forms.tuftM) * (1 - 0.6 * Math.min(1, trodden));
  }

  /** How thickly flowers stand where `ground` has looked last, 0 to 1. */
  #driftHere(): number {
    return smoothStep(0.18, 0.42, this.ground.drifts) * this.forms.flowers;
  }

  /** Factor on the height of grass beside flowers, where `ground` has looked last. */
  #besideFlowers(): number {
    return 1 - lowInDrifts * smoothStep(-0.2, 0.5, this.ground.drifts) * this.forms.flowers;
  }

  /** How far the meadow has given way to scree, 0 to 1. */
  #screeAt(y: number): number {
    const {
      theme: { scatter },
      route,
    } = this.ground.world;
    const aboveM = y - route.minAlt - scatter.treeLine;
    return aboveM <= thinM ? 0 : smoothStep(thinM, screeM, aboveM);
  }

  /** Height of the ground for a plant; NaN where nothing grows. `ground` then also knows the place's colour. */
  #groundFor(x: number, z: number, roadM: number): number {
    const {
      ground,
      ground: {
        world: { theme, route, field },
      },
    } = this;
    const isInPlot = roadM > 8.6 && ground.isInPlot(x, z);
    if (isInPlot && this.isLow) return NaN;
    if (roadM < tunnelM && route.tunnels.length > 0 && route.inTunnel(field.nearestIdx(x, z) * route.ds)) return NaN;
    const y = ground.heightBeside(x, z, roadM);
    ground.look(x, y, z);
    if (isInPlot && ground.isSown(x, z)) return NaN;
    const { beach } = theme.ground;
    return ground.aboveWaterM < Math.max(0.5, beach > 3 ? beach : 0) || ground.besideRiverM < 0.4 ? NaN : y;
  }

  /** Writes the rest of a plant whose place, size and `keep` are there. */
  #write(at: number, sort: number, yaw: number): void {
    const {
      plants,
      ground: {
        tone: { rgb },
        openSky,
      },
    } = this;
    const scale = plants[at + size];
    plants[at + form] = sort;
    plants[at + model] = nothing;
    plants[at + cos] = Math.cos(yaw) * scale;
    plants[at + sin] = Math.sin(yaw) * scale;
    plants[at + tone] = rgb[0];
    plants[at + tone + 1] = rgb[1];
    plants[at + tone + 2] = rgb[2];
    plants[at + tone + 3] = openSky;
  }
}
