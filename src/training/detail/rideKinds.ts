import { translate, type TextKey } from "../../i18n/translate";
import type { RideKind } from "../records";

const names: Record<RideKind, TextKey> = {
  world: "Radwelt",
  game: "Minispiel",
  workout: "Workout",
  free: "Freie Fahrt",
};

export const rideKindName = (kind: RideKind): string => translate(names[kind]);

/** Order in which the history offers kinds of ride to choose from. */
export const rideKindOrder: readonly RideKind[] = ["world", "workout", "free", "game"];
