import { useEffect, useRef, useState } from "react";
import { isNative } from "../../core/platform";
import { trainerHub } from "../../core/trainerHub";
import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { Section } from "../../ui/Section";
import { stateText } from "../../ui/StatusPill";
import { TopBar } from "../../ui/TopBar";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { connectSimulatedControllers, connectSimulatedTrainer } from "../deviceConnector";
import { ControllerTestCard } from "./ControllerTestCard";
import { DeviceHelpCard } from "./DeviceHelpCard";
import { DeviceLogCard } from "./DeviceLogCard";
import { deviceMessage } from "../deviceMessages";
import { FoundDevicesCard } from "./FoundDevicesCard";
import { CadenceTile, ControllerTile, HeartRateTile, TrainerTile } from "./tiles";
import { TrainerTestCard } from "./TrainerTestCard";
import { useDeviceFinder } from "../useDeviceFinder";
import { useSteadyFocus } from "./useSteadyFocus";
import "./devices.css";

/** Scrolls to a message: whoever has pressed a button further down must not miss it. */
const bringIntoView = (banner: HTMLElement | null) => banner?.scrollIntoView({ block: "nearest" });

/** Where the rider connects devices and tries them. They stay connected when the screen closes. */
export function DevicesScreen({ onExit }: { onExit: () => void }) {
  const { trainer, controllers, safeReason } = useTrainerHub();
  const [message, setMessage] = useState("");
  const finder = useDeviceFinder(setMessage);
  const news = useRef<HTMLDivElement>(null);
  useSteadyFocus(news);
  // Ends the resistance that was chosen for a test when the screen closes.
  useEffect(() => () => trainerHub.setTarget({ kind: "free" }), []);
  return (
    <main className="app devices">
      <AppBackdrop />
      <TopBar title={translate("Geräte")} onBack={onExit} />
      <div className="device-news" ref={news}>
        <DeviceHelpCard />
        {(safeReason === "hidden" || safeReason === "controller") && (
          <div className="banner warn">
            {translate("Widerstand ist niedrig gestellt, weil ein Controller fehlt oder die App im Hintergrund war.")}
          </div>
        )}
        {message && (
          <div key={message} ref={bringIntoView} className="banner bad" role="alert">
            <span>{deviceMessage(message)}</span>
            <button type="button" className="btn" onClick={() => setMessage("")}>
              {translate("OK")}
            </button>
          </div>
        )}
      </div>
      <Section id="own-devices" title={translate("Deine Geräte")}>
        <div className="cards device-tiles">
          <TrainerTile finder={finder} />
          <ControllerTile finder={finder} />
          <HeartRateTile finder={finder} />
          <CadenceTile finder={finder} />
        </div>
        {isNative() && <FoundDevicesCard finder={finder} />}
        <p className="note">
          {isNative() && `${translate("Controller einschalten: eine Taste drücken, bis die Lampe blinkt.")} `}
          {translate("Statt eines Trainers geht auch ein Leistungsmesser, dann ohne Widerstandssteuerung.")}
        </p>
      </Section>
      {(trainer || controllers.length > 0) && (
        <Section id="test-devices" title={translate("Testen")}>
          {trainer && <TrainerTestCard />}
          {controllers.length > 0 && <ControllerTestCard />}
        </Section>
      )}
      <Section id="more-devices" title={translate("Mehr")}>
        <div className="card">
          <h4>{translate("Ohne Geräte ausprobieren")}</h4>
          <p>{translate("Simulierte Geräte zeigen, wie sich die App beim Fahren anfühlt.")}</p>
          <div className="actions">
            <SimulatedButton
              label={translate("Simulierter Trainer")}
              isThere={trainer?.kind === "sim"}
              onConnect={connectSimulatedTrainer}
            />
            <SimulatedButton
              label={translate("Simulierte Controller")}
              isThere={controllers.some(({ kind }) => kind === "sim")}
              onConnect={connectSimulatedControllers}
            />
          </div>
        </div>
        <DeviceLogCard />
      </Section>
    </main>
  );
}

/** Connects a simulated device. That appears further up, out of sight, so the button shows a green dot as well. */
function SimulatedButton({
  label,
  isThere,
  onConnect,
}: {
  label: string;
  isThere: boolean;
  onConnect: () => Promise<unknown>;
}) {
  return (
    <button
      type="button"
      className="btn"
      aria-description={isThere ? stateText("connected") : undefined}
      onClick={() => void onConnect()}
    >
      {isThere && <span className="dot ok" />}
      {label}
    </button>
  );
}
