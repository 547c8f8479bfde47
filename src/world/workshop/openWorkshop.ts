import { loadSettings } from "../../core/settings";
import { worldThread } from "../files/worldThread";
import { detectQuality, isMobileDevice } from "../quality/detectQuality";
import { qualityPreset, setCurrentQuality } from "../quality/preset";
import { resolveTier } from "../quality/tiers";
import { loadRiderFiles } from "../riders/figure/figures";
import { paintings } from "./paintings";

let isOpen = false;

/**
 * Prepares rides while the rider still chooses one: a worker thread paints the pictures that every ride uses, and the
 * riders' files are loaded. Without such a thread, the ride paints them itself.
 */
export async function openWorkshop(): Promise<void> {
  if (isOpen) return;
  isOpen = true;
  // Set now, since what is made before the first ride depends on the quality.
  setCurrentQuality(
    qualityPreset(resolveTier("auto", loadSettings().graphics, detectQuality(false).tier), isMobileDevice()),
  );
  void loadRiderFiles();
  // The thread can only be asked once it has loaded. A ride that begins before that paints for itself.
  await worldThread.start();
  // One picture after another: what a ride needs before its turn has come, it paints at once.
  for (const painting of paintings) await painting.letPaint(worldThread);
}
