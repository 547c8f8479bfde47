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
  /** Home itself has none. */
  onExit?: () => void;
  reload?: () => void;
}

/** In the place of a screen that could not be fetched, or failed. */
export function FailedScreen({ title, onExit, reload = () => location.reload() }: Props) {
  const [state, setState] = useState<"" | "asking" | "away">("");
  // A start that failed would otherwise end with the sign.
  useEffect(leaveFirstPicture, []);
  const retry = async () => {
    setState("asking");
    // Loading the page from a service that is away would lose home as well.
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
