import { worldTimes, worldWeathers } from "../../core/settings";
import { translate, type TextKey } from "../../i18n/translate";
import { SegmentedControl, type SegmentedOption } from "../../ui/SegmentedControl";
import { changeSettings, useSettings } from "../../ui/useSettings";
import type { RouteEntry } from "../../world/records";
import type { WorldSelection } from "../session/worldSelection";
import { timeOfDayNames, weatherNames } from "./routeFacts";

interface Props {
  route: RouteEntry;
  laps: number;
  state: WorldSelection;
  onChange: (change: Partial<WorldSelection>) => void;
}

const botChoices = [0, 2, 4, 6, 8];

/** Options of the ride, and of the world around it. */
export function RideOptions({ route, laps, state, onChange }: Props) {
  const { worldTime, worldWeather, miniMap } = useSettings();
  return (
    <div className="rs-options">
      <section className="card" aria-label={translate("Fahrt")}>
        <h3>{translate("Fahrt")}</h3>
        <Choice
          label="Runden"
          value={laps}
          onChange={(value) => onChange({ laps: value })}
          options={
            route.loop
              ? route.laps.map((n) => ({ value: n, label: String(n) }))
              : [{ value: 1, label: "1", disabled: true }]
          }
        />
        <Choice
          label="Begleiter"
          value={state.bots}
          onChange={(bots) => onChange({ bots })}
          options={botChoices.map((n) => ({ value: n, label: n === 0 ? translate("Keine") : String(n) }))}
        />
        <Switch label="Geist" on={state.ghost} onChange={(ghost) => onChange({ ghost })} />
        <Switch label="Sammelringe" on={state.rings} onChange={(rings) => onChange({ rings })} />
      </section>
      <section className="card" aria-label={translate("Welt")}>
        <h3>{translate("Welt")}</h3>
        <Choice
          label="Tageszeit"
          value={worldTime}
          onChange={(value) => changeSettings({ worldTime: value })}
          options={worldTimes.map((value) => ({ value, label: translate(timeOfDayNames[value]) }))}
        />
        <Choice
          label="Wetter"
          value={worldWeather}
          onChange={(value) => changeSettings({ worldWeather: value })}
          options={worldWeathers.map((value) => ({ value, label: translate(weatherNames[value]) }))}
        />
        <Switch label="Minikarte" on={miniMap} onChange={(on) => changeSettings({ miniMap: on })} />
      </section>
    </div>
  );
}

interface ChoiceProps<T> {
  label: TextKey;
  options: readonly SegmentedOption<T>[];
  value: T;
  onChange: (value: T) => void;
}

function Choice<T extends string | number>({ label, ...control }: ChoiceProps<T>) {
  return (
    <div className="row">
      <span>{translate(label)}</span>
      <SegmentedControl label={translate(label)} {...control} />
    </div>
  );
}

function Switch({ label, on, onChange }: { label: TextKey; on: boolean; onChange: (on: boolean) => void }) {
  return (
    <Choice
      label={label}
      value={on ? "on" : "off"}
      onChange={(value) => onChange(value === "on")}
      options={[
        { value: "on", label: translate("An") },
        { value: "off", label: translate("Aus") },
      ]}
    />
  );
}
