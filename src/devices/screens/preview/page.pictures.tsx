// The devices screen by itself, without an account: /app/src/devices/screens/preview/?theme=light
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { loadSettings } from "../../../core/settings";
import { trainerHub } from "../../../core/trainerHub";
import { currentLanguage } from "../../../i18n/translate";
import { installNavigation } from "../../../ui/navigation/navigation";
import { NavHintBar } from "../../../ui/popups/NavHintBar";
import { reconnectSavedDevices } from "../../deviceConnector";
import { watchOtherTabs } from "../../diagnostics/tabGuard";
import { ControllerPad } from "../ControllerPad";
import { DevicesScreen } from "../DevicesScreen";
import { TabWarning } from "../TabWarning";
import "../../../ui/styles/index.css";

function Preview() {
  useEffect(() => {
    trainerHub.applySettings(loadSettings());
    trainerHub.start();
    const stopNavigation = installNavigation();
    const stopWatching = watchOtherTabs();
    void reconnectSavedDevices();
    return () => {
      stopWatching();
      stopNavigation();
      trainerHub.stop();
    };
  }, []);
  return (
    <>
      <DevicesScreen onExit={() => {}} />
      <NavHintBar />
      <TabWarning />
    </>
  );
}

/** The drawings of real controllers, some of their buttons pressed. They need no radio here. */
function Pads() {
  const some = new Set(["left", "shiftDownL", "b", "shiftUpR", "onR"] as const);
  return (
    <div className="app devices">
      <div className="card controller-panels">
        <ControllerPad kind="left" pressed={some} paddle={-0.6} />
        <ControllerPad kind="right" pressed={some} paddle={0} />
        <ControllerPad kind="click" pressed={some} paddle={0} />
      </div>
    </div>
  );
}

document.documentElement.lang = currentLanguage();
const wanted = new URLSearchParams(location.search);
document.documentElement.dataset.theme = wanted.get("theme") ?? "system";
createRoot(document.getElementById("root")!).render(
  <StrictMode>{wanted.has("pads") ? <Pads /> : <Preview />}</StrictMode>,
);
