import { leftButtons, simKeyMap } from "../../core/records";
import { isTextEntry } from "../../core/textEntry";
import type { TrainerHub } from "../../core/trainerHub";
import type { NavPopup } from "./fields";

/** Keys of a simulated controller arrive as its buttons instead, except where they write. */
export function steersAController(
  { code, key, target }: KeyboardEvent,
  hub: TrainerHub,
  popup: NavPopup | undefined,
): boolean {
  const button = simKeyMap[code];
  if (!button || isTextEntry(target) || (popup?.kind === "keyboard" && key.length === 1)) return false;
  const side = leftButtons.includes(button) ? "left" : "right";
  return hub.controllers.some(
    (controller) => controller.kind === "sim" && controller.state === "connected" && controller.side === side,
  );
}
