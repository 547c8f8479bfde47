import type { Field } from "../kit/field";

/** A surface: a photo and a normal map are made of the same heights. */
export interface Ground {
  heights: Field;
  /** Brightness as in a photo, 0 to 1. */
  shades: Field;
  /** How much moss or leaves cover it, 0 to 1: colour photos show them in a colour of their own. */
  growth?: Field;
}

/**
 * Paints a surface of `size` × `size` pixels that covers `metres` metres and then repeats. The name is the seed of its
 * random numbers.
 */
export type GroundBuilder = (name: string, size: number, metres: number) => Ground;
