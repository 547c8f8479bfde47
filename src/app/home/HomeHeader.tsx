import symbol from "/assets/icon.svg";
import { translate, translateFormat } from "../../i18n/translate";
import { screenPictureUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { stateText } from "../../ui/StatusPill";
import { useTrainerHub } from "../../ui/useTrainerHub";
import type { ScreenId } from "../screenIds";
import { deviceStatus } from "./deviceStatus";
import { GearIcon } from "./icons";
import { StatusDot } from "./StatusDot";

/** Tells at a glance whether everything is ready to ride. */
export function HomeHeader({ go }: { go: (screen: ScreenId) => void }) {
  const status = deviceStatus(useTrainerHub());
  const controllers = translateFormat("Controller {n}/2", { n: status.controllerCount });
  // Riders who control the page by voice say what they read on the button, so its name has all of it.
  const name = `${translate("Geräte")}: ${translate("Trainer")}, ${controllers}, ${translate("Puls")}`;
  // Read aloud after the name, since screen readers don't see the coloured dots.
  const states = `${translate("Trainer")}: ${stateText(status.trainer)}, ${translate("Puls")}: ${stateText(status.pulse)}`;
  return (
    <header className="home-header">
      <div className="brand">
        <Photo src={screenPictureUrl("symbol") ?? symbol} width="64" height="64" sizes="2.5rem" />
        <h1>Tarnwell</h1>
      </div>
      <button
        type="button"
        className="btn ghost home-devices"
        aria-label={name}
        aria-description={states}
        onClick={() => go("devices")}
      >
        <span>
          <StatusDot state={status.trainer} />
          {translate("Trainer")}
        </span>{" "}
        <span>
          <StatusDot state={status.controller} />
          {controllers}
        </span>{" "}
        <span>
          <StatusDot state={status.pulse} />
          {translate("Puls")}
        </span>
      </button>
      <button
        type="button"
        className="btn ghost home-settings"
        aria-label={translate("Einstellungen")}
        onClick={() => go("settings")}
      >
        <GearIcon />
        <span>{translate("Einstellungen")}</span>
      </button>
    </header>
  );
}
