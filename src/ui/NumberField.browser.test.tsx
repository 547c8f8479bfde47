import { useState } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { setInputValue } from "./navigation/fields";
import { NumberField } from "./NumberField";

let root: Root;
let stored: number[];
const field = () => document.querySelector<HTMLInputElement>("#f-Gewicht")!;

function Weight() {
  const [value, setValue] = useState(70);
  return (
    <NumberField
      label="Gewicht"
      unit="kg"
      value={value}
      min={40}
      max={200}
      onChange={(next) => {
        stored.push(next);
        setValue(next);
      }}
    />
  );
}

beforeEach(() => {
  stored = [];
  const host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
  flushSync(() => root.render(<Weight />));
});

afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
});

it.each([
  { keys: "250{Tab}", stored: [200], shown: "200" },
  { keys: "90{Enter}", stored: [90], shown: "90" },
  { keys: "90{Escape}{Tab}", stored: [], shown: "70" },
  { keys: "{Backspace}{Tab}", stored: [], shown: "70" },
  { keys: "-{Tab}", stored: [], shown: "70" },
  // The browser is set to English here, and would drop the comma: 725.
  { keys: "72,5{Tab}", stored: [72.5], shown: "72.5" },
  { keys: "72.5{Tab}", stored: [72.5], shown: "72.5" },
  { keys: "90", stored: [], shown: "90" },
])("typing $keys stores $stored", async ({ keys, stored: expected, shown }) => {
  await userEvent.keyboard(`{Tab}${keys}`);
  expect(stored).toEqual(expected);
  expect(field().value).toBe(shown);
});

it("keeps what stands there when it is clicked, so that a digit can be added", async () => {
  await userEvent.click(field());
  await userEvent.keyboard("{End}5{Tab}");
  expect(stored).toEqual([200]);
});

it("scrolls the page on from a field that was just filled in, and leaves its value alone", async () => {
  document.body.append(Object.assign(document.createElement("div"), { style: "height: 300vh" }));
  await userEvent.click(field());
  await userEvent.keyboard("{End}5");
  await userEvent.wheel(field(), { delta: { y: 100 } });
  await expect.poll(() => scrollY).toBeGreaterThan(0);
  expect([stored, field().value]).toEqual([[200], "200"]);
});

it("stores typed text when the screen closes, once", async () => {
  await userEvent.keyboard("{Tab}90");
  flushSync(() => root.render(null));
  expect(stored).toEqual([90]);
});

it("stores steps at once and drops what was typed before them", async () => {
  await userEvent.keyboard("{Tab}90{ArrowUp}");
  expect(stored).toEqual([91]);
  setInputValue(field(), "92");
  expect(stored).toEqual([91, 92]);
  setInputValue(field(), "300");
  await userEvent.keyboard("{Tab}");
  expect(stored).toEqual([91, 92]);
  expect(field().value).toBe("92");
});
