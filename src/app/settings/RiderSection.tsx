import { settingBounds } from "../../core/settings";
import { translate } from "../../i18n/translate";
import { Illustration } from "../../ui/Illustration";
import { NumberField } from "../../ui/NumberField";
import { changeSettings, useSettings } from "../../ui/useSettings";
import { BikeRow } from "./BikeRow";
import { CosmeticRows } from "./CosmeticRows";
import { ChoiceRow, SettingsCardHead } from "./rows";

export function RiderSection() {
  const { riderFigure, riderKg, bikeKg, ftpW } = useSettings();
  return (
    <>
      <div className="card">
        <SettingsCardHead
          title={translate("Deine Figur")}
          sub={translate("Extras für deine Figur werden mit dem Level frei.")}
          art={
            riderFigure === "w" ? (
              <Illustration name="profil/frau" alt={translate("Radfahrerin mit Helm")} />
            ) : (
              <Illustration name="profil/mann" alt={translate("Radfahrer mit Helm")} />
            )
          }
        />
        <ChoiceRow
          label={translate("Figur")}
          value={riderFigure}
          onChange={(next) => changeSettings({ riderFigure: next })}
          options={{ w: translate("Frau"), m: translate("Mann") }}
        />
        <BikeRow />
        <CosmeticRows />
      </div>
      <div className="card">
        <SettingsCardHead
          title={translate("Körper und Leistung")}
          sub={translate("Danach richten sich Tempo am Berg und die Trainings.")}
        />
        <div className="fields">
          <NumberField
            label={translate("Gewicht")}
            unit="kg"
            value={riderKg}
            {...settingBounds.riderKg}
            onChange={(next) => changeSettings({ riderKg: next })}
          />
          <NumberField
            label={translate("Rad")}
            unit="kg"
            value={bikeKg}
            {...settingBounds.bikeKg}
            onChange={(next) => changeSettings({ bikeKg: next })}
          />
          <NumberField
            label={translate("FTP")}
            unit="W"
            value={ftpW}
            {...settingBounds.ftpW}
            onChange={(next) => changeSettings({ ftpW: next })}
          />
        </div>
        <p className="note">
          {translate("FTP: die Leistung, die du etwa eine Stunde halten kannst. Danach richten sich die Trainings.")}
        </p>
      </div>
    </>
  );
}
