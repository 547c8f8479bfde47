import { defaultTrainerModel } from "../../core/gearing";
import { clamp } from "../../core/numbers";
import { translate } from "../../i18n/translate";
import { changeSettings } from "../../ui/useSettings";
import { SettingsRow } from "./rows";

const gearTuneMin = 40;
const gearTuneMax = 110;

/**
 * Turns a trainer mass into the slider's value, and back. To the right it gets harder: the less mass the trainer is
 * taken to simulate, the steeper the grade that it is given.
 */
const turnedAround = (value: number) => gearTuneMin + gearTuneMax - value;
export const clampGearTune = (massKg: number): number => clamp(massKg, gearTuneMin, gearTuneMax);

export function GearTune({ massKg }: { massKg: number }) {
  const setMass = (trainerMassKg: number) => changeSettings({ trainerMassKg });
  const name = translate("Feinabstimmung Gänge");
  return (
    <details>
      <summary>{translate("Erweitert")}</summary>
      <SettingsRow
        label={name}
        hint={translate("Meist nicht nötig. Nur ändern, wenn sich alle Gänge zu schwer oder zu leicht anfühlen.")}
      >
        <div className="gear-tune">
          <span>{translate("leichter")}</span>
          <input
            type="range"
            aria-label={name}
            min={gearTuneMin}
            max={gearTuneMax}
            step={5}
            value={turnedAround(clampGearTune(massKg))}
            onChange={({ target }) => setMass(turnedAround(Number(target.value)))}
          />
          <span>{translate("schwerer")}</span>
        </div>
      </SettingsRow>
      {massKg !== defaultTrainerModel.massKg && (
        <button type="button" className="btn" onClick={() => setMass(defaultTrainerModel.massKg)}>
          {translate("Zurücksetzen")}
        </button>
      )}
    </details>
  );
}
