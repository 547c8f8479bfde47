import { useEffect, useRef, useState, type CSSProperties } from "react";
import { roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { countUp } from "../../ui/countUp";
import { prefersReducedMotion } from "../../ui/reducedMotion";
import { BadgeMedal } from "./BadgeMedal";
import { formatMarkTime, jerseyName } from "./courseMarks";
import { JerseyIcon } from "./JerseyIcon";
import { levelPercent } from "./points";
import { plusPoints, pointsPartName } from "./pointsTexts";
import { SegmentRow } from "./SegmentRow";
import type { WorldAward } from "./segmentSession";
import { isLevelUp, stagesAt, summaryBar } from "./summaryStages";
import "./unlocks.css";

export const AwardSummary = ({ award }: { award: WorldAward | null }) => award && <ProgressSummary award={award} />;

const comesAt = (seconds: number): CSSProperties => ({ animationDelay: `${seconds}s` });

/** What a ride brought: its points, the way to the next level, jerseys, times and badges, one after the other. */
export function ProgressSummary({ award }: { award: WorldAward }) {
  const { points, parts, before, after, holders, segs, badges } = award;
  const [isStill] = useState(prefersReducedMotion);
  const stage = useStage(isLevelUp(award), isStill);
  const { base, gain } = summaryBar(award, stage);
  const badgesS = isLevelUp(award) ? 2.15 : 1.35;
  return (
    <section className="progress-summary" aria-label={translate("Fortschritt")}>
      <div className="row">
        <CountedPoints points={roundTo(Math.max(0, points))} isStill={isStill} />
        {isLevelUp(award) && stage >= 3 ? (
          <b className="level-up">{translateFormat("Level {n} erreicht!", { n: after.level })}</b>
        ) : (
          <span>{translateFormat("Level {n}", { n: isLevelUp(award) ? before.level : after.level })}</span>
        )}
      </div>
      <span
        className={`level-bar stage-${stage}`}
        role="progressbar"
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={levelPercent(after)}
        aria-label={translateFormat("Level {n}", { n: after.level })}
      >
        <i className="gain" style={{ width: `${gain}%` }} />
        <i style={{ width: `${base}%` }} />
      </span>
      <ul className="point-parts">
        {parts.map((part, i) => (
          <li key={part.key} style={comesAt(0.35 + 0.12 * i)}>
            {pointsPartName(part.key)} <b>+{formatNumber(part.points)}</b>
          </li>
        ))}
      </ul>
      {holders.length > 0 && (
        <ul className="segment-rows" aria-label={translate("Trikots")}>
          {holders.map(({ kind, me, name, timeS }) => (
            <li key={kind} className={`segment-row${me ? " me" : ""}`}>
              <JerseyIcon kind={kind} />
              <span>{jerseyName(kind)}</span>
              <b>{formatMarkTime(timeS)}</b>
              <small>{me ? translate("Du") : name}</small>
            </li>
          ))}
        </ul>
      )}
      {segs.length > 0 && (
        <ul className="segment-rows">
          {segs.map((result, i) => (
            <SegmentRow key={i} result={result} />
          ))}
        </ul>
      )}
      {badges.length > 0 && (
        <ul className="new-badges">
          {badges.map((badge, i) => (
            <li key={badge.id} style={comesAt(badgesS + 0.3 * i)}>
              <BadgeMedal badge={badge} earned size="s" />
              <i className="glint" style={comesAt(badgesS + 0.3 * i + 0.25)} />
              {badge.name()}
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}

function useStage(levelUp: boolean, isStill: boolean): number {
  const [stage, setStage] = useState(isStill ? 4 : 0);
  useEffect(() => {
    if (isStill) return undefined;
    const timers = stagesAt[levelUp ? "levelUp" : "sameLevel"].map(({ stage: next, atMs }) =>
      setTimeout(() => setStage(next), atMs),
    );
    return () => timers.forEach(clearTimeout);
  }, [levelUp, isStill]);
  return stage;
}

function CountedPoints({ points, isStill }: { points: number; isStill: boolean }) {
  const ref = useRef<HTMLElement>(null);
  const [isDone, setDone] = useState(isStill);
  // React always renders this same text, so it never overwrites what the counting writes.
  const [first] = useState(() => plusPoints(isStill ? points : 0));
  useEffect(
    () =>
      isStill || !ref.current
        ? undefined
        : countUp(ref.current, points, {
            durationMs: 1200,
            delayMs: 250,
            text: plusPoints,
            onDone: () => setDone(true),
          }),
    [points, isStill],
  );
  return (
    <b ref={ref} className={`points${isDone ? " done" : ""}`}>
      {first}
    </b>
  );
}
