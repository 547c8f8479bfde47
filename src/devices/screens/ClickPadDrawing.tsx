import type { ControllerButton } from "../../core/records";
import { translate } from "../../i18n/translate";

/** The small round controller that only shifts. */
export function ClickPadDrawing({ pressed }: { pressed: ReadonlySet<ControllerButton> }) {
  const half = (id: ControllerButton, path: string, y: number, sign: string) => (
    <g className={`click-half${pressed.has(id) ? " lit" : ""}`}>
      <path d={path} />
      <text x="90" y={y}>
        {sign}
      </text>
    </g>
  );
  return (
    <svg className="pad-drawing" viewBox="0 0 180 180" role="img" aria-label={translate("Schaltknopf")}>
      <circle className="body" cx="90" cy="90" r="78" />
      {half("shiftUpR", "M26 84a64 64 0 0 1 128 0z", 56, "+")}
      {half("shiftUpL", "M26 96a64 64 0 0 0 128 0z", 124, "−")}
    </svg>
  );
}
