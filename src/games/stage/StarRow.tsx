import type { CSSProperties } from "react";
import { translateFormat } from "../../i18n/translate";
import "./widgets.css";

const star = "M12 2.6l2.85 5.9 6.5.85-4.75 4.5 1.2 6.45L12 17.2l-5.8 3.1 1.2-6.45-4.75-4.5 6.5-.85z";
/** Seconds from one star to the next. Each star also has a note. */
export const starGapS = 0.32;

interface Props {
  /** From 0 to 3. */
  n: number;
  /** Seconds until the first star appears. */
  delayS?: number;
  size?: "big" | "small";
}

export function StarRow({ n, delayS = 0, size = "big" }: Props) {
  return (
    <span className={`g-stars ${size}`} role="img" aria-label={translateFormat("{n} von 3 Sternen", { n })}>
      {[0, 1, 2].map((k) => (
        <svg
          key={k}
          viewBox="0 0 24 24"
          aria-hidden="true"
          className={k < n ? "lit" : undefined}
          style={{ "--wait": `${delayS + k * starGapS}s` } as CSSProperties}
        >
          <path d={star} />
        </svg>
      ))}
    </span>
  );
}
