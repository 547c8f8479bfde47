import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";

export function SessionCheckScreen() {
  return (
    <div className="app">
      <AppBackdrop />
      <main aria-busy="true"><p role="status">{translate("Anmeldung wird geprüft ...")}</p></main>
    </div>
  );
}
