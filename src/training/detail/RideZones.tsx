import { translate, translateFormat } from "../../i18n/translate";
import type { RideAnalysis } from "../analysis/rideAnalysis";
import { CadenceBins, ZoneBars } from "../charts/ZoneBars";

/** Time spent in each zone of power, heart rate and cadence. */
export function RideZones({ analysis, maxHr }: { analysis: RideAnalysis; maxHr: number }) {
  return (
    <div className="cards">
      <div className="card">
        <h3>{translate("Leistungszonen")}</h3>
        <ZoneBars seconds={analysis.zones} kind="power" />
      </div>
      {analysis.avgHr !== null && (
        <div className="card">
          <h3>{translate("Pulszonen")}</h3>
          <ZoneBars seconds={analysis.hrZones} kind="hr" />
          <p className="note">{translateFormat("Bezogen auf deinen Maximalpuls von {bpm}.", { bpm: maxHr })}</p>
        </div>
      )}
      <div className="card">
        <h3>{translate("Trittfrequenz")}</h3>
        <CadenceBins seconds={analysis.cadence} />
        <p className="note">
          {translateFormat("Ø {rpm}, höchste {max}. Stillstand zählt nicht.", {
            rpm: analysis.avgCadence ?? "-",
            max: analysis.maxCadence,
          })}
        </p>
      </div>
    </div>
  );
}
