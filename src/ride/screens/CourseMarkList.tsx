import { useMemo } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { courseMarkKeys, formatMarkTime, markDescription, markKindName } from "../../training/progress/courseMarks";
import { JerseyIcon } from "../../training/progress/JerseyIcon";
import { useProgress } from "../../training/progress/useProgress";
import type { RouteEntry } from "../../world/records";
import { courseKey, routePathFor } from "../../world/routes/catalog";
import { detectCourseMarks } from "../../world/routes/courseMarks";

/** Where the sprint and the climb of a route are timed, and the rider's own best there. */
export function CourseMarkList({ route }: { route: RouteEntry }) {
  const progress = useProgress();
  const marks = useMemo(() => courseMarkKeys(courseKey(route), detectCourseMarks(routePathFor(route))), [route]);
  if (marks.length === 0) return null;
  return (
    <div className="rs-marks">
      <h4>{translate("Wertungen")}</h4>
      <ul>
        {marks.map(({ key, mark: { kind, startM, endM, gradePct } }) => {
          const best = progress.segmentBest(key);
          return (
            <li key={key}>
              <JerseyIcon kind={kind} />
              <span>
                <b>{markKindName(kind)}</b>
                <span>{markDescription(kind, endM - startM, gradePct)}</span>
              </span>
              <span>
                {best ? (
                  <>
                    <b>{formatMarkTime(best.timeS)}</b>
                    <span>{translateFormat("{n} mal gefahren", { n: best.tries })}</span>
                  </>
                ) : (
                  translate("Noch keine Zeit")
                )}
              </span>
            </li>
          );
        })}
      </ul>
    </div>
  );
}
