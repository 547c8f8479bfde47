import type { ControllerButton } from "../../core/records";

export type GameKeyInput = { kind: "button"; id: ControllerButton } | { kind: "gear"; dir: 1 | -1 } | { kind: "pause" };

const button = (id: ControllerButton): GameKeyInput => ({ kind: "button", id });
const [a, y, z, pause] = [button("a"), button("y"), button("z"), { kind: "pause" } as const];

const keys: Readonly<Partial<Record<string, GameKeyInput>>> = {
  ArrowUp: button("up"),
  ArrowDown: button("down"),
  ArrowLeft: button("left"),
  ArrowRight: button("right"),
  " ": a,
  Enter: a,
  PageUp: { kind: "gear", dir: 1 },
  "+": { kind: "gear", dir: 1 },
  PageDown: { kind: "gear", dir: -1 },
  "-": { kind: "gear", dir: -1 },
  Escape: pause,
  y,
  i: y,
  z,
  j: z,
  p: pause,
};

/** What a key of the keyboard does in a game. `key` is its name, not its place. */
export const keyToGameInput = (key: string): GameKeyInput | undefined =>
  keys[key.length === 1 ? key.toLowerCase() : key];
