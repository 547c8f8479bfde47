import { worldThread } from "../files/worldThread";
import { paintings } from "./paintings";

let isOpen = false;

/** Has what every ride draws with painted by another thread, while the rider still chooses. Without one, the ride paints it itself. */
export async function openWorkshop(): Promise<void> {
  if (isOpen) return;
  isOpen = true;
  worldThread.start();
  // One after another: what a ride needs before its turn has come, it paints at once.
  for (const painting of paintings) await painting.letPaint(worldThread);
}
