import type { CSSProperties } from "react";
import "./confetti.css";

const pieces = Array.from({ length: 28 }, (_, i) => ({
  leftPct: (37 * i + 11) % 100,
  delayS: ((7 * i) % 9) * 0.11,
  durationS: 2.3 + ((3 * i) % 5) * 0.28,
  turnDeg: (53 * i) % 360,
  driftVw: (((29 * i) % 11) - 5) * 6,
}));

/** Falls once over the whole screen. */
export const Confetti = ({ delayS }: { delayS: number }) => (
  <div className="g-confetti" aria-hidden="true">
    {pieces.map(({ leftPct, delayS: ownS, durationS, turnDeg, driftVw }) => (
      <i
        key={`${leftPct} ${turnDeg}`}
        style={
          {
            left: `${leftPct}%`,
            animationDelay: `${(delayS + ownS).toFixed(2)}s`,
            animationDuration: `${durationS.toFixed(2)}s`,
            "--turn": `${turnDeg}deg`,
            "--drift": `${driftVw}vw`,
          } as CSSProperties
        }
      />
    ))}
  </div>
);
