// The whole game stage with a simulated rider, for screenshots: ?game=flight&power=220. Without `game` it shows a tiny
// test game; theme=dark takes the dark colours.
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { FakeTrainer } from "../../../../tests/tools/fakeDrivers";
import { tinyScript } from "../../../../tests/tools/tinyGame";
import { loadSettings } from "../../../core/settings";
import { trainerHub } from "../../../core/trainerHub";
import { currentLanguage } from "../../../i18n/translate";
import { installNavigation } from "../../../ui/navigation/navigation";
import { gameScripts } from "../../preview/scripts";
import { GameStage } from "../GameStage";
import "../../../ui/styles/index.css";

const query = new URLSearchParams(location.search);
const { def } = gameScripts.get(query.get("game") ?? "") ?? tinyScript;
const trainer = new FakeTrainer();

trainerHub.applySettings(loadSettings());
trainerHub.setTrainer(trainer);
trainerHub.start();
installNavigation();
setInterval(() => trainer.report({ powerW: Number(query.get("power") ?? 220), cadenceRpm: 88, speedKmh: 31 }), 250);

document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = query.get("theme") ?? "light";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <GameStage def={def} onLeave={() => {}} />
  </StrictMode>,
);
