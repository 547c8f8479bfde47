// Home and settings by themselves, without an account: /app/src/app/preview/?screen=settings&theme=light
import { StrictMode, useEffect, useState } from "react";
import { createRoot } from "react-dom/client";
import { FakeStrap } from "../../../tests/tools/fakeDrivers";
import { loadSettings } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";
import { connectSimulatedControllers, connectSimulatedTrainer } from "../../devices/deviceConnector";
import { currentLanguage, translate } from "../../i18n/translate";
import { installNavigation } from "../../ui/navigation/navigation";
import { HomeScreen } from "../home/HomeScreen";
import { StoredRide } from "../home/StoredRide";
import { playIntro } from "../intro/playIntro";
import { FailedScreen } from "../late/FailedScreen";
import { LoadingScreen } from "../late/LoadingScreen";
import { SettingsScreen } from "../settings/SettingsScreen";
import "../../ui/styles/index.css";

const wanted = new URLSearchParams(location.search);

function Preview() {
  const [screen, setScreen] = useState(wanted.get("screen") ?? "home");
  useEffect(() => {
    trainerHub.applySettings(loadSettings());
    trainerHub.start();
    const stopNavigation = installNavigation();
    return () => {
      stopNavigation();
      trainerHub.stop();
    };
  }, []);
  const goHome = () => setScreen("home");
  if (screen === "settings") return <SettingsScreen onExit={goHome} />;
  if (screen === "loading") return <LoadingScreen title={translate("Geräte")} onExit={goHome} />;
  if (screen === "failed") return <FailedScreen title={translate("Geräte")} onExit={goHome} />;
  return (
    <HomeScreen
      go={setScreen}
      onEvents={() => {}}
      news={wanted.has("interrupted") && <StoredRide isInterrupted onOpen={() => {}} />}
    />
  );
}

if (wanted.has("connected")) {
  void connectSimulatedTrainer();
  void connectSimulatedControllers();
  trainerHub.setHeartRate(new FakeStrap());
}
if (wanted.has("intro")) void playIntro({ sound: false });
document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = wanted.get("theme") ?? "system";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Preview />
  </StrictMode>,
);
