import type { Bytes } from "../../core/bytes";
import { clamp } from "../../core/numbers";
import type { TrainerCommand } from "../../core/records";

/** First bytes of what is written to the control point. `responseCode` is the first byte of its answers. */
export const ftmsOpCodes = {
  requestControl: 0,
  reset: 1,
  setTargetResistance: 4,
  setTargetPower: 5,
  startResume: 7,
  stopPause: 8,
  setIndoorBikeSimulation: 0x11,
  setWheelCircumference: 0x12,
  responseCode: 0x80,
} as const;

/** German words for the trainer's result codes. */
const ftmsResultTexts: Readonly<Record<number, string>> = {
  1: "ok",
  2: "nicht unterstützt",
  3: "ungültiger Wert",
  4: "fehlgeschlagen",
  5: "keine Kontrolle",
};
export const ftmsResultText = (code: number): string => ftmsResultTexts[code] ?? `Code ${code}`;

export const encodeRequestControl = (): Bytes => Uint8Array.of(ftmsOpCodes.requestControl);
export const encodeStart = (): Bytes => Uint8Array.of(ftmsOpCodes.startResume);

export function encodeTargetPower(watts: number): Bytes {
  return Uint8Array.of(ftmsOpCodes.setTargetPower, ...int16(watts));
}

/** The level travels in tenths. One byte holds no more than 25.5, so every level above is sent as that. */
export function encodeTargetResistance(level: number): Bytes {
  return Uint8Array.of(ftmsOpCodes.setTargetResistance, clamp(Math.round(level * 10), 0, 255));
}

export function encodeSimulation({
  windMs = 0,
  gradePct,
  crr,
  cwKgM,
}: Extract<TrainerCommand, { kind: "sim" }>): Bytes {
  const rolling = Math.round(crr * 10_000);
  const air = Math.round(cwKgM * 100);
  return Uint8Array.of(
    ftmsOpCodes.setIndoorBikeSimulation,
    ...int16(windMs * 1000),
    ...int16(gradePct * 100),
    rolling,
    air,
  );
}

/** The bytes of a command, and its name in the traffic log. */
export function encodeCommand(command: TrainerCommand): { bytes: Bytes; label: string } {
  switch (command.kind) {
    case "erg":
      return { bytes: encodeTargetPower(command.watts), label: `ERG ${command.watts} W` };
    case "resistance":
      return { bytes: encodeTargetResistance(command.level), label: `Stufe ${command.level}` };
    case "sim":
      return { bytes: encodeSimulation(command), label: `Steigung ${command.gradePct.toFixed(2)} %` };
  }
}

export interface ControlPointResponse {
  /** First byte of the request that it answers. */
  requestOp: number;
  result: number;
  ok: boolean;
}

/** Null for anything that is no answer. */
export function parseControlPointResponse([first, requestOp, result]: Uint8Array): ControlPointResponse | null {
  if (first !== ftmsOpCodes.responseCode || requestOp === undefined || result === undefined) return null;
  return { requestOp, result, ok: result === 1 };
}

function int16(value: number): [low: number, high: number] {
  const whole = Math.round(value);
  return [whole & 0xff, (whole >> 8) & 0xff];
}
