export type ToastKind = "info" | "ring" | "award" | "boost";

/** A short text over the ride, translated already. */
export interface RideToast {
  id: number;
  text: string;
  kind: ToastKind;
}
