import { translate } from "../../i18n/translate";
import { formatHourMinute, formatHoursMinutes } from "../analysis/rideTexts";
import { estimateTextWidth, fittingItemCount, labelStride } from "./axis";
import { chartFontPx, useElementWidth } from "./measure";
import "./charts.css";

interface Props {
  /** Weeks or months, oldest first. */
  items: readonly { start: number; durationS: number }[];
  /** The short text below a bar. */
  label: (start: number) => string;
  /** What screen readers say for a bar. */
  name: (start: number) => string;
  selected: number;
  onSelect: (start: number) => void;
}

/** The time spent training, as many of the newest bars as have room. */
export function WeekBars({ items, label, name, selected, onSelect }: Props) {
  const [ref, widthPx] = useElementWidth();
  const shown = items.slice(-fittingItemCount(widthPx, items.length));
  const slotPx = widthPx > 0 ? widthPx / shown.length : 44;
  const fontPx = chartFontPx();
  const widest = (texts: readonly string[]) => Math.max(0, ...texts.map((text) => estimateTextWidth(text, fontPx)));
  const most = Math.max(1, ...shown.map(({ durationS }) => durationS));
  const times = shown.map(({ durationS }) => (durationS > 0 ? formatHourMinute(durationS) : ""));
  const haveTimesRoom = widest(times) + 4 <= slotPx;
  const labels = shown.map(({ start }) => label(start));
  const stride = labelStride(slotPx, widest(labels));
  return (
    <div className="week-bars" role="group" aria-label={translate("Trainingszeit")} ref={ref}>
      {shown.map(({ start, durationS }, i) => (
        <button
          key={start}
          type="button"
          aria-pressed={start === selected}
          aria-label={`${name(start)}: ${formatHoursMinutes(durationS)}`}
          onClick={() => onSelect(start)}
        >
          {/* Both texts are drawn by the style sheet. Screen readers get them from the button's name. */}
          <span className="track" data-text={haveTimesRoom || start === selected ? times[i] : undefined}>
            <i style={{ height: `calc((100% - 1.3rem) * ${(durationS / most).toFixed(3)})` }} />
          </span>
          <span className="label" data-text={(shown.length - 1 - i) % stride === 0 ? labels[i] : undefined} />
        </button>
      ))}
    </div>
  );
}
