import { storageGet, storageSet } from "../../core/storage";
import type { TextKey } from "../../i18n/translate";
import type { CameraMode } from "../../world/records";
import { cameraModes } from "../../world/view/camera/cameraRig";

const key = "quenmark.world.view.v1";

export function loadViewMode(): CameraMode {
  const stored = storageGet(key);
  return cameraModes.find((mode) => mode === stored) ?? "chase";
}

export function saveViewMode(mode: CameraMode): void {
  storageSet(key, mode);
}

export const nextViewMode = (mode: CameraMode): CameraMode =>
  cameraModes[(cameraModes.indexOf(mode) + 1) % cameraModes.length];

export const viewModeLabels: Readonly<Record<CameraMode, TextKey>> = {
  chase: "Verfolger",
  close: "Nah",
  ego: "Fahrersicht",
  high: "Von oben",
  tv: "TV-Regie",
  side: "Seitlich",
};
