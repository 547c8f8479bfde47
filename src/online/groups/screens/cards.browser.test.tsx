import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "../../../i18n/translate";
import { routeEntryById } from "../../../world/routes/catalog";
import { eventTemplates, makeEvent } from "../protocol/events";
import { titleCount, type GroupRide } from "../protocol/rides";
import { EventCard } from "./EventCard";
import { RideCard } from "./RideCard";
import "../../../ui/styles/index.css";
import "./groups.css";

let root: Root;
beforeEach(async () => {
  setLanguage("de");
  await page.viewport(360, 740);
  document.documentElement.style.fontSize = "125%";
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  document.body.replaceChildren();
  document.documentElement.style.fontSize = "";
  setLanguage("system");
});

it("keeps rides and events of every title within a small phone with large letters", () => {
  const nowMs = Date.UTC(2026, 11, 31, 12);
  const ride = {
    code: "RYDE22",
    route: "spiegelsee",
    start: nowMs + 3_600_000,
    laps: 1,
    pace: { m: "t" },
    org: "Ben",
    riders: [],
    chat: [],
  };
  const nothing = () => {};
  flushSync(() =>
    root.render(
      <main className="app">
        <div className="ev-cards">
          {eventTemplates.map((template) => {
            const event = makeEvent(template, ride.start, 0);
            return (
              <EventCard
                key={event.id}
                event={event}
                route={routeEntryById(event.routeId)!}
                nowMs={nowMs}
                isNext={false}
                counts={undefined}
                isRegistered={false}
                onRegister={nothing}
                onJoin={nothing}
              />
            );
          })}
        </div>
        <div className="gr-rides">
          {Array.from({ length: titleCount }, (_, title) => (
            <RideCard key={title} ride={{ ...ride, title } as unknown as GroupRide} nowMs={nowMs} onOpen={nothing} />
          ))}
        </div>
      </main>,
    ),
  );
  const { right } = document.querySelector("main > div")!.getBoundingClientRect();
  for (const card of document.querySelectorAll(".card"))
    expect(card.getBoundingClientRect().right, card.textContent).toBeLessThanOrEqual(right + 0.5);
  expect(document.documentElement.scrollWidth).toBe(360);
});
