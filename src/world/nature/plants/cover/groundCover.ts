import { type InstancedMesh, type Material, Vector2, Vector3, Vector4 } from "three";
import type { HeightAt, WorldModels } from "../../../landscape/buildSite";
import { currentQuality } from "../../../quality/preset";
import type { WorldLayout } from "../../../records";
import { grassMaterial } from "../materials/grassMaterial";
import type { GrassField } from "../materials/grassField";
import type { PlantUniforms } from "../materials/windSway";
import { type CoverForms, coverForms } from "./coverForms";
import { CoverGround } from "./coverGround";
import { CoverMesh } from "./coverMesh";
import { CoverPlants, plantAt, plantSize, squareM } from "./coverPlants";

/** Metres from the camera to the middle of the cover, where the rider is: what lies behind a camera is wasted. */
export const coverAheadM = 8;

/** The middle may have moved so far from that of what is on show, before it is built anew. */
const stepM = 2.5;
/** Further away it is built at once, and what was begun for another place is dropped. */
const jumpM = 5;
/** Beyond the radius, for the way that the middle makes until the next build is there. */
const marginM = 5.5;
/** Width in which one form takes over from another. */
const bandM = 2;
const modelM = 24;
const endless = 10_000;
const unfit = 1e9;

export interface CoverOptions {
  world: WorldLayout;
  uniforms: PlantUniforms;
  heightAt: HeightAt;
  /** What a foot stands on: beside the road the verge, which lies above the land. */
  groundAt: HeightAt;
  /** Metres; 0 is without any. */
  radius: number;
  models: WorldModels;
  /** Fewer and simpler. */
  low: boolean;
}

/** Grass, flowers and small stones around the rider, built anew row by row as the ride goes on. Between two builds the shader alone fades them. */
export class GroundCover {
  readonly meshes: readonly InstancedMesh[];
  readonly field: GrassField;
  readonly mat: Material;
  readonly #options: CoverOptions;
  readonly #forms: CoverForms;
  readonly #lists: readonly CoverMesh[];
  #plants: CoverPlants | undefined;
  #radius: number;
  #low: boolean;
  /** Middle of what is on show. */
  #lastX = unfit;
  #lastZ = 0;
  /** Middle of what is being built. */
  #jobX = 0;
  #jobZ = 0;
  /** Next row of squares; NaN without a job. */
  #row = NaN;

  constructor(options: CoverOptions) {
    const { world, uniforms, radius, models, low } = this.#options = options;
    this.#radius = radius;
    this.#low = low;
    this.#forms = coverForms(world.theme, models);
    this.field = { uGrass: { value: new Vector4() }, uMiddle: { value: new Vector2() }, uSoil: { value: new Vector3(...this.#forms.soil) } };
    this.mat = grassMaterial(uniforms, 0.11, 2.1, this.field);
    this.#lists = this.#forms.forms.map((form) => new CoverMesh(form, this.mat));
    this.meshes = this.#lists.map(({ mesh }) => mesh);
    this.#fitTier();
  }

  get radius(): number { return this.#radius; }
  get low(): boolean { return this.#low; }

  /** Goes on building around a place. `force` finishes at once. */
  refresh(x: number, z: number, force = false, budgetMs = 1.5): void {
    if (this.#lists.length === 0) return;
    this.field.uMiddle.value.set(x, z);
    const away = Math.hypot(x - this.#lastX, z - this.#lastZ);
    if (Math.hypot(x - this.#jobX, z - this.#jobZ) > jumpM) this.#row = NaN;
    if (Number.isNaN(this.#row)) {
      if (!force && away < stepM) return;
      this.#begin(x, z);
    }
    const isUrgent = force || away > jumpM;
    const startMs = isUrgent ? 0 : performance.now();
    const lastRow = Math.ceil((this.#jobZ + this.#reachM) / squareM);
    while (this.#row <= lastRow) {
      this.#buildRow(this.#row++);
      if (!isUrgent && performance.now() - startMs > budgetMs) return;
    }
    this.#swap();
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
  }

  get #reachM(): number { return this.#radius + marginM; }

  #startAnew(): void {
    this.#plants = undefined;
    this.#row = NaN;
    this.#lastX = unfit;
    this.#fitTier();
  }

  /** Soft edges need several samples in each pixel. They follow the tier: what is drawn into changes within a frame, and the shader with it. */
  #fitTier(): void {
    const isSoft = currentQuality().msaa > 0;
    if (this.mat.alphaToCoverage === isSoft) return;
    this.mat.alphaToCoverage = isSoft;
    this.mat.needsUpdate = true;
  }

  #begin(x: number, z: number): void {
    const { world, heightAt, groundAt } = this.#options;
    this.#plants ??= new CoverPlants(this.#forms, new CoverGround(world, heightAt, groundAt, this.#reachM), this.#reachM, this.#low ? 0.9 : 1);
    this.#jobX = x;
    this.#jobZ = z;
    this.#row = Math.floor((z - this.#reachM) / squareM);
    for (const list of this.#lists) list.begin();
  }

  #buildRow(iz: number): void {
    const plants = this.#plants!;
    const { plants: values } = plants;
    const [centreX, centreZ, radius, reachM] = [this.#jobX, this.#jobZ, this.#radius, this.#reachM];
    const nearM = Math.min(14, radius * (this.#low ? 0.3 : 0.4));
    const halfM = Math.sqrt(Math.max(0, (reachM + squareM) ** 2 - (iz * squareM - centreZ) ** 2));
    const last = Math.ceil((centreX + halfM) / squareM);
    for (let ix = Math.floor((centreX - halfM) / squareM) - 1; ix <= last; ix++) {
      const at = plants.find(ix, iz);
      const dx = values[at + plantAt.x] - centreX;
      const dz = values[at + plantAt.z] - centreZ;
      const away = Math.sqrt(dx * dx + dz * dz);
      if (away > reachM || !plants.grows(at, ix, iz, Math.max(0, 1 - Math.max(0, away - marginM) / radius))) continue;
      const model = values[at + plantAt.model];
      if (model >= 0 && isWithin(away, 0, modelM)) this.#lists[model].write(values, at, 0, modelM);
      const innerM = model >= 0 ? modelM : 0;
      const form = values[at + plantAt.form];
      if (isWithin(away, innerM, nearM)) this.#lists[form].write(values, at, innerM, nearM);
      const midM = Math.max(innerM, nearM);
      if (isWithin(away, midM, endless)) this.#lists[this.#forms.midOf[form]].write(values, at, midM, endless);
      if (isWithin(away, 0, nearM) && plants.growsMore(at, ix, iz)) this.#lists[values[at + plantSize + plantAt.form]].write(values, at + plantSize, 0, nearM);
    }
  }

  #swap(): void {
    this.#row = NaN;
    this.#lastX = this.#jobX;
    this.#lastZ = this.#jobZ;
    const radius = this.#radius;
    this.field.uGrass.value.set(radius, Math.min(6, 0.3 * radius), bandM, 0);
    for (const list of this.#lists) list.swap();
  }
}

/** Whether something at this distance may come between two others before the next build. */
const isWithin = (away: number, innerM: number, outerM: number) => innerM < outerM && away + marginM > innerM - bandM && away - marginM < outerM + bandM;
