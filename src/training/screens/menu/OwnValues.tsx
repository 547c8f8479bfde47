import { useState } from "react";
import { settingBounds } from "../../../core/settings";
import { trainerHub } from "../../../core/trainerHub";
import { translate } from "../../../i18n/translate";
import { NumberField } from "../../../ui/NumberField";
import { useSettings } from "../../../ui/useSettings";
import { hrBounds, hrSettings, setHrSettings, type HrSettings } from "../../analysis/hrSettings";
import { hrZoneName, powerZoneName } from "../../analysis/zones";
import { hrZoneRanges, powerZoneRanges } from "./zoneRanges";

export const setFtp = (ftpW: number): void => trainerHub.applySettings({ ...trainerHub.settings, ftpW });

export const MaxHrField = (props: { value: number; onChange: (maxHr: number) => void }) => (
  <NumberField label={translate("Maximalpuls")} {...hrBounds.maxHr} {...props} />
);

/** The rider's FTP and heart rates, on which all targets are based, and the zones that follow from them. */
export function OwnValues() {
  const { ftpW } = useSettings();
  const [heart, setHeart] = useState(hrSettings);
  const change = (changed: Partial<HrSettings>) => setHeart(setHrSettings({ ...heart, ...changed }));
  return (
    <div className="cards own-values">
      <div className="card">
        <h3>{translate("Deine Werte")}</h3>
        <div className="fields">
          <NumberField
            label={translate("FTP")}
            unit="W"
            value={ftpW}
            {...settingBounds.ftpW}
            step={5}
            onChange={setFtp}
          />
          <MaxHrField value={heart.maxHr} onChange={(maxHr) => change({ maxHr })} />
          <NumberField
            label={translate("Ruhepuls")}
            value={heart.restHr}
            {...hrBounds.restHr}
            onChange={(restHr) => change({ restHr })}
          />
        </div>
        <p className="note">
          {translate(
            "Daraus berechnet die App Zonen, Ziele und Kennzahlen. Maximalpuls und Ruhepuls bleiben auf diesem Gerät.",
          )}
        </p>
      </div>
      <div className="card">
        <h3>{translate("Deine Zonen")}</h3>
        <div className="zone-tables">
          <table>
            <tbody>
              {powerZoneRanges(ftpW).map((range, zone) => (
                <ZoneRow key={range} zone={zone} name={`Z${zone + 1} ${powerZoneName(zone)}`} range={range} />
              ))}
            </tbody>
          </table>
          <table>
            <tbody>
              {hrZoneRanges(heart.maxHr).map((range, zone) => (
                <ZoneRow
                  key={range}
                  zone={zone}
                  name={`${translate("Puls")} Z${zone + 1} ${hrZoneName(zone)}`}
                  range={range}
                />
              ))}
            </tbody>
          </table>
        </div>
      </div>
    </div>
  );
}

function ZoneRow({ zone, name, range }: { zone: number; name: string; range: string }) {
  return (
    <tr className={`zone-${zone}`}>
      <th scope="row">
        <i className="zone-swatch" />
        {name}
      </th>
      <td>{range}</td>
    </tr>
  );
}
