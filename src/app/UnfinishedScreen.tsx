import { translate, type TextKey } from "../i18n/translate";
import { AppBackdrop } from "../ui/AppBackdrop";
import { TopBar } from "../ui/TopBar";

interface Props { title: TextKey; onExit: () => void }

/** Holds the place of a screen that nobody has built yet. */
export function UnfinishedScreen({ title, onExit }: Props) {
  return (
    <main className="app unfinished">
      <AppBackdrop />
      <TopBar title={translate(title)} onBack={onExit} />
      <p>{translate("Dieser Bereich ist noch nicht fertig.")}</p>
    </main>
  );
}
