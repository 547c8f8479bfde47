import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { page } from "vitest/browser";
import { FakeController } from "../../../tests/tools/fakeDrivers";
import { trainerHub } from "../../core/trainerHub";
import { pageFocus } from "../navigation/focus";
import { NavHintBar } from "./NavHintBar";
import "../styles/index.css";

const hints = "nav-hints-on";
const hintsPx = 58;
let root: Root;

beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(async () => {
  pageFocus.closeNavPopup();
  pageFocus.setNavInputInUse(false);
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  root.unmount();
  document.body.replaceChildren();
  document.documentElement.classList.remove(hints);
  document.documentElement.style.fontSize = "";
  await page.viewport(414, 896);
});

it.each([
  [1280, 720],
  [640, 360],
  [390, 844],
])("shows all keys for a password, its text and the way out, in a window of %i × %i", async (width, height) => {
  await page.viewport(width, height);
  flushSync(() =>
    root.render(
      <>
        <input type="password" autoComplete="new-password" defaultValue={"long".repeat(50)} />
        <NavHintBar />
      </>,
    ),
  );
  document.documentElement.classList.add(hints);
  flushSync(() =>
    pageFocus.openNavPopup({
      kind: "keyboard",
      el: document.querySelector("input")!,
      title: "Passwort zur Bestätigung",
    }),
  );
  const shown = [...document.querySelectorAll(".nav-osk :is(button, h2, .nav-osk-text)")].map((element) => ({
    name: element.textContent,
    box: element.getBoundingClientRect(),
  }));
  const cutOff = shown.filter(
    ({ box }) => box.top < 0 || box.left < 0 || box.right > width || box.bottom > height - hintsPx || box.height < 20,
  );
  const covered = shown.filter(({ box }, i) =>
    shown.some(
      (other, j) =>
        j < i &&
        Math.min(box.right, other.box.right) - Math.max(box.left, other.box.left) > 1 &&
        Math.min(box.bottom, other.box.bottom) - Math.max(box.top, other.box.top) > 1,
    ),
  );
  expect([cutOff, covered].map((faults) => faults.map(({ name }) => name))).toEqual([[], []]);
});

it.each(["100%", "150%"])(
  "shows the option that is set, and the way out, of a long list in a low window with text of %s",
  async (size) => {
    await page.viewport(640, 360);
    document.documentElement.style.fontSize = size;
    flushSync(() =>
      root.render(
        <>
          <select defaultValue="14">
            {Array.from({ length: 24 }, (_, i) => (
              <option key={i}>{i}</option>
            ))}
          </select>
          <NavHintBar />
        </>,
      ),
    );
    trainerHub.addController(new FakeController());
    // The hints come with the first press, and take room from the list that it opens.
    flushSync(() => {
      pageFocus.setNavInputInUse(true);
      pageFocus.openNavPopup({ kind: "select", el: document.querySelector("select")!, title: "Rad" });
    });
    const box = (selector: string) => document.querySelector(selector)!.getBoundingClientRect();
    await expect.poll(() => box("[aria-selected=true]").bottom).toBeLessThanOrEqual(box(".nav-list-opts").bottom + 1);
    expect(box("[aria-selected=true]").top).toBeGreaterThanOrEqual(box(".nav-list-opts").top - 1);
    expect(box(".nav-list .btn").bottom).toBeLessThan(360 - hintsPx);
  },
);
