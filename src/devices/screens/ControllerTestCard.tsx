import { useRef } from "react";
import { translate } from "../../i18n/translate";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { HandlebarController } from "../controllers/handlebarController";
import { ControllerPanel } from "./ControllerPanel";
import { useFirstPresses } from "./useFirstPresses";

/** Shows every key that is pressed, so that the rider sees that all of them work. */
export function ControllerTestCard() {
  const hub = useTrainerHub();
  const { controllers } = hub;
  const card = useRef<HTMLDivElement>(null);
  useFirstPresses(card);
  const leftFirst = [
    ...controllers.filter(({ side }) => side === "left"),
    ...controllers.filter(({ side }) => side !== "left"),
  ];
  return (
    <div ref={card} className="card">
      <div className="row">
        <h4>{translate("Controller")}</h4>
        <button
          type="button"
          className="btn"
          disabled={controllers.length === 0}
          onClick={() => void hub.vibrateAll(500)}
        >
          {translate("Vibrieren")}
        </button>
      </div>
      <p>{translate("Drück die Tasten: Jede Taste leuchtet auf und bekommt einen Haken.")}</p>
      <div className="controller-panels">
        {leftFirst.map((controller) => (
          <ControllerPanel
            key={controller instanceof HandlebarController ? controller.deviceId : controller.name}
            controller={controller}
          />
        ))}
      </div>
    </div>
  );
}
