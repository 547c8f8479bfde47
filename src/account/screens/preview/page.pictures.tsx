// The account's screens by themselves, with the real service: /app/src/account/screens/preview/?theme=light
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { setLanguage } from "../../../i18n/translate";
import { installNavigation } from "../../../ui/navigation/navigation";
import { NavHintBar } from "../../../ui/popups/NavHintBar";
import { TopBar } from "../../../ui/TopBar";
import { useLanguage } from "../../../ui/useLanguage";
import { startAccountSession } from "../../session/accountSession";
import { useAccount } from "../../session/useAccount";
import { AccountCard } from "../AccountCard";
import { SessionCheckScreen } from "../SessionCheckScreen";
import { SignInScreen } from "../SignInScreen";
import "../../../ui/styles/index.css";

function Preview() {
  const { phase, reason } = useAccount();
  useLanguage();
  useEffect(() => {
    void startAccountSession();
    return installNavigation();
  }, []);
  return (
    <>
      {phase === "in" ? (
        <div className="app">
          <TopBar title="Konto" />
          <AccountCard />
        </div>
      ) : phase === "signin" ? (
        <SignInScreen reason={reason} />
      ) : (
        <SessionCheckScreen />
      )}
      <NavHintBar />
    </>
  );
}

setLanguage("system");
document.documentElement.dataset.theme = new URLSearchParams(location.search).get("theme") ?? "system";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Preview />
  </StrictMode>,
);
