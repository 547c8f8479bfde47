import "./popups.css";
import { useEffect, useSyncExternalStore } from "react";
import { translate } from "../../i18n/translate";
import { currentHintMode, onHintModeChange } from "../navigation/hintMode";
import { navInputInUse, onNavStateChange, padNavigationActive } from "../navigation/switches";
import { useSettings } from "../useSettings";
import { hasPad, useHubValue } from "../useTrainerHub";
import { navHints } from "./navHints";
import { NavPopupHost } from "./NavPopupHost";

const hintsWanted = () => padNavigationActive() && navInputInUse();

/** The popups, and at the bottom what the controller's buttons do right now. */
export function NavHintBar() {
  const { menuNav } = useSettings();
  const canMove = useHubValue(hasPad);
  const wanted = useSyncExternalStore(onNavStateChange, hintsWanted);
  const mode = useSyncExternalStore(onHintModeChange, currentHintMode);
  const shown = wanted && menuNav && canMove;

  useEffect(() => {
    document.documentElement.classList.toggle("nav-hints-on", shown);
    return () => document.documentElement.classList.remove("nav-hints-on");
  }, [shown]);

  return (
    <>
      <NavPopupHost />
      {shown && (
        <div className="nav-hints" aria-hidden="true">
          {navHints(mode).map(({ key, cls, text }) => (
            <span key={key} className="nav-hint"><span className={`nav-key nav-key-${cls}`}>{key}</span>{translate(text)}</span>
          ))}
        </div>
      )}
    </>
  );
}
