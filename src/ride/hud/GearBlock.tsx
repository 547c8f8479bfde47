import { useEffect, useState } from "react";
import { translate } from "../../i18n/translate";
import { trainerHub } from "../../core/trainerHub";
import { HudTile } from "./HudTile";

interface Gear {
  gear: number;
  gears: number;
}

const flashMs = 1400;

function GearBars({ gear, gears }: Gear) {
  return (
    <span className="w-gears" aria-hidden="true">
      {Array.from({ length: gears }, (_, i) => (
        <i
          key={i}
          className={i + 1 === gear ? "now" : i + 1 < gear ? "on" : ""}
          style={{ height: `${30 + (70 * i) / Math.max(1, gears - 1)}%` }}
        />
      ))}
    </span>
  );
}

/** Shows the gear. A press on the upper half shifts up, one on the lower half down, and neither takes the focus. */
export function GearBlock({ gear, gears, active }: Gear & { active: boolean }) {
  const areas = [
    { by: 1, label: translate("Schwerer") },
    { by: -1, label: translate("Leichter") },
  ];
  return (
    <div className="w-gear-block">
      <HudTile name="gear" label={translate("Gang")} sub={<GearBars gear={gear} gears={gears} />}>
        {gear}
        <small>/{gears}</small>
      </HudTile>
      {active &&
        areas.map(({ by, label }) => (
          <button
            key={by}
            type="button"
            className="w-shift"
            tabIndex={-1}
            aria-label={label}
            onPointerDown={(event) => {
              event.preventDefault();
              trainerHub.shift(by);
            }}
          />
        ))}
    </div>
  );
}

/** Shows the new gear in large digits for a moment after each shift. */
export function GearFlash({ gear, gears }: Gear) {
  const [shift, setShift] = useState({ gear, up: true, count: 0 });
  if (shift.gear !== gear) setShift({ gear, up: gear > shift.gear, count: shift.count + 1 });
  const [ended, setEnded] = useState(0);
  useEffect(() => {
    if (shift.count === 0) return undefined;
    const timer = setTimeout(() => setEnded(shift.count), flashMs);
    return () => clearTimeout(timer);
  }, [shift.count]);
  if (shift.count === ended) return null;
  return (
    <div className="w-panel w-gear-flash" role="status">
      <span className="w-label">{translate(shift.up ? "Schwerer" : "Leichter")}</span>
      <span className="w-value">
        {gear}
        <small>/{gears}</small>
      </span>
      <GearBars gear={gear} gears={gears} />
    </div>
  );
}
