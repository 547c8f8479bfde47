import type { ControllerSide, ControllerSnapshot } from "../../core/records";
import { decodeClickKeys, decodePlayKeys, decodeRideKeys } from "./keyMessages";
import { controllerMessageIds as ids } from "./protocol";
import { firstVarint, readProtoFields, type ProtoFields } from "./protoFields";

export type ControllerMessage =
  | { kind: "keys"; snapshot: ControllerSnapshot }
  | { kind: "battery"; percent: number }
  | { kind: "idle" }
  /** `id` is −1 for an empty message. */
  | { kind: "other"; id: number };

/**
 * Decodes a message, which must be decrypted already. Throws when it is cut or malformed. `advertised` is the side in
 * the device's advertisement.
 */
export function decodeControllerMessage(message: Uint8Array, advertised: ControllerSide): ControllerMessage {
  const id = message[0] ?? -1;
  const fields = () => readProtoFields(message.subarray(1));
  switch (id) {
    case ids.playKeys:
      return { kind: "keys", snapshot: decodePlayKeys(fields()) };
    case ids.rideKeys:
      return { kind: "keys", snapshot: decodeRideKeys(fields(), advertised) };
    case ids.clickKeys:
      return { kind: "keys", snapshot: decodeClickKeys(fields()) };
    case ids.battery:
    case ids.batteryStatus: {
      const percent = batteryPercent(fields());
      return percent !== undefined && percent <= 100 ? { kind: "battery", percent } : { kind: "other", id };
    }
    case ids.idle:
      return { kind: "idle" };
    default:
      return { kind: "other", id };
  }
}

function batteryPercent(fields: ProtoFields): number | undefined {
  return firstVarint(fields, 2) ?? firstVarint(fields, 1);
}
