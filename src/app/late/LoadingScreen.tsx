import { AppBackdrop } from "../../ui/AppBackdrop";
import { TopBar } from "../../ui/TopBar";
import "./late.css";

/** Quiet shapes where the screen's contents will stand. */
export const LoadingScreen = ({ title, onExit }: { title: string; onExit: () => void }) => (
  <main className="app loading" aria-busy="true">
    <AppBackdrop />
    <TopBar title={title} onBack={onExit} />
    <div className="loading-shapes" aria-hidden="true">
      <i />
      <i />
      <i />
      <i />
      <i />
    </div>
  </main>
);
