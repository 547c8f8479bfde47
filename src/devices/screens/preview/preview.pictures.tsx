// The devices screen by itself, without an account: /app/src/devices/screens/preview/index.html?light
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { loadSettings } from "../../../core/settings";
import { trainerHub } from "../../../core/trainerHub";
import { currentLanguage } from "../../../i18n/translate";
import { reconnectSavedDevices } from "../../deviceConnector";
import { watchOtherTabs } from "../../diagnostics/tabGuard";
import { DevicesScreen } from "../DevicesScreen";
import { TabWarning } from "../TabWarning";
import "../../../ui/styles/index.css";

function Preview() {
  useEffect(() => {
    trainerHub.applySettings(loadSettings());
    trainerHub.start();
    const stopWatching = watchOtherTabs();
    void reconnectSavedDevices();
    return () => { stopWatching(); trainerHub.stop(); };
  }, []);
  return <><DevicesScreen onExit={() => {}} /><TabWarning /></>;
}

document.documentElement.lang = currentLanguage();
if (location.search) document.documentElement.dataset.theme = location.search.slice(1);
createRoot(document.getElementById("root")!).render(<StrictMode><Preview /></StrictMode>);
