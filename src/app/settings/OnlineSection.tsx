import { translate } from "../../i18n/translate";
import { StravaSettingsCard } from "../../training/strava/StravaSettingsCard";
import { Illustration } from "../../ui/Illustration";
import { changeSettings, useSettings } from "../../ui/useSettings";
import { SettingsCardHead, SwitchRow } from "./rows";

export function OnlineSection() {
  const { online } = useSettings();
  return (
    <>
      <div className="card">
        <SettingsCardHead
          title={translate("Online fahren")}
          sub={translate(
            "Andere Fahrer auf derselben Strecke sehen deinen Namen, deine Position und deine Watt. Nichts davon wird gespeichert.",
          )}
          art={<Illustration name="gruppen/verbinden" alt={translate("Erdkugel mit verbundenen Fahrern")} />}
        />
        <SwitchRow
          label={translate("Mit anderen fahren")}
          value={online}
          onChange={(next) => changeSettings({ online: next })}
        />
      </div>
      <StravaSettingsCard />
    </>
  );
}
