import { translate } from "../../i18n/translate";
import { ArrowIcon, SavedIcon } from "./icons";

/**
 * Tells that the last ride is in the history, and leads there. A ride interrupted by a crash or a closed tab was only
 * saved at this start.
 */
export const StoredRide = ({ isInterrupted = false, onOpen }: { isInterrupted?: boolean; onOpen: () => void }) => (
  <div role="status">
    <button type="button" className="banner ok connect-banner" onClick={onOpen}>
      <SavedIcon />
      <b className="connect-text">
        {translate(
          isInterrupted
            ? "Deine letzte Fahrt wurde unterbrochen. Du findest sie im Verlauf."
            : "Deine letzte Fahrt steht im Verlauf.",
        )}
      </b>
      <span className="feature-action">
        <span>{translate("Verlauf")}</span>
        <ArrowIcon />
      </span>
    </button>
  </div>
);
