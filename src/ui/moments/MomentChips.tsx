import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from "react";
import { feedbackStyle } from "../../core/feedback/feedbackStyle";
import type { FxLevel } from "../../core/feedback/fxLevel";
import type { RideMoment } from "../../core/feedback/rideMoment";
import { prefersReducedMotion } from "../reducedMotion";
import { MomentGlyph } from "./MomentGlyph";
import { chipColour, momentGlyph, splitSub } from "./momentLook";
import { MomentQueue, type QueuedMoment, type ShownMoments } from "./momentQueue";
import { PointsCountUp } from "./PointsCountUp";
import "./moments.css";

interface Props {
  moment?: RideMoment | null;
  moments?: readonly RideMoment[];
  level: FxLevel;
  /** Whether something else covers the screen, such as a card. Moments wait until it has gone. */
  held?: boolean;
  /** Whether the ride is over. Hints from before that are dropped as old news; later ones are shown. */
  isOver?: boolean;
  /** Called with true when a big card or a band appears, and with false when none is left. */
  onBusy?: (isBusy: boolean) => void;
}

const nothing: ShownMoments = { big: null, band: null, hints: [] };
const mostSeen = 64;

/** Celebrates each moment once, as large as it deserves. */
export function MomentChips({ moment, moments, level, held = false, isOver = false, onBusy }: Props) {
  const [queue] = useState(() => new MomentQueue());
  const [{ big, band, hints }, setShown] = useState(nothing);
  const seen = useRef(new Set<number>());

  useLayoutEffect(() => {
    const { current: ids } = seen;
    const stop = queue.onChange.on(setShown);
    return () => {
      stop();
      for (const id of queue.reset()) ids.delete(id);
    };
  }, [queue]);

  // A layout effect, so that moments are gone before the card that covers them is painted.
  useLayoutEffect(() => queue.hold(held), [queue, held]);
  useLayoutEffect(() => {
    if (isOver) queue.forgetHints();
  }, [queue, isOver]);
  useLayoutEffect(() => {
    if (level === "off") queue.reset();
  }, [queue, level]);

  // A layout effect, so that a moment appears in the same frame as the sparks in the world.
  useLayoutEffect(() => {
    const { current: ids } = seen;
    for (const m of [...(moments ?? []), ...(moment ? [moment] : [])]) {
      if (ids.has(m.id)) continue;
      ids.add(m.id);
      if (ids.size > mostSeen) ids.delete(ids.values().next().value!);
      const { tier, flash } = feedbackStyle(m, level, 2, prefersReducedMotion());
      if (tier !== null) queue.add({ m, tier, flash });
    }
  }, [queue, moment, moments, level]);

  const isBusy = big !== null || band !== null;
  useEffect(() => onBusy?.(isBusy), [onBusy, isBusy]);

  return (
    <div className="moments night" role="status">
      {big?.flash && <i key={`flash ${big.m.id}`} className={`moment-flash tone-${chipColour(big.m.kind)}`} />}
      {big && <BigChip key={big.m.id} moment={big} />}
      {band && <BandChip key={band.m.id} moment={band} />}
      {hints.length > 0 && (
        <div className="moment-hints">
          {hints.map((hint) => (
            <HintChip key={hint.m.id} moment={hint} />
          ))}
        </div>
      )}
    </div>
  );
}

interface ChipProps {
  moment: QueuedMoment;
}

const burst = Array.from({ length: 8 }, (_, i) => <i key={i} style={{ rotate: `${45 * i + 22.5}deg` }} />);

function BigChip({ moment: { m, flash } }: ChipProps) {
  return (
    <div className={`moment-big tone-${chipColour(m.kind)}`}>
      {flash && <i className="moment-rays" />}
      <div className="moment moment-card">
        <Glyph m={m}>{flash && <span className="moment-burst">{burst}</span>}</Glyph>
        <Words m={m} pointsAfterMs={520} />
      </div>
    </div>
  );
}

function BandChip({ moment: { m } }: ChipProps) {
  return (
    <div className={`moment moment-band tone-${chipColour(m.kind)}`}>
      <Glyph m={m} />
      <Words m={m} pointsAfterMs={300} />
    </div>
  );
}

function HintChip({ moment: { m } }: ChipProps) {
  return (
    <div className={`moment moment-hint tone-${chipColour(m.kind)}`}>
      <Glyph m={m} />
      <b>{m.title}</b>
      {m.sub && <span>{m.sub}</span>}
      {hasPoints(m) && <PointsCountUp n={m.pts} delayMs={120} />}
    </div>
  );
}

const hasPoints = (m: RideMoment): m is RideMoment & { pts: number } => m.pts !== undefined && m.pts > 0;

function Glyph({ m, children }: { m: RideMoment; children?: ReactNode }) {
  return (
    <span className="moment-glyph">
      <MomentGlyph name={momentGlyph(m)} />
      {children}
    </span>
  );
}

function Words({ m, pointsAfterMs }: { m: RideMoment; pointsAfterMs: number }) {
  const { time, rest } = splitSub(m.sub);
  return (
    <div className="moment-words">
      <b className="moment-title">{m.title}</b>
      {(time || hasPoints(m)) && (
        <span className="moment-numbers">
          {time && <b className="moment-time">{time}</b>}
          {hasPoints(m) && <PointsCountUp n={m.pts} delayMs={pointsAfterMs} />}
        </span>
      )}
      {rest && <span className="moment-rest">{rest}</span>}
    </div>
  );
}
