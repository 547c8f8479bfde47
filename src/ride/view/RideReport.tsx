import { trainerHub } from "../../core/trainerHub";
import { translate } from "../../i18n/translate";
import { RideDetail } from "../../training/detail/RideDetail";
import type { RideRecord } from "../../training/records";

interface Props {
  ride: RideRecord;
  isStored: boolean;
  onBack: () => void;
}

/** The evaluation of the ride that has just ended. */
export function RideReport({ ride, isStored, onBack }: Props) {
  return (
    <div className="w-overlay rx-report" role="dialog" aria-modal="true" aria-labelledby="rx-report" data-nav-trap>
      <header className="topbar">
        <h1 id="rx-report">{translate("Auswertung")}</h1>
        <button type="button" className="btn primary" onClick={onBack}>
          {translate("Zurück")}
        </button>
      </header>
      <RideDetail ride={ride} ftpW={trainerHub.settings.ftpW} isStored={isStored} />
    </div>
  );
}
