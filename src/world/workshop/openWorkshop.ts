import { worldThread } from "../files/worldThread";
import { loadRiderFiles } from "../riders/figure/figures";
import { paintings } from "./paintings";

let isOpen = false;

/** Has what every ride draws with painted by another thread, and loads its riders, while the rider still chooses. Without such a thread, the ride paints itself. */
export async function openWorkshop(): Promise<void> {
  if (isOpen) return;
  isOpen = true;
  void loadRiderFiles();
  // Nobody waits for a thread that still loads.
  await worldThread.start();
  // One after another: what a ride needs before its turn has come, it paints at once.
  for (const painting of paintings) await painting.letPaint(worldThread);
}
