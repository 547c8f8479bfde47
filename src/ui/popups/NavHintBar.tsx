import "./popups.css";
import { useLayoutEffect } from "react";
import { translate } from "../../i18n/translate";
import { useSettings } from "../useSettings";
import { hasPad, useHubValue } from "../useTrainerHub";
import { navHints } from "./navHints";
import { NavPopupHost } from "./NavPopupHost";
import { usePageFocus } from "./usePageFocus";

/** The popups, and at the bottom what the controller's buttons do right now. */
export function NavHintBar() {
  const { menuNav } = useSettings();
  const canMove = useHubValue(hasPad);
  const mode = usePageFocus(
    ({ padNavigationActive, state }) => padNavigationActive && state.inputInUse && state.hintMode,
  );
  const shown = mode !== false && menuNav && canMove;

  // A layout effect, so that the hints have taken their room before a popup scrolls its option into view.
  useLayoutEffect(() => {
    document.documentElement.classList.toggle("nav-hints-on", shown);
    return () => document.documentElement.classList.remove("nav-hints-on");
  }, [shown]);

  return (
    <>
      <NavPopupHost />
      {shown && (
        <div className="nav-hints" aria-hidden="true">
          {navHints(mode).map(({ key, cls, text }) => (
            <span key={key} className="nav-hint">
              <span className={`nav-key nav-key-${cls}`} data-pad={key}>
                {key}
              </span>
              {translate(text)}
            </span>
          ))}
        </div>
      )}
    </>
  );
}
