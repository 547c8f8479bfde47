// The mini-games by themselves, without an account: /app/src/games/screens/preview/?theme=light
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { loadSettings } from "../../../core/settings";
import { trainerHub } from "../../../core/trainerHub";
import { currentLanguage } from "../../../i18n/translate";
import { installNavigation } from "../../../ui/navigation/navigation";
import { NavHintBar } from "../../../ui/popups/NavHintBar";
import { GamesScreen } from "../GamesScreen";
import "../../../ui/styles/index.css";

trainerHub.applySettings(loadSettings());
trainerHub.start();
installNavigation();
document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = new URLSearchParams(location.search).get("theme") ?? "system";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <GamesScreen onExit={() => {}} />
    <NavHintBar />
  </StrictMode>,
);
