import { StrictMode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { readLastOnline } from "../account/client/lastOnline";
import { whenSignedIn } from "../account/session/accountSession";
import { menuMusic } from "../audio/menuMusic";
import { loadSettings } from "../core/settings";
import { pageStore } from "../core/storage";
import { currentLanguage } from "../i18n/language";
import { installLinkListener } from "../online/groups/links";
import { startRideReminders } from "../online/groups/reminders";
import { FaultGuard } from "../ui/FaultGuard";
import "../ui/styles/index.css";
import "./app.css";
import { AppRoot } from "./AppRoot";
import { leaveFirstPicture } from "./intro/firstPicture";
import { fetchIntroPictures } from "./intro/introStage";
import { playIntro } from "./intro/playIntro";
import { FailedScreen } from "./late/FailedScreen";
import { fetchScreens } from "./ScreenRouter";

// The page's HTML says German. From now on, `setLanguage` keeps the attribute up to date.
document.documentElement.lang = currentLanguage();
installLinkListener();
startRideReminders();
const root = createRoot(document.getElementById("root")!);
flushSync(() =>
  root.render(
    <StrictMode>
      <FaultGuard instead={<FailedScreen title="Tarnwell" />}>
        <AppRoot />
      </FaultGuard>
    </StrictMode>,
  ),
);

// Riders who were signed in the last time: there is time to load the pictures while their session is checked. All
// others see the sign-in form first.
if (readLastOnline(pageStore)) fetchIntroPictures();
void whenSignedIn().then(async () => {
  menuMusic()?.hold("intro", true);
  await playIntro({ sound: loadSettings().introSound });
  leaveFirstPicture();
  menuMusic()?.hold("intro", false);
  menuMusic()?.release();
  await fetchScreens();
});
