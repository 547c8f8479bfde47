import { useState } from "react";
import type { RideTarget } from "../../core/records";
import { clampErgWatts, clampGrade } from "../../core/trainer/commands";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { SegmentedControl } from "../../ui/SegmentedControl";
import { StatusPill } from "../../ui/StatusPill";
import { StatValue } from "../../ui/StatValue";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { SimTrainer } from "../sensors/simTrainer";
import { GearTest } from "./GearTest";
import { RangeField } from "./RangeField";
import { SimulatorBox } from "./SimulatorBox";
import { firstTestValues, testModes, testTarget, type TestValues } from "./testTargets";
import { TrainerDetails } from "./TrainerDetails";

/** Tries the trainer without a ride: the rider sets what it should do and sees what comes of it. */
export function TrainerTestCard() {
  const hub = useTrainerHub();
  const [values, setValues] = useState(firstTestValues);
  const {
    trainer,
    live,
    target,
    settings: { limits },
  } = hub;
  if (!trainer) return null;
  const choose = (kind: RideTarget["kind"], changed?: Partial<TestValues>) => {
    const next = { ...values, ...changed };
    setValues(next);
    hub.setTarget(testTarget(kind, next));
  };
  const { level, gradePct } = values;
  // What the trainer really gets, within the rider's limits.
  const [watts, pct] = [clampErgWatts(values.watts, limits), clampGrade(values.pct, limits)];
  return (
    <div className="card trainer-test">
      <div className="row">
        <h4>{translate("Trainer")}</h4>
        <StatusPill state={trainer.state} />
      </div>
      <div className="stats">
        <StatValue label={translate("Leistung")} value={formatNumber(live.powerW)} unit="W" />
        <StatValue
          label={translate(live.cadenceSource === "estimate" ? "Trittfrequenz (geschätzt)" : "Trittfrequenz")}
          value={formatNumber(live.cadenceRpm)}
          unit={translate("U/min")}
        />
        <StatValue label={translate("Tempo Trainer")} value={formatNumber(live.trainerSpeedKmh, 1)} unit="km/h" />
        <StatValue
          label={translate("Puls")}
          value={live.heartRateBpm === null ? "-" : formatNumber(live.heartRateBpm)}
          unit="bpm"
        />
      </div>
      <SegmentedControl
        label={translate("Modus")}
        value={target.kind}
        onChange={(kind) => choose(kind)}
        options={testModes.map(({ value, label }) => ({ value, label: translate(label) }))}
      />
      {target.kind === "erg" && (
        <RangeField
          label={translateFormat("Zielleistung {w} W", { w: watts })}
          min={50}
          max={limits.maxWatt}
          step={5}
          value={watts}
          onChange={(next) => choose("erg", { watts: next })}
        />
      )}
      {target.kind === "grade" && (
        <RangeField
          label={translateFormat("Steigung {g} %", { g: formatNumber(pct, 1) })}
          min={limits.minGradePct}
          max={limits.maxGradePct}
          step={0.5}
          value={pct}
          onChange={(next) => choose("grade", { pct: next })}
        />
      )}
      {target.kind === "resistance" && (
        <RangeField
          label={translateFormat("Widerstandsstufe {l}", { l: level })}
          min={0}
          max={100}
          step={1}
          value={level}
          onChange={(next) => choose("resistance", { level: next })}
        />
      )}
      {target.kind === "ride" && (
        <GearTest gradePct={gradePct} onGrade={(next) => choose("ride", { gradePct: next })} />
      )}
      <TrainerDetails trainer={trainer} />
      {trainer instanceof SimTrainer && <SimulatorBox trainer={trainer} />}
    </div>
  );
}
