import { badgeCatalog } from "../../src/training/progress/badges";
import { markKey } from "../../src/training/progress/courseMarks";
import { emptyProgress, type ProgressRecord } from "../../src/training/progress/progressRecord";
import { courseKey, routeEntryById } from "../../src/world/routes/catalog";

const course = courseKey(routeEntryById("domrunde")!);
const at = Date.UTC(2026, 2, 1);

const progress: ProgressRecord = {
  ...emptyProgress("regular"),
  segments: { [markKey(course, "sprint", 0)]: { courseId: course, kind: "sprint", timeS: 24.6, at, tries: 3 } },
  ledger: {
    winter: {
      id: "winter",
      at,
      kind: "world",
      title: "",
      durationS: 86_400,
      distM: 742_000,
      ascentM: 6100,
      pts: 2460,
      done: {},
    },
  },
  badges: Object.fromEntries(badgeCatalog.slice(0, 9).map(({ id }) => [id, { at }])),
};

/** What the browser keeps of somebody who has ridden here for a winter. */
export const regular = (origin: string) => ({
  cookies: [],
  origins: [{ origin, localStorage: [{ name: "tarnwell.progress", value: JSON.stringify(progress) }] }],
});
