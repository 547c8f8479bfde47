import { translate, type TextKey } from "../i18n/translate";
import { AppBackdrop } from "../ui/AppBackdrop";
import { EmptyState } from "../ui/EmptyState";
import { TopBar } from "../ui/TopBar";

interface Props { title: TextKey; onExit: () => void }

/** Holds the place of a screen that nobody has built yet. */
export function UnfinishedScreen({ title, onExit }: Props) {
  return (
    <main className="app unfinished">
      <AppBackdrop />
      <TopBar title={translate(title)} onBack={onExit} />
      <EmptyState picture="gruppen/leer" alt="" title={translate("Dieser Bereich ist noch nicht fertig.")} />
    </main>
  );
}
