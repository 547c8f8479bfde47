import { afterEach, beforeEach, expect, it } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { groupStore, updateGroupStore } from "./client/groupStore";
import { groupHomeCard } from "./groupHomeCard";

const now = new Date(2026, 6, 1, 18).getTime();
const { rides } = groupStore();

beforeEach(() => setLanguage("de"));
afterEach(() => {
  updateGroupStore({ rides });
  setLanguage("system");
});

it.each([
  { starts: [3000, 1200, -30], sub: "Nächste: Morgen 14:00" },
  { starts: [90, 16], sub: "Nächste: Heute 18:16" },
  { starts: [15, 90], sub: "Feierabendrunde startet in 15 min" },
  { starts: [90, -3], sub: "Feierabendrunde läuft, jetzt einsteigen" },
  { starts: [-11], sub: "Mit Freunden verabreden" },
])("tells of the ride that comes next: $sub", ({ starts, sub }) => {
  updateGroupStore({
    rides: starts.map((minutes, i) => ({
      code: `AAAAA${i + 2}`,
      start: now + minutes * 60_000,
      title: 1,
      route: "spiegelsee",
    })),
  });
  expect(groupHomeCard(now).sub).toBe(sub);
});
