import { useEffect } from "react";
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
import { leaveFirstPicture } from "./intro/firstPicture";
import { fetchIntroPictures } from "./intro/introStage";
import { SignedInShell } from "./SignedInShell";

/** Whoever comes by an invitation learns of it before they have an account. */
const SignIn = ({ reason }: { reason: SignInReason }) => <SignInScreen reason={reason} invitation={useInvitation()} />;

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

  // Read when they run: the first ones come right after the stored settings have been applied.
  useEffect(() => applyTheme(trainerHub.settings.theme), [theme]);
  useEffect(() => setLanguage(trainerHub.settings.lang), [lang]);
  useEffect(() => pageFocus.setMenuNavigation(trainerHub.settings.menuNav), [menuNav]);
  useEffect(
    () => menuMusic()?.configure(trainerHub.settings.music, trainerHub.settings.musicVolume),
    [music, musicVolume],
  );

  // A rider who is signed in sees the intro first, which takes it away itself.
  useEffect(() => {
    if (phase !== "signin") return;
    leaveFirstPicture();
    // The form's own pictures come first.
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
