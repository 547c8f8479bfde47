import { translate } from "../../i18n/translate";
import { Illustration } from "../../ui/Illustration";
import { useFxLevel } from "../../ui/useFxLevel";
import { changeSettings, useSettings } from "../../ui/useSettings";
import { GpuSettingsRow } from "../gpuHint/GpuSettingsRow";
import { ChoiceRow, SettingsCardHead, SwitchRow } from "./rows";

export function DisplaySection() {
  const { theme, lang, graphics, riderNames, calmCamera } = useSettings();
  const [fxLevel, setFxLevel] = useFxLevel();
  return (
    <>
      <div className="card">
        <ChoiceRow
          label={translate("Design")}
          value={theme}
          onChange={(next) => changeSettings({ theme: next })}
          options={{ system: translate("Automatisch"), light: translate("Hell"), dark: translate("Dunkel") }}
        />
        <ChoiceRow
          label={translate("Sprache")}
          value={lang}
          onChange={(next) => changeSettings({ lang: next })}
          options={{ system: translate("Automatisch"), de: "Deutsch", en: "English" }}
        />
      </div>
      <div className="card">
        <SettingsCardHead
          title={translate("Radwelt")}
          sub={translate("So sieht deine Fahrt aus.")}
          art={<Illustration name="einstellungen/grafik" alt="" fit="cover" className="wide" priority />}
        />
        <ChoiceRow
          label={translate("Grafik")}
          value={graphics}
          onChange={(next) => changeSettings({ graphics: next })}
          options={{
            auto: translate("Automatisch"),
            low: translate("Niedrig"),
            medium: translate("Mittel"),
            high: translate("Hoch"),
            ultra: translate("Ultra"),
          }}
          hint={translate("Automatisch passt sich dem Gerät an. Ruckelt es, senkt die Fahrt die Grafik vorübergehend.")}
        />
        <GpuSettingsRow />
        <ChoiceRow
          label={translate("Namen")}
          value={riderNames}
          onChange={(next) => changeSettings({ riderNames: next })}
          options={{ off: translate("Aus"), near: translate("Nähe"), always: translate("Immer") }}
          hint={translate("Namen über den anderen Fahrern. Nähe zeigt sie bis etwa 60 m.")}
        />
        <ChoiceRow
          label={translate("Feiern")}
          value={fxLevel}
          onChange={setFxLevel}
          options={{ full: translate("Voll"), calm: translate("Dezent"), off: translate("Aus") }}
          hint={translate("Einblendungen und Effekte bei Bestzeiten, Wertungen und Erfolgen.")}
        />
        <SwitchRow
          label={translate("Ruhige Kamera")}
          value={calmCamera}
          onChange={(next) => changeSettings({ calmCamera: next })}
          hint={translate("Weniger Wackeln und Neigen der Kamera in der Radwelt.")}
        />
      </div>
    </>
  );
}
