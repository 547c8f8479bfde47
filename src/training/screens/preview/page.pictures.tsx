// The training screens by themselves, without an account: /app/src/training/screens/preview/?theme=light
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { FakeController } from "../../../../tests/tools/fakeDrivers";
import { loadSettings } from "../../../core/settings";
import { trainerHub } from "../../../core/trainerHub";
import { currentLanguage } from "../../../i18n/translate";
import { installNavigation } from "../../../ui/navigation/navigation";
import { NavHintBar } from "../../../ui/popups/NavHintBar";
import { TrainingScreen } from "../TrainingScreen";
import "../../../ui/styles/index.css";

function Preview() {
  useEffect(() => {
    trainerHub.applySettings({ ...loadSettings(), ftpW: 250 });
    trainerHub.start();
    const stopNavigation = installNavigation();
    return () => {
      stopNavigation();
      trainerHub.stop();
    };
  }, []);
  return (
    <>
      <TrainingScreen onExit={() => {}} />
      <NavHintBar />
    </>
  );
}

/** Breaks a connection, for pictures of rides that wait: the simulator never loses one by itself. */
const lose = {
  async loseTrainer() {
    const trainer = trainerHub.trainer!;
    await trainer.disconnect();
    Object.assign(trainer, { state: "reconnecting" });
    trainer.onState.emit("reconnecting");
  },
  loseController() {
    const controller = Object.assign(new FakeController(), { name: "Lenker-Controller" });
    trainerHub.addController(controller);
    controller.become("reconnecting");
  },
};
export type Losses = typeof lose;
Object.assign(globalThis, lose);

document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = new URLSearchParams(location.search).get("theme") ?? "system";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Preview />
  </StrictMode>,
);
