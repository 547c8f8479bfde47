import { type InstancedMesh, type Material, Vector2, Vector3, Vector4 } from "three";
import type { HeightAt, WorldModels } from "../../../landscape/buildSite";
import type { WorldLayout } from "../../../records";
import { grassMaterial } from "../materials/grassMaterial";
import type { GrassField } from "../materials/grassField";
import { standMaterial } from "../materials/standMaterial";
import type { PlantUniforms } from "../materials/windSway";
import { type CoverForms, coverForms } from "./coverForms";
import { CoverGround } from "./coverGround";
import { CoverMesh } from "./coverMesh";
import { CoverPlants, marginM, plantAt, plantSize, squareM } from "./coverPlants";

/** Metres from the camera to the middle of the cover, where the rider is: what lies behind a camera is wasted. */
export const coverAheadM = 8;

/** How far the middle of the cover may move before it is built anew. */
const stepM = 2.5;
/** How far the middle may move before the cover is built at once, and what was begun for another place is dropped. */
const jumpM = 5;
/** Half the width of the zone in which one form of a plant takes over from another. */
const overlapM = 2;
/** Distance within which a few tufts are shown as models. All others change to their simpler form before that. */
const modelM = 24;
const endless = 10_000;
/** Where the two distances of each band stand in `#bands`. */
const [near, far, asModel, pastModel, always] = [0, 2, 4, 6, 8];
const unfit = 1e9;

export interface CoverOptions {
  world: WorldLayout;
  uniforms: PlantUniforms;
  heightAt: HeightAt;
  /** Height of what a foot stands on: beside the road the verge, which lies above the land. */
  groundAt: HeightAt;
  /** Metres; with 0 there is no cover. */
  radius: number;
  models: WorldModels;
  /** Fewer and simpler plants, for weak machines. */
  low: boolean;
}

/**
 * Grass, flowers and small stones around the rider, built anew row by row as the ride goes on. Between two builds the
 * shader alone fades them.
 */
export class GroundCover {
  readonly meshes: readonly InstancedMesh[];
  readonly field: GrassField;
  readonly mat: Material;
  readonly #standMat: Material | undefined;
  readonly #options: CoverOptions;
  readonly #forms: CoverForms;
  readonly #lists: readonly CoverMesh[];
  #plants: CoverPlants | undefined;
  #radius: number;
  #low: boolean;
  /** Middle of the cover that is on show. */
  #lastX = unfit;
  #lastZ = 0;
  /** Middle of the cover that is being built. */
  #jobX = 0;
  #jobZ = 0;
  readonly #bands = new Float64Array([0, 0, 0, endless, 0, modelM, modelM, endless, 0, endless]);
  /** Next row of squares to build; NaN when nothing is being built. */
  #row = NaN;

  constructor(options: CoverOptions) {
    const { world, uniforms, radius, models, low } = (this.#options = options);
    this.#radius = radius;
    this.#low = low;
    this.#forms = coverForms(world.theme, models, !low);
    this.field = {
      uGrass: { value: new Vector4() },
      uMiddle: { value: new Vector2() },
      uSoil: { value: new Vector3(...this.#forms.soil) },
    };
    this.mat = grassMaterial(uniforms, 0.11, 2.1, this.field);
    const { forms, standAt } = this.#forms;
    this.#standMat = standAt < 0 ? undefined : standMaterial(uniforms, this.field);
    this.#lists = forms.map((form, at) => new CoverMesh(form, at === standAt ? this.#standMat! : this.mat));
    this.meshes = this.#lists.map(({ mesh }) => mesh);
    this.#startAnew();
  }

  get radius(): number {
    return this.#radius;
  }
  get low(): boolean {
    return this.#low;
  }

  /** Goes on building around a place. `force` finishes at once. */
  refresh(x: number, z: number, force = false, budgetMs = 1.5): void {
    if (this.#lists.length === 0) return;
    this.field.uMiddle.value.set(x, z);
    const awaySq = (x - this.#lastX) ** 2 + (z - this.#lastZ) ** 2;
    if ((x - this.#jobX) ** 2 + (z - this.#jobZ) ** 2 > jumpM ** 2) this.#row = NaN;
    if (Number.isNaN(this.#row)) {
      if (!force && awaySq < stepM ** 2) return;
      this.#begin(x, z);
    }
    if (this.stream(force || awaySq > jumpM ** 2 ? Infinity : budgetMs)) this.#swap();
  }

  /** Goes on building for at most `budgetMs`. Returns whether all is there. */
  stream(budgetMs: number): boolean {
    const startMs = performance.now();
    const lastRow = Math.ceil((this.#jobZ + this.#reachM) / squareM);
    while (this.#row <= lastRow) {
      this.#buildRow(this.#row++);
      if (performance.now() - startMs > budgetMs) return false;
    }
    return true;
  }

  setLow(low: boolean): void {
    this.#low = low;
    this.#startAnew();
  }

  setRadius(radius: number): void {
    this.#radius = radius;
    this.#startAnew();
  }

  dispose(): void {
    for (const list of this.#lists) list.dispose();
    this.mat.dispose();
    this.#standMat?.dispose();
  }

  get #reachM(): number {
    return this.#radius + marginM;
  }

  #startAnew(): void {
    this.#bands[near + 1] = this.#bands[far] = Math.min(14, this.#radius * (this.#low ? 0.3 : 0.4));
    this.#plants = undefined;
    this.#row = NaN;
    this.#lastX = unfit;
  }

  #begin(x: number, z: number): void {
    const { world, heightAt, groundAt } = this.#options;
    this.#plants ??= new CoverPlants(
      this.#forms,
      new CoverGround(world, heightAt, groundAt, this.#reachM),
      this.#reachM,
      this.#low,
    );
    this.#jobX = x;
    this.#jobZ = z;
    this.#plants.around.set([x, z, this.#radius]);
    this.#row = Math.floor((z - this.#reachM) / squareM);
    for (const list of this.#lists) list.begin();
  }

  #buildRow(iz: number): void {
    const plants = this.#plants!;
    const { plants: values, away } = plants;
    const halfM = Math.sqrt(Math.max(0, (this.#reachM + squareM) ** 2 - (iz * squareM - this.#jobZ) ** 2));
    const last = Math.ceil((this.#jobX + halfM) / squareM);
    for (let ix = Math.floor((this.#jobX - halfM) / squareM) - 1; ix <= last; ix++) {
      const at = plants.at(ix, iz);
      if (at < 0) continue;
      const awayM = away[0];
      const model = values[at + plantAt.model];
      const form = values[at + plantAt.form];
      if (form === this.#forms.standAt) {
        this.#lists[form].write(values, at, this.#bands, always);
        continue;
      }
      if (model < 0) {
        if (this.#isIn(near, awayM)) this.#lists[form].write(values, at, this.#bands, near);
        if (this.#isIn(far, awayM)) this.#lists[this.#forms.midOf[form]].write(values, at, this.#bands, far);
      } else {
        if (this.#isIn(asModel, awayM)) this.#lists[model].write(values, at, this.#bands, asModel);
        if (this.#isIn(pastModel, awayM))
          this.#lists[this.#forms.midOf[form]].write(values, at, this.#bands, pastModel);
      }
      const isNear = this.#isIn(near, awayM);
      // A short radius is thick up to its end: thinned out, it would be a bare lawn.
      const isThick = this.#low && !this.#options.world.def.city && this.#isIn(far, awayM);
      if (!(isNear || isThick) || !plants.growsMore(at, ix, iz)) continue;
      const second = at + plantSize;
      const more = values[second + plantAt.form];
      if (isNear) this.#lists[more].write(values, second, this.#bands, near);
      if (isThick && this.#forms.midOf[more] >= 0)
        this.#lists[this.#forms.midOf[more]].write(values, second, this.#bands, far);
    }
  }

  /** Whether something at this distance may come into a band before the next build. */
  #isIn(band: number, awayM: number): boolean {
    return awayM + marginM > this.#bands[band] - overlapM && awayM - marginM < this.#bands[band + 1] + overlapM;
  }

  #swap(): void {
    this.#row = NaN;
    this.#lastX = this.#jobX;
    this.#lastZ = this.#jobZ;
    const radius = this.#radius;
    this.field.uGrass.value.set(radius, Math.min(6, 0.3 * radius), overlapM, 0);
    for (const list of this.#lists) list.swap();
  }
}
