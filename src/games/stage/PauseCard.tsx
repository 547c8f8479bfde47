import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { Dialog } from "../../ui/Dialog";
import { LostDevices } from "../../ui/LostDevices";
import { StatValue } from "../../ui/StatValue";
import { PlayIcon } from "./PlayIcon";
import type { StageRun } from "./stageRun";

export function PauseCard({ run }: { run: StageRun }) {
  const { session, def } = run;
  return (
    <Dialog title={translate("Pause")} className="g-pause">
      <p className="g-eyebrow">{def.name()}</p>
      <LostDevices />
      {session && (
        <div className="stats">
          <StatValue label={translate("Punkte")} value={formatNumber(Math.round(session.score))} />
          <StatValue label={translate("Spielzeit")} value={formatElapsed(session.time)} />
        </div>
      )}
      <div className="g-buttons">
        <button type="button" className="btn primary" data-autofocus="" onClick={() => run.resume()}>
          <PlayIcon />
          {translate("Weiter")}
        </button>
        <button type="button" className="btn" onClick={() => run.start()}>
          {translate("Neu starten")}
        </button>
        <button type="button" className="btn" onClick={() => run.quit()}>
          {translate("Beenden")}
        </button>
      </div>
    </Dialog>
  );
}
