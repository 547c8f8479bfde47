import type { RouteEntry } from "../../../world/records";
import { courseKey } from "../../../world/routes/catalog";
import type { SegmentBest } from "../../progress/progressRecord";

export interface MarkGroup {
  courseId: string;
  name: string;
  /** Whether the course has changed since, so that these times can't be beaten any more. */
  isOld: boolean;
  rows: readonly { key: string; best: SegmentBest }[];
}

/** Groups a rider's best times by course. Courses that can still be ridden come first. */
export function markGroups(
  segments: Readonly<Record<string, SegmentBest>>,
  routes: readonly Pick<RouteEntry, "id" | "course" | "name">[],
): MarkGroup[] {
  const all = Object.entries(segments)
    .map(([key, best]) => ({ key, best }))
    .toSorted((a, b) => (a.key < b.key ? -1 : 1));
  const courseIds = [...new Set(all.map(({ best }) => best.courseId))];
  return courseIds
    .map((courseId) => {
      const current = routes.find((route) => courseKey(route) === courseId);
      const route = current ?? routes.find(({ id }) => courseId.startsWith(id));
      return {
        courseId,
        name: route?.name() ?? courseId,
        isOld: !current,
        rows: all.filter(({ best }) => best.courseId === courseId),
      };
    })
    .toSorted((a, b) => Number(a.isOld) - Number(b.isOld) || a.name.localeCompare(b.name));
}
