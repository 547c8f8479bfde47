import { isNative } from "../../core/platform";
import { translate } from "../../i18n/translate";
import { useOtherTabCount } from "./useDeviceHints";
import "./tabWarning.css";

/** Stands over every screen while the program is open twice. */
export function TabWarning() {
  const count = useOtherTabCount();
  if (count === 0 || isNative()) return null;
  return (
    <div className="banner bad tab-warning" role="alert" data-nav-cover>
      <span>
        <b>{translate("Tarnwell ist doppelt offen")}</b>{" "}
        {translate("Schließe die anderen Tabs mit Tarnwell. Sonst blockieren sich die Bluetooth-Verbindungen.")}
      </span>
    </div>
  );
}
