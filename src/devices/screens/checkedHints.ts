import type { ControllerButton } from "../../core/records";
import type { TextKey } from "../../i18n/translate";

export type PadKind = "left" | "right" | "click";

export interface PadState {
  pressed: ReadonlySet<ControllerButton>;
  /** How far the paddle is pushed, −1 to 1. */
  paddle: number;
}

/** What the rider can do with a controller, and the buttons that do it. */
export interface ControllerHint {
  ids: readonly ControllerButton[];
  key: string;
  text: TextKey;
}

export const controllerHints: Readonly<Record<PadKind, readonly ControllerHint[]>> = {
  left: [
    { ids: ["up", "down", "left", "right"], key: "✥", text: "Menü bewegen" },
    { ids: ["shiftUpL", "shiftDownL"], key: "−", text: "Leichter schalten" },
    { ids: ["paddleL"], key: "◖", text: "Nach links lenken" },
  ],
  right: [
    { ids: ["a"], key: "A", text: "Auswählen" },
    { ids: ["b"], key: "B", text: "Zurück" },
    { ids: ["z"], key: "Z", text: "Ansicht wechseln" },
    { ids: ["y"], key: "Y", text: "Spezial" },
    { ids: ["shiftUpR", "shiftDownR"], key: "+", text: "Schwerer schalten" },
    { ids: ["paddleR"], key: "◗", text: "Nach rechts lenken" },
  ],
  click: [
    { ids: ["shiftUpR"], key: "+", text: "Schwerer schalten" },
    { ids: ["shiftUpL"], key: "−", text: "Leichter schalten" },
  ],
};

/** Whether the paddle is pulled further than a resting finger moves it. */
export const isPaddlePulled = (paddle: number): boolean => Math.abs(paddle) > 0.25;

export function isHintActive({ ids }: ControllerHint, { pressed, paddle }: PadState): boolean {
  return ids.some((id) => pressed.has(id) || ((id === "paddleL" || id === "paddleR") && isPaddlePulled(paddle)));
}

/** Adds the positions of the hints that the rider is trying right now. Returns the same set when none is new. */
export function withActiveHints(checked: ReadonlySet<number>, kind: PadKind, state: PadState): ReadonlySet<number> {
  const active = [...controllerHints[kind].keys()].filter(
    (i) => !checked.has(i) && isHintActive(controllerHints[kind][i]!, state),
  );
  return active.length > 0 ? new Set([...checked, ...active]) : checked;
}
