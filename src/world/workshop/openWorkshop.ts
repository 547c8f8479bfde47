import { loadSettings } from "../../core/settings";
import { worldThread } from "../files/worldThread";
import { detectQuality, isMobileDevice } from "../quality/detectQuality";
import { qualityPreset, setCurrentQuality } from "../quality/preset";
import { resolveTier } from "../quality/tiers";
import { loadRiderFiles } from "../riders/figure/figures";
import { paintings } from "./paintings";

let isOpen = false;

/** Has what every ride draws with painted by another thread, and loads its riders, while the rider still chooses. Without such a thread, the ride paints itself. */
export async function openWorkshop(): Promise<void> {
  if (isOpen) return;
  isOpen = true;
  // What is made before the first ride depends on it.
  setCurrentQuality(
    qualityPreset(resolveTier("auto", loadSettings().graphics, detectQuality(false).tier), isMobileDevice()),
  );
  void loadRiderFiles();
  // Nobody waits for a thread that still loads.
  await worldThread.start();
  // One after another: what a ride needs before its turn has come, it paints at once.
  for (const painting of paintings) await painting.letPaint(worldThread);
}
