import { translate, translateMessage } from "../i18n/translate";
import { useTrainerHub } from "./useTrainerHub";

/** For a pause: a controller with an empty battery never comes back, and would hold up the ride for ever. */
export function LostControllers() {
  const hub = useTrainerHub();
  const lost = hub.controllers.filter(({ state }) => state === "reconnecting");
  return lost.length > 0 && (
    <div className="section" style={{ flexGrow: 1 }}>
      {lost.map((controller, i) => (
        <div key={i} className="banner warn">
          <span>{translateMessage(controller.name)}<br />{translate("Verbinde neu ...")}</span>
          <button type="button" className="btn" onClick={() => void hub.removeController(controller)}>{translate("Trennen")}</button>
        </div>
      ))}
    </div>
  );
}
