import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, it, onTestFinished } from "vitest";
import { page } from "vitest/browser";
import type { EventRideInfo } from "./eventRide";
import { EventWaitCard } from "./EventWaitCard";
import "../../../ride/view/ride.css";
import "../../../ui/styles/index.css";

const event: EventRideInfo = { id: "gr-test", title: "Wochenendausfahrt", kind: "group", startAt: 0, wkg: [1.8, 2.3], together: false };
const riders = Array.from({ length: 20 }, (_, i) => `Annemarie ${i + 1}`);

it("keeps the title, the clock and the first friends at the line in sight, however many wait there with a phone of any kind", async () => {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  onTestFinished(async () => {
    root.unmount();
    host.remove();
    await page.viewport(414, 896);
  });
  flushSync(() => root.render(<main className="rx-stage"><EventWaitCard event={event} hud={{ waitS: 95, riders, companions: [], online: true }} /></main>));
  const outside: string[] = [];
  for (const [width, height] of [[568, 320], [667, 375], [844, 390], [360, 640], [390, 844]]) {
    await page.viewport(width, height);
    for (const part of document.querySelectorAll(".ev-wait :is(h1, .ev-left, li:first-child)")) {
      const { left, top, right, bottom } = part.getBoundingClientRect();
      if (left < 0 || top < 0 || right > width || bottom > height) outside.push(`${width} × ${height}: ${part.textContent}`);
    }
  }
  expect(outside).toEqual([]);
});
