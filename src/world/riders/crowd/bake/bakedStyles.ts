import type { AnimationClip, Object3D } from "three";
import { inSlices } from "../../../../core/inSlices";
import { loadModelFile } from "../../../files/models/modelFile";
import { peopleOnCard } from "../onCard";
import type { PedestrianStyle } from "../styles";
import { type BakedStyle, bakeStyle } from "./bakeStyle";
import type { BakeLevel } from "./personMesh";

/** Milliseconds of baking in one go: short enough for a frame of a ride in which somebody new appears. */
const sliceMs = 4;

/** Figures that were baked once, shared by all crowds for good. */
export class BakedStyles {
  readonly #baked = new Map<string, Promise<BakedStyle | undefined>>();

  /** `load` reads a model, a new one each time, and may fail. */
  constructor(private readonly load: (file: string) => Promise<{ scene: Object3D; animations: AnimationClip[] }>) {}

  /**
   * Returns a baked figure, which the first call bakes. Undefined when there is no such model: nobody in that style is
   * seen then.
   */
  get(style: PedestrianStyle, level: BakeLevel): Promise<BakedStyle | undefined> {
    const key = `${style.id} ${level}`;
    const known = this.#baked.get(key);
    if (known) return known;
    const result = this.#bake(style, level).catch(() => undefined);
    this.#baked.set(key, result);
    return result;
  }

  async #bake(style: PedestrianStyle, level: BakeLevel): Promise<BakedStyle | undefined> {
    const { scene, animations } = await this.load(style.file);
    const baked = await inSlices(bakeStyle(style, level, scene, animations), undefined, undefined, sliceMs);
    if (!baked) return undefined;
    peopleOnCard.keep(baked.vat);
    if (baked.map) peopleOnCard.keep(baked.map);
    return baked;
  }
}

export const bakedStyles = new BakedStyles(loadModelFile);
