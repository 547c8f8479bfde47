import { translate } from "../../i18n/translate";
import { ArrowIcon, SavedIcon } from "./icons";

/** Told by the first start after a crash or a closed tab, which has stored the ride. */
export const InterruptedRide = ({ onOpen }: { onOpen: () => void }) => (
  <div role="status">
    <button type="button" className="banner ok connect-banner" onClick={onOpen}>
      <SavedIcon />
      <b className="connect-text">{translate("Deine letzte Fahrt wurde unterbrochen. Du findest sie im Verlauf.")}</b>
      <span className="feature-action"><span>{translate("Verlauf")}</span><ArrowIcon /></span>
    </button>
  </div>
);
