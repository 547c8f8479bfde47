import type { ScanResult } from "@capacitor-community/bluetooth-le";
import { asBytes } from "../../core/bytes";
import type { ControllerAdvert } from "../../core/records";
import { controllerUuids } from "./protocol";

const models: Readonly<Partial<Record<number, ControllerAdvert>>> = {
  2: { model: "play", side: "right" },
  3: { model: "play", side: "left" },
  7: { model: "ride", side: "right" },
  8: { model: "ride", side: "left" },
  9: { model: "click", side: "unknown" },
  10: { model: "click2", side: "right" },
  11: { model: "click2", side: "left" },
  14: { model: "play2", side: "unknown" },
};

export const unknownController: ControllerAdvert = { model: "unknown", side: "unknown" };

export function controllerModel(byte: number): ControllerAdvert {
  return models[byte] ?? unknownController;
}

/**
 * Reads model and side from a controller's advertisement. Null unless its manufacturer data say that it is a
 * controller.
 */
export function controllerAdvert({
  manufacturerData = {},
}: Pick<ScanResult, "manufacturerData">): ControllerAdvert | null {
  for (const [company, data] of Object.entries(manufacturerData)) {
    // Some systems write the number as "2378", others as "0x094a"; `Number` reads both.
    if (Number(company) === controllerUuids.companyId && data.byteLength > 0) return controllerModel(asBytes(data)[0]!);
  }
  return null;
}
