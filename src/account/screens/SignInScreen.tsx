import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import type { SignInReason } from "../session/accountState";

export function SignInScreen({ reason }: { reason: SignInReason }) {
  return (
    <div className="app">
      <AppBackdrop />
      <main>
        <h1>{translate("Willkommen bei Tarnwell")}</h1>
        {reason === "expired" && <p role="status">{translate("Bitte melde dich erneut an.")}</p>}
      </main>
    </div>
  );
}
