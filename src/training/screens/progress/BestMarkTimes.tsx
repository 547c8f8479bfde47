import { translate, translateFormat } from "../../../i18n/translate";
import { Section } from "../../../ui/Section";
import { routeCatalog } from "../../../world/routes/catalog";
import { formatMarkTime, markKindName } from "../../progress/courseMarks";
import { JerseyIcon } from "../../progress/JerseyIcon";
import type { SegmentBest } from "../../progress/progressRecord";
import { markGroups } from "./markGroups";

export function BestMarkTimes({ segments }: { segments: Readonly<Record<string, SegmentBest>> }) {
  const groups = markGroups(segments, routeCatalog);
  return (
    <Section id="mark-times" title={translate("Bestzeiten der Wertungen")}>
      {groups.length === 0 ? (
        <p>{translate("Fahre in der Radwelt durch einen Sprint oder eine Bergwertung.")}</p>
      ) : (
        <div className="cards">
          {groups.map(({ courseId, name, isOld, rows }) => (
            <div key={courseId} className={`card${isOld ? " old-course" : ""}`}>
              <h4>
                {name}
                {isOld && <small> · {translate("frühere Streckenführung")}</small>}
              </h4>
              <ul className="segment-rows">
                {rows.map(({ key, best: { kind, timeS, tries } }) => (
                  <li key={key} className="segment-row">
                    <JerseyIcon kind={kind} />
                    <span>{markKindName(kind)}</span>
                    <b>{formatMarkTime(timeS)}</b>
                    <small>{translateFormat("{n} mal gefahren", { n: tries })}</small>
                  </li>
                ))}
              </ul>
            </div>
          ))}
        </div>
      )}
    </Section>
  );
}
