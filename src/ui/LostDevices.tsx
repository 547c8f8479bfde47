import { translate, translateMessage } from "../i18n/translate";
import { useTrainerHub } from "./useTrainerHub";

/**
 * Lists lost devices during a pause, so that riders can remove them. One that is broken or has an empty battery never
 * comes back, and would hold up the ride for ever.
 */
export function LostDevices() {
  const hub = useTrainerHub();
  const { trainer } = hub;
  const lost = [
    ...(trainer
      ? [
          {
            device: trainer,
            part: () => {
              hub.setTrainer(null);
            },
          },
        ]
      : []),
    ...hub.controllers.map((device) => ({
      device,
      part: () => {
        void hub.removeController(device);
      },
    })),
  ].filter(({ device }) => device.state === "reconnecting");
  return (
    lost.length > 0 && (
      <div className="section" style={{ flexGrow: 1 }}>
        {lost.map(({ device, part }, i) => (
          <div key={i} className="banner warn">
            <span>
              {translateMessage(device.name)}
              <br />
              {translate("Verbinde neu ...")}
            </span>
            <button type="button" className="btn" onClick={part}>
              {translate("Trennen")}
            </button>
          </div>
        ))}
      </div>
    )
  );
}
