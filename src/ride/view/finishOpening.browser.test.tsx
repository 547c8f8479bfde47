import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { FakeController } from "../../../tests/tools/fakeDrivers";
import { trainerHub } from "../../core/trainerHub";
import { runBackHandlers } from "../../ui/navigation/backStack";
import { installNavigation } from "../../ui/navigation/navigation";
import { FinishBand } from "./FinishBand";
import { useFinishOpening } from "./useFinishOpening";

let root: Root;
let stopNavigation: () => void;
let pressed: number;

function Finish({ isCelebrated = true, isBusy = false }) {
  const [isOpen, open] = useFinishOpening(isCelebrated, isBusy);
  return (
    <>
      <button
        type="button"
        onClick={() => {
          pressed++;
        }}
      >
        Gang
      </button>
      {isOpen ? <p>Karte</p> : <FinishBand timeS={1651} onOpen={open} />}
    </>
  );
}
const show = (props: Parameters<typeof Finish>[0] = {}) => flushSync(() => root.render(<Finish {...props} />));
const isOpen = () => document.querySelector("p") !== null;
const openAfter = (...ms: number[]) =>
  ms.map((one) => {
    flushSync(() => vi.advanceTimersByTime(one));
    return isOpen();
  });

beforeEach(() => {
  pressed = 0;
  stopNavigation = installNavigation();
  root = createRoot(document.body.appendChild(document.createElement("div")));
});

afterEach(async () => {
  root.unmount();
  stopNavigation();
  vi.useRealTimers();
  document.body.replaceChildren();
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
});

it("opens at once after a finish that nobody celebrates, else once all is through, and never later than 6 s after the line", () => {
  vi.useFakeTimers();
  show({ isCelebrated: false });
  expect(isOpen()).toBe(true);
  show();
  expect(openAfter(0, 4990, 10)).toEqual([false, false, true]);
  show({ isCelebrated: false });
  show({ isBusy: true });
  expect(openAfter(0, 5300)).toEqual([false, false]);
  show();
  expect(isOpen()).toBe(true);
  show({ isCelebrated: false });
  show({ isBusy: true });
  expect(openAfter(5990, 10)).toEqual([false, true]);
});

it.each<[string, () => unknown]>([
  ["Enter", () => userEvent.keyboard("{Enter}")],
  ["a click", () => userEvent.click(document.querySelector("button")!)],
  ["the way back", () => runBackHandlers()],
  [
    "a controller",
    () => {
      const controller = new FakeController();
      trainerHub.addController(controller);
      controller.press("a");
    },
  ],
])("opens with %s, which does nothing else", async (_, press) => {
  // Stops the timers: on a busy machine, the card might open by itself before the press.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  show();
  document.querySelector("button")!.focus();
  await press();
  await expect.poll(isOpen).toBe(true);
  expect(pressed).toBe(0);
  await userEvent.click(document.querySelector("button")!);
  expect(pressed).toBe(1);
});
