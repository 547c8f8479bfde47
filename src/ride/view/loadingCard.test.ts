import { createElement } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import { afterEach, expect, it, vi } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { routeCatalog } from "../../world/routes/catalog";
import { LoadingCard } from "./LoadingCard";

afterEach(() => {
  vi.useRealTimers();
  setLanguage("system");
});

it.each([
  { startsInS: 61.2, offsetMs: 0, says: "Start in 1:02" },
  { startsInS: 61.2, offsetMs: 30_000, says: "Start in 0:32" },
  { startsInS: -3, offsetMs: 0, says: "Die Fahrt läuft schon" },
])("tells while it loads when everybody starts: $says", ({ startsInS, offsetMs, says }) => {
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  setLanguage("de");
  const event = {
    id: "gr-abcdef",
    title: "",
    kind: "group",
    startAt: Date.now() + startsInS * 1000,
    wkg: null,
    together: true,
    offsetMs,
  } as const;
  expect(renderToStaticMarkup(createElement(LoadingCard, { def: routeCatalog[0], progress: 0, event }))).toContain(
    says,
  );
});
