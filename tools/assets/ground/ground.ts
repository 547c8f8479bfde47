import type { Field } from "../kit/field";

/** A surface: a photo and a normal map are made of the same heights. */
export interface Ground {
  heights: Field;
  /** As photographed, 0 to 1. */
  shades: Field;
}

/** Paints a surface of `size` pixels that repeats; chance comes from the name. */
export type GroundBuilder = (name: string, size: number) => Ground;
