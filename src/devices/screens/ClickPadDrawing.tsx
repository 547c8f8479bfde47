import type { ControllerButton } from "../../core/records";
import { translate } from "../../i18n/translate";

/** The small round controller that only shifts. */
export function ClickPadDrawing({ pressed }: { pressed: ReadonlySet<ControllerButton> }) {
  const half = (id: ControllerButton) => `click-half ${pressed.has(id) ? "lit" : ""}`;
  return (
    <svg className="pad-drawing" viewBox="0 0 180 180" role="img" aria-label={translate("Schaltknopf")}>
      <circle className="body" cx="90" cy="90" r="78" />
      <path className={half("shiftUpR")} d="M26 84a64 64 0 0 1 128 0z" />
      <path className={half("shiftUpL")} d="M26 96a64 64 0 0 0 128 0z" />
      <text x="90" y="56">+</text>
      <text x="90" y="124">−</text>
    </svg>
  );
}
