import { settingBounds, type TrainerLimits } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";
import { translate } from "../../i18n/translate";
import { Illustration } from "../../ui/Illustration";
import { NumberField } from "../../ui/NumberField";
import { changeSettings, useSettings } from "../../ui/useSettings";
import { GearTune } from "./GearTune";
import { ChoiceRow, SettingsCardHead, SwitchRow } from "./rows";

export function RidingSection() {
  const { menuNav, steerAssist } = useSettings();
  return (
    <>
      <GearingCard />
      <div className="card">
        <SettingsCardHead
          title={translate("Controller")}
          sub={translate("Pfeile bewegen, A wählt aus, B geht zurück. Seitentasten schalten, die Wippen lenken.")}
          art={<Illustration name="einstellungen/controller" alt={translate("Lenker mit zwei Controllern")} />}
        />
        <SwitchRow
          label={translate("Menü mit Controller")}
          value={menuNav}
          onChange={(next) => changeSettings({ menuNav: next })}
        />
        <SwitchRow
          label={translate("Lenkhilfe")}
          value={steerAssist}
          onChange={(next) => changeSettings({ steerAssist: next })}
          hint={translate("Lenkst du nicht, fährt das Rad in den Windschatten und zurück nach rechts.")}
        />
      </div>
      <SafetyCard />
    </>
  );
}

function GearingCard() {
  const { shiftMethod, chainring, cog, trainerMassKg } = useSettings();
  return (
    <div className="card">
      <SettingsCardHead
        title={translate("Virtuelles Schalten")}
        sub={translate("Gänge am Controller schalten, ohne die Kette zu bewegen.")}
        art={<Illustration name="einstellungen/trainer" alt={translate("Rad auf einem Rollentrainer")} />}
      />
      <ChoiceRow
        label={translate("Fahrgefühl")}
        value={shiftMethod}
        onChange={(next) => changeSettings({ shiftMethod: next })}
        options={{ sim: translate("Natürlich"), erg: translate("Gleichmäßig") }}
        hint={
          shiftMethod === "sim"
            ? translate("Wie draußen: Der Widerstand folgt sofort deinem Tempo. Empfohlen.")
            : translate(
                "Ruhiger Widerstand, reagiert etwas langsamer. Für Trainer, bei denen Natürlich nicht gut klappt.",
              )
        }
      />
      <div className="fields">
        <NumberField
          label={translate("Kettenblatt vorn")}
          unit={translate("Zähne")}
          value={chainring}
          {...settingBounds.chainring}
          onChange={(next) => changeSettings({ chainring: next })}
        />
        <NumberField
          label={translate("Ritzel am Trainer")}
          unit={translate("Zähne")}
          value={cog}
          {...settingBounds.cog}
          onChange={(next) => changeSettings({ cog: next })}
        />
      </div>
      <p className="note">
        {translate(
          "Zähne vorn an deinem Rad und hinten am Trainer, die Zahl steht meist auf dem Zahnrad. 34 und 14 passen oft.",
        )}
      </p>
      {shiftMethod === "sim" && <GearTune massKg={trainerMassKg} />}
    </div>
  );
}

const changeLimits = (changed: Partial<TrainerLimits>) =>
  changeSettings({ limits: { ...trainerHub.settings.limits, ...changed } });

function SafetyCard() {
  const { maxWatt, maxGradePct, minGradePct, gradeRatePctS, wattRateWS } = useSettings().limits;
  return (
    <div className="card">
      <SettingsCardHead
        title={translate("Sicherheit")}
        sub={translate("Mehr lässt der Trainer nie zu, egal in welchem Modus.")}
      />
      <div className="fields">
        <NumberField
          label={translate("Höchstleistung")}
          unit="W"
          value={maxWatt}
          {...settingBounds.maxWatt}
          step={10}
          onChange={(next) => changeLimits({ maxWatt: next })}
        />
        <NumberField
          label={translate("Höchste Steigung")}
          unit="%"
          value={maxGradePct}
          {...settingBounds.maxGradePct}
          step={0.5}
          onChange={(next) => changeLimits({ maxGradePct: next })}
        />
        <NumberField
          label={translate("Stärkstes Gefälle")}
          unit="%"
          value={minGradePct}
          {...settingBounds.minGradePct}
          step={0.5}
          onChange={(next) => changeLimits({ minGradePct: next })}
        />
      </div>
      <details>
        <summary>{translate("Erweitert")}</summary>
        <div className="fields">
          <NumberField
            label={translate("Steigungsänderung pro Sekunde")}
            unit="%"
            value={gradeRatePctS}
            {...settingBounds.gradeRatePctS}
            step={0.5}
            onChange={(next) => changeLimits({ gradeRatePctS: next })}
          />
          <NumberField
            label={translate("Leistungsänderung pro Sekunde")}
            unit="W"
            value={wattRateWS}
            {...settingBounds.wattRateWS}
            step={10}
            onChange={(next) => changeLimits({ wattRateWS: next })}
          />
        </div>
        <p className="note">{translate("Kleinere Werte: sanftere Übergänge.")}</p>
      </details>
    </div>
  );
}
