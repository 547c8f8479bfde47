import { gearLabel } from "../../core/gearing";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { RangeField } from "./RangeField";

interface Props {
  gradePct: number;
  onGrade: (pct: number) => void;
}

/** Virtual gears on a road whose grade the rider sets. */
export function GearTest({ gradePct, onGrade }: Props) {
  const hub = useTrainerHub();
  return (
    <>
      <div className="row gear-test">
        <div className="gear-shift">
          <button type="button" className="btn icon" aria-label={translate("Leichter")} onClick={() => hub.shift(-1)}>
            −
          </button>
          <p className="device-gear" data-nav-gears>
            <span className="note">{translate("Gang")}</span> <b>{gearLabel(hub.gear)}</b>{" "}
            <span className="note">/ {hub.drivetrain.gears.length}</span>
          </p>
          <button type="button" className="btn icon" aria-label={translate("Schwerer")} onClick={() => hub.shift(1)}>
            +
          </button>
        </div>
        <span>{translateFormat("Tempo virtuell {v} km/h", { v: formatNumber(hub.live.speedMs * 3.6, 1) })}</span>
      </div>
      <RangeField
        label={translateFormat("Steigung der Strecke {g} %", { g: formatNumber(gradePct, 1) })}
        min={-5}
        max={12}
        step={0.5}
        value={gradePct}
        onChange={onGrade}
      />
      <p className="note">{translate("Schalten mit den Controllern: rechts schwerer, links leichter.")}</p>
    </>
  );
}
