import { translate, translateFormat } from "../../i18n/translate";
import { Dialog } from "../../ui/Dialog";
import { useHubValue } from "../../ui/useTrainerHub";
import { HowToList } from "./HowToList";
import type { StageRun } from "./stageRun";

/** Explains the game, the first time before it starts. */
export function HowToCard({ run }: { run: StageRun }) {
  const { def, howTo } = run;
  // Simulated controllers shift with P, so Esc pauses.
  const playsKeys = useHubValue(({ controllers }) =>
    controllers.some(({ kind, state }) => kind === "sim" && state === "connected"),
  );
  const keys = translate(
    playsKeys
      ? "Tastatur: Pfeile, Leertaste für A, Y, Z, Esc für Pause"
      : "Tastatur: Pfeile, Leertaste für A, Y, Z, P für Pause",
  );
  return (
    <Dialog title={def.name()} className="g-explains" onClose={() => run.closeHowTo(false)}>
      <p className="g-eyebrow">{translate("So geht's")}</p>
      <p className="g-tagline">{def.goal?.() ?? def.tagline()}</p>
      <HowToList def={def} />
      <p className="note">{def.needsGears ? translateFormat("{keys}, + und − zum Schalten", { keys }) : keys}</p>
      <button type="button" className="btn primary" data-autofocus="" onClick={() => run.closeHowTo(true)}>
        {translate(howTo === "first" ? "Los geht's" : "Verstanden")}
      </button>
    </Dialog>
  );
}
