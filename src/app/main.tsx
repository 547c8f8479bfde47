import { StrictMode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { whenSignedIn } from "../account/session/accountSession";
import { menuMusic } from "../audio/menuMusic";
import { loadSettings } from "../core/settings";
import "../ui/styles/index.css";
import { AppRoot } from "./AppRoot";
import { playIntro } from "./intro/playIntro";

const root = createRoot(document.getElementById("root")!);
flushSync(() => root.render(<StrictMode><AppRoot /></StrictMode>));

void whenSignedIn().then(async () => {
  menuMusic()?.hold("intro", true);
  await playIntro({ sound: loadSettings().introSound });
  menuMusic()?.hold("intro", false);
  menuMusic()?.release();
});
