import { useState } from "react";
import { forgetSavedDevices } from "../../devices/savedDevices";
import { translate } from "../../i18n/translate";
import { creditEntries } from "./credits";
import { CreditsCard } from "./CreditsCard";
import { SettingsRow } from "./rows";

export function InfoSection() {
  const [forgotten, setForgotten] = useState(false);
  const forget = () => {
    forgetSavedDevices();
    setForgotten(true);
  };
  return (
    <>
      <div className="card">
        <SettingsRow
          label={translate("Gemerkte Geräte")}
          hint={translate(
            "Die Aufzeichnungen deiner Fahrten bleiben auf diesem Gerät, außer du lädst sie hoch. Keine Werbung, kein Tracking.",
          )}
        >
          <button type="button" className="btn" onClick={forget}>
            {forgotten ? translate("Vergessen") : translate("Geräte vergessen")}
          </button>
        </SettingsRow>
      </div>
      <CreditsCard entries={creditEntries} />
    </>
  );
}
