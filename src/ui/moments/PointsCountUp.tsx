import { useEffect, useRef, useState } from "react";
import { formatNumber } from "../../i18n/format";
import { translate, translateAs } from "../../i18n/translate";
import { countUp } from "../countUp";

const durationMs = 800;
const text = (points: number) => `+${formatNumber(points)}`;

/** Points that count up in front of the rider's eyes. */
export function PointsCountUp({ n, delayMs }: { n: number; delayMs: number }) {
  const ref = useRef<HTMLElement>(null);
  const [isDone, setDone] = useState(false);
  useEffect(
    () =>
      ref.current ? countUp(ref.current, n, { durationMs, delayMs, text, onDone: () => setDone(true) }) : undefined,
    [n, delayMs],
  );
  return (
    <span className={`moment-points${isDone ? " done" : ""}`}>
      {/* For React this text never changes, so it doesn't overwrite what `countUp` writes. */}
      <b ref={ref}>+0</b> {n === 1 ? translate("Punkt") : translateAs("Punkte", "earned")}
    </span>
  );
}
