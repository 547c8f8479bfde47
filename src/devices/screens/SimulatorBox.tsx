import { translate, translateFormat } from "../../i18n/translate";
import { useTrainerHub } from "../../ui/useTrainerHub";
import type { SimTrainer } from "../sensors/simTrainer";
import { RangeField } from "./RangeField";

/** Sliders for how the rider of the simulated trainer pedals. */
export function SimulatorBox({ trainer }: { trainer: SimTrainer }) {
  const hub = useTrainerHub();
  const pedal = (change: Partial<Pick<SimTrainer, "riderPowerW" | "cadenceRpm">>) => {
    Object.assign(trainer, change);
    hub.changed();
  };
  return (
    <div className="simulator">
      <h5>{translate("Simulator")}</h5>
      <RangeField
        label={translateFormat("Eigene Leistung {w} W", { w: trainer.riderPowerW })}
        min={0}
        max={600}
        step={5}
        value={trainer.riderPowerW}
        onChange={(riderPowerW) => pedal({ riderPowerW })}
      />
      <RangeField
        label={translateFormat("Trittfrequenz {c} U/min", { c: trainer.cadenceRpm })}
        min={0}
        max={130}
        step={1}
        value={trainer.cadenceRpm}
        onChange={(cadenceRpm) => pedal({ cadenceRpm })}
      />
    </div>
  );
}
