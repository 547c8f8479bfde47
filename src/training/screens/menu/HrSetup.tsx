import { useState } from "react";
import { translate, translateFormat } from "../../../i18n/translate";
import { NumberField } from "../../../ui/NumberField";
import { SegmentedControl } from "../../../ui/SegmentedControl";
import { useTrainerHub } from "../../../ui/useTrainerHub";
import { hrSettings, setHrSettings } from "../../analysis/hrSettings";
import { hrZoneName } from "../../analysis/zones";
import { hrZoneMidBpm } from "../../workouts/heartRateController";
import { MaxHrField } from "./OwnValues";
import { StartRow } from "./StartRow";
import type { Go } from "./trainingView";

/** Pulse zones to choose from. Z5 is too hard to stay in. */
const zones = [0, 1, 2, 3] as const;

export function HrSetup({ go }: { go: Go }) {
  const { heartRateBpm } = useTrainerHub().live;
  const [heart, setHeart] = useState(hrSettings);
  const { maxHr } = heart;
  const [zone, setZone] = useState<number>(1);
  const [bpm, setBpm] = useState(() => hrZoneMidBpm(1, maxHr));
  const choose = (next: number) => {
    setZone(next);
    setBpm(hrZoneMidBpm(next, maxHr));
  };
  const changeMax = (next: number) => {
    setHeart(setHrSettings({ ...heart, maxHr: next }));
    setBpm(hrZoneMidBpm(zone, next));
  };
  return (
    <div className="card">
      <h2>{translate("Pulstraining")}</h2>
      <p>
        {translate(
          "Du gibst den Puls vor, die App regelt die Leistung: ist der Puls zu hoch, wird es leichter, ist er zu niedrig, schwerer. Der Puls reagiert langsam, deshalb ändert sich die Leistung nur sanft.",
        )}
      </p>
      {heartRateBpm === null && (
        <div className="banner warn">{translate("Kein Puls empfangen. Ohne Puls bleibt die Leistung niedrig.")}</div>
      )}
      <div className="setup-choice">
        <span>{translate("Pulszone")}</span>
        <SegmentedControl
          label={translate("Pulszone")}
          value={zone}
          onChange={choose}
          options={zones.map((value) => ({ value, label: `Z${value + 1} ${hrZoneName(value)}` }))}
        />
      </div>
      <div className="fields target-field">
        <NumberField label={translate("Zielpuls")} value={bpm} min={70} max={maxHr - 5} onChange={setBpm} />
        <MaxHrField value={maxHr} onChange={changeMax} />
      </div>
      <p className="note">
        {translateFormat("Maximalpuls {max}. Darüber senkt die App die Leistung sofort ab.", { max: maxHr })}
      </p>
      <StartRow onStart={() => go({ v: "hrRide", bpm })} />
    </div>
  );
}
