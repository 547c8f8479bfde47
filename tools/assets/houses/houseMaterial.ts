import type { common } from "../kit/building/colours";

/** What the houses of villages are built of. Their forms say in which colours. */
export type HouseMaterial =
  | "putz_wand"
  | "bretter"
  | "balken"
  | "dach_ziegel"
  | "schnee"
  | "stein_sockel"
  | "laden_holz"
  | keyof typeof common;
