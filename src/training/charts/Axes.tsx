import { formatNumber } from "../../i18n/format";
import { estimateTextWidth, evenLabelIndices, spacedLabelIndices } from "./axis";
import { chartFontPx, useElementWidth } from "./measure";
import "./charts.css";

const percent = (share: number) => `${share * 100}%`;

export function YAxis({ ticks, lo, hi }: { ticks: readonly number[]; lo: number; hi: number }) {
  const digits = ticks.every(Number.isInteger) ? 0 : 1;
  const labels = ticks.map((tick) => formatNumber(tick, digits));
  const longest = Math.max(0, ...labels.map(({ length }) => length));
  return (
    <div className="chart-y" aria-hidden="true" style={{ width: `${longest * 0.62 + 0.2}em` }}>
      {ticks.map((tick, i) => (
        <span key={tick} style={{ top: percent(1 - (tick - lo) / (hi - lo || 1)) }}>
          {labels[i]}
        </span>
      ))}
    </div>
  );
}

interface XAxisProps {
  /** Place of each label, as a share of the width. */
  positions: readonly number[];
  labels: readonly string[];
  /** Whether the labels that are shown keep equal distances. */
  even?: boolean;
}

/** As many labels as have room. The outer ones stay within the chart, the others stand centred. */
export function XAxis({ positions, labels, even = false }: XAxisProps) {
  const [ref, widthPx] = useElementWidth();
  const last = labels.length - 1;
  return (
    <div className="chart-x" aria-hidden="true" ref={ref}>
      {shown().map((i) => (
        <span
          key={i}
          style={{ left: percent(positions[i]), translate: i === 0 ? undefined : i === last ? "-100%" : "-50%" }}
        >
          {labels[i]}
        </span>
      ))}
    </div>
  );

  function shown(): number[] {
    if (widthPx === 0) return last > 0 ? [0, last] : labels.map((_, i) => i);
    const fontPx = chartFontPx();
    const widths = labels.map((label) => estimateTextWidth(label, fontPx));
    const middles = positions.map(
      (share, i) => share * widthPx + (i === 0 ? widths[i] / 2 : i === last ? -widths[i] / 2 : 0),
    );
    return even ? evenLabelIndices(middles, widths) : spacedLabelIndices(middles, widths);
  }
}
