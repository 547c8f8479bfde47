import { useEffect, useState } from "react";
import { programUrl } from "../../core/platform";
import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { TopBar } from "../../ui/TopBar";
import { leaveFirstPicture } from "../intro/firstPicture";
import "./late.css";

const answers = (): Promise<boolean> =>
  fetch(programUrl(""), { cache: "no-store" }).then(
    ({ ok }) => ok,
    () => false,
  );

interface Props {
  title: string;
  /** Leads home. Missing on the home screen itself. */
  onExit?: () => void;
  reload?: () => void;
}

/** Stands in for a screen that could not be loaded or has failed. */
export function FailedScreen({ title, onExit, reload = () => location.reload() }: Props) {
  const [state, setState] = useState<"" | "asking" | "away">("");
  // If the program itself fails to start, nothing else takes away the logo that covers the page.
  useEffect(leaveFirstPicture, []);
  const retry = async () => {
    setState("asking");
    // If the server doesn't answer, loading the page again would lose the home screen as well.
    if (await answers()) reload();
    else setState("away");
  };
  return (
    <main className="app failed">
      <AppBackdrop />
      <TopBar title={title} onBack={onExit} />
      <div className="card failed-note">
        <p role="alert">{translate("Dieser Bereich lässt sich gerade nicht öffnen.")}</p>
        <button type="button" className="btn primary" aria-disabled={state === "asking"} onClick={() => void retry()}>
          {translate("Erneut versuchen")}
        </button>
        <p className="note" role="status">
          {state === "away" && translate("Tarnwell antwortet noch nicht. Versuche es gleich noch einmal.")}
        </p>
      </div>
    </main>
  );
}
