import { leftButtons, simKeyMap } from "../../core/records";
import { isTextEntry } from "../../core/textEntry";
import type { TrainerHub } from "../../core/trainerHub";
import type { NavPopup } from "./fields";

/**
 * Whether a key stands for a button of a simulated controller, and so isn't for the navigation. Never while the rider
 * types.
 */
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
