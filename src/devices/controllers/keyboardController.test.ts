import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { KeyboardController, simKeyLabels } from "./keyboardController";

const page = new EventTarget();
const heard: string[] = [];
let left: KeyboardController;
let right: KeyboardController;

/** Sends a key event. Returns whether the page still handles the key itself. */
function key(type: "keydown" | "keyup", code: string, more: Partial<KeyboardEvent> = {}): boolean {
  const event = Object.assign(new Event(type, { cancelable: true }), { code });
  for (const [name, value] of Object.entries(more)) Object.defineProperty(event, name, { value });
  return page.dispatchEvent(event);
}

beforeEach(async () => {
  heard.length = 0;
  left = new KeyboardController("left", page);
  right = new KeyboardController("right", page);
  for (const controller of [left, right]) {
    controller.onButton.on(({ button, down, side }) => heard.push(`${side} ${button} ${down ? "down" : "up"}`));
    await controller.connect();
  }
});
afterEach(async () => {
  await left.disconnect();
  await right.disconnect();
});

describe("keyboard controllers", () => {
  it("a held key gives one press and one release, and its repeats don't scroll the page", () => {
    expect([key("keydown", "ArrowUp"), key("keydown", "ArrowUp", { repeat: true })]).toEqual([false, false]);
    key("keyup", "ArrowUp");
    expect(heard).toEqual(["left up down", "left up up"]);
  });

  it("each key reaches one hand", () => {
    for (const code of ["KeyQ", "KeyP", "KeyE", "KeyU", "KeyX"]) key("keydown", code);
    expect(heard).toEqual(["left shiftUpL down", "right shiftUpR down", "left paddleL down", "right paddleR down"]);
  });

  it.each([
    { place: "a text field", more: { target: { tagName: "INPUT", type: "text" } }, isHeard: false },
    { place: "a range slider", more: { target: { tagName: "INPUT", type: "range" } }, isHeard: true },
    { place: "the page with Ctrl held", more: { ctrlKey: true }, isHeard: false },
  ])("a key in $place is heard: $isHeard", ({ more, isHeard }) => {
    expect(key("keydown", "ArrowLeft", more as unknown as Partial<KeyboardEvent>)).toBe(!isHeard);
    expect(heard.length > 0).toBe(isHeard);
  });

  it.each([
    {
      what: "is let go in a text field",
      end: () => key("keyup", "KeyE", { target: { tagName: "TEXTAREA" } } as unknown as Partial<KeyboardEvent>),
    },
    { what: "is let go after Ctrl was pressed", end: () => key("keyup", "KeyE", { ctrlKey: true }) },
    { what: "is held while another window comes to the front", end: () => page.dispatchEvent(new Event("blur")) },
    { what: "is held while the controller is removed", end: () => left.disconnect() },
  ])("the paddle lets go when its key $what", async ({ end }) => {
    const paddles: number[] = [];
    left.onSnapshot.on(({ analogLR }) => paddles.push(analogLR));
    left.onState.on((state) => heard.push(state));
    key("keydown", "KeyE");
    await end();
    expect(paddles).toEqual([-1, 0]);
    expect(heard.slice(0, 2)).toEqual(["left paddleL down", "left paddleL up"]);
  });

  it("connecting twice hears each key once, and a removed controller none", async () => {
    await left.connect();
    key("keydown", "KeyQ");
    key("keyup", "KeyQ");
    await left.disconnect();
    key("keydown", "KeyQ");
    expect(heard).toEqual(["left shiftUpL down", "left shiftUpL up"]);
  });

  it("buttons show their keys", () => {
    expect([simKeyLabels.up, simKeyLabels.shiftUpL, simKeyLabels.a]).toEqual(["↑", "Q", "L"]);
  });
});
