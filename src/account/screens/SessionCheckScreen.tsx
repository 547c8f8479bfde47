import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import "./signIn.css";

export function SessionCheckScreen() {
  return (
    <div className="app session-check">
      <AppBackdrop />
      <main className="night" aria-busy="true">
        <p role="status">{translate("Anmeldung wird geprüft ...")}</p>
      </main>
    </div>
  );
}
