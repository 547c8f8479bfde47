import { leftButtons, simKeyMap } from "../../core/records";
import { isTextEntry } from "../../core/textEntry";
import type { TrainerHub } from "../../core/trainerHub";

/** Keys of a simulated controller arrive as its buttons instead. */
export function steersAController({ code, target }: KeyboardEvent, hub: TrainerHub): boolean {
  const button = simKeyMap[code];
  if (!button || isTextEntry(target)) return false;
  const side = leftButtons.includes(button) ? "left" : "right";
  return hub.controllers.some((controller) => controller.kind === "sim" && controller.state === "connected" && controller.side === side);
}
