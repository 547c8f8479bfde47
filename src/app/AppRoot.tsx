import { useEffect, useState } from "react";
import { SessionCheckScreen } from "../account/screens/SessionCheckScreen";
import { SignInScreen } from "../account/screens/SignInScreen";
import type { SignInReason } from "../account/session/accountState";
import { startAccountSession } from "../account/session/accountSession";
import { useAccount } from "../account/session/useAccount";
import { menuMusic } from "../audio/menuMusic";
import { Disposer } from "../core/disposer";
import { loadSettings } from "../core/settings";
import { trainerHub } from "../core/trainerHub";
import { reconnectSavedDevices } from "../devices/deviceConnector";
import { watchOtherTabs } from "../devices/diagnostics/tabGuard";
import { TabWarning } from "../devices/screens/TabWarning";
import { setLanguage } from "../i18n/language";
import { useInvitation } from "../online/groups/screens/useInvitation";
import { FaultGuard } from "../ui/FaultGuard";
import { pageFocus } from "../ui/navigation/focus";
import { installNavigation } from "../ui/navigation/navigation";
import { NavHintBar } from "../ui/popups/NavHintBar";
import { useLanguage } from "../ui/useLanguage";
import { useSettings } from "../ui/useSettings";
import { applyTheme } from "./applyTheme";
import { BackEntry } from "./backEntry";
import { leaveFirstPicture } from "./intro/firstPicture";
import { fetchIntroPictures } from "./intro/introStage";
import { SignedInShell } from "./SignedInShell";

/** The sign-in. Riders who came by an invitation see that invitation there, before they have an account. */
function SignIn({ reason }: { reason: SignInReason }) {
  const [back] = useState(() => new BackEntry());
  // Removes the history entries of the screen on which the rider signed out, so that one press of Back leaves.
  useEffect(() => {
    const stop = back.listen();
    back.showScreen(true);
    return stop;
  }, [back]);
  return <SignInScreen reason={reason} invitation={useInvitation()} />;
}

/** Starts what runs on every screen, and shows the check, the sign-in or the program. */
export function AppRoot() {
  const { phase, me, reason } = useAccount();
  useLanguage();
  const { theme, lang, menuNav, music, musicVolume } = useSettings();

  useEffect(() => {
    void startAccountSession();
    const settings = loadSettings();
    trainerHub.applySettings(settings);
    setLanguage(settings.lang);
    const running = new Disposer();
    trainerHub.start();
    running.defer(() => trainerHub.stop());
    running.defer(installNavigation());
    running.defer(watchOtherTabs());
    void reconnectSavedDevices();
    return () => running.dispose();
  }, []);

  // These read the hub instead of this render's settings: at the start, the effect above has just applied the stored
  // ones.
  useEffect(() => applyTheme(trainerHub.settings.theme), [theme]);
  useEffect(() => setLanguage(trainerHub.settings.lang), [lang]);
  useEffect(() => pageFocus.setMenuNavigation(trainerHub.settings.menuNav), [menuNav]);
  useEffect(
    () => menuMusic()?.configure(trainerHub.settings.music, trainerHub.settings.musicVolume),
    [music, musicVolume],
  );

  // Removes the start picture for the sign-in. Riders who are signed in see the intro first, which removes it itself.
  useEffect(() => {
    if (phase !== "signin") return;
    leaveFirstPicture();
    // The intro's pictures are fetched after those of the form, which are needed first.
    void Promise.allSettled(Array.from(document.images, (image) => image.decode())).then(fetchIntroPictures);
  }, [phase]);

  return (
    <>
      {phase === "in" && me ? (
        <SignedInShell key={me.id} riderName={me.name} />
      ) : phase === "signin" ? (
        <SignIn reason={reason} />
      ) : (
        <SessionCheckScreen />
      )}
      <FaultGuard>
        <NavHintBar />
      </FaultGuard>
      <FaultGuard>
        <TabWarning />
      </FaultGuard>
    </>
  );
}
