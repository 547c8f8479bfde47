import type { ReactNode } from "react";
import { translate } from "../i18n/translate";

interface Props { title: string; onBack?: () => void; right?: ReactNode }

/** Stays at the top while the screen scrolls. Focus navigation tells screens apart by its title. */
export function TopBar({ title, onBack, right }: Props) {
  return (
    <header className="topbar">
      {onBack && (
        <button type="button" className="btn ghost icon topbar-back" aria-label={translate("Zurück")} onClick={() => onBack()}>
          <svg viewBox="0 0 24 24" aria-hidden="true"><path d="M15 5l-7 7 7 7" /></svg>
        </button>
      )}
      <div className="title">{title}</div>
      {right}
    </header>
  );
}
