import { playField6IsShift } from "../../core/playField";
import { leftButtons, type ControllerButton, type ControllerSide, type ControllerSnapshot } from "../../core/records";
import { firstVarint, readProtoFields, zigzagDecode, type ProtoFields } from "./protoFields";

/** A paddle pulled this far, in percent, counts as a pressed button. */
const paddlePressed = 25;

const playButtons = {
  left: { pad: ["up", "left", "right", "down"], shift: "shiftUpL", on: "onL", paddle: "paddleL" },
  right: { pad: ["y", "z", "a", "b"], shift: "shiftUpR", on: "onR", paddle: "paddleR" },
} as const;

/** Buttons of a controller for both hands, in the order of their bits. */
const rideButtons: readonly ControllerButton[] = [
  "left",
  "up",
  "right",
  "down",
  "a",
  "b",
  "y",
  "z",
  "shiftUpL",
  "shiftDownL",
  "powerUpL",
  "onL",
  "shiftUpR",
  "shiftDownR",
  "powerUpR",
  "onR",
];

/** Reads the keys of one controller of a pair. A missing field means a released button. */
export function decodePlayKeys(fields: ProtoFields): ControllerSnapshot {
  const side = firstVarint(fields, 1) === 1 ? "left" : "right";
  const { pad, shift, on, paddle } = playButtons[side];
  const buttons: ControllerButton[] = [...pad, ...(playField6IsShift() ? [shift, on] : [on, shift])];
  const pressed = new Set(buttons.filter((_, i) => firstVarint(fields, 2 + i) === 0));
  const pulled = zigzagDecode(firstVarint(fields, 8) ?? 0);
  if (Math.abs(pulled) >= paddlePressed) pressed.add(paddle);
  return { side, pressed, analogLR: pulled / 100, analogUD: zigzagDecode(firstVarint(fields, 9) ?? 0) / 100 };
}

/** Reads the keys of both hands from one message. `advertised` is the side in the device's advertisement. */
export function decodeRideKeys(fields: ProtoFields, advertised: ControllerSide): ControllerSnapshot {
  const released = firstVarint(fields, 1) ?? 0xffff_ffff;
  const pressed = new Set(rideButtons.filter((_, bit) => (released & (1 << bit)) === 0));
  const axes = { paddles: 0, other: 0 };
  for (const reading of fields.get(3) ?? []) {
    if (typeof reading === "number") continue;
    const parts = readProtoFields(reading);
    const location = firstVarint(parts, 1) ?? 0;
    const value = zigzagDecode(firstVarint(parts, 2) ?? 0);
    const axis = location <= 1 ? "paddles" : "other";
    if (axis === "paddles" && Math.abs(value) >= paddlePressed) pressed.add(location === 0 ? "paddleL" : "paddleR");
    if (Math.abs(value) > Math.abs(axes[axis])) axes[axis] = value;
  }
  const side = advertised === "unknown" ? sideOf(pressed) : advertised;
  return { side, pressed, analogLR: axes.paddles / 100, analogUD: axes.other / 100 };
}

/** Reads the keys of the small round controller, which has only "+" and "−". */
export function decodeClickKeys(fields: ProtoFields): ControllerSnapshot {
  const buttons: ControllerButton[] = ["shiftUpR", "shiftUpL"];
  return {
    side: "unknown",
    pressed: new Set(buttons.filter((_, i) => firstVarint(fields, 1 + i) === 0)),
    analogLR: 0,
    analogUD: 0,
  };
}

function sideOf(pressed: ReadonlySet<ControllerButton>): ControllerSide {
  if (pressed.size === 0) return "unknown";
  return [...pressed].every((button) => leftButtons.includes(button)) ? "left" : "right";
}
