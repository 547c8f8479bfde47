import type { ReactNode } from "react";
import { translate } from "../i18n/translate";
import { usePageTitle } from "./usePageTitle";
import { useTitleFocus } from "./useTitleFocus";

interface Props {
  title: string;
  onBack?: () => void;
  /**
   * Puts the first focus on the back button. For screens that begin with a long text: focus on something further down
   * would scroll it away.
   */
  startsOnBack?: boolean;
  right?: ReactNode;
}

/** Stays at the top while the screen scrolls. Focus navigation tells screens apart by its title. */
export function TopBar({ title, onBack, startsOnBack, right }: Props) {
  usePageTitle(title);
  const heading = useTitleFocus(title);
  return (
    <header className="topbar">
      {onBack && (
        <button
          type="button"
          className="btn ghost icon topbar-back"
          aria-label={translate("Zurück")}
          data-autofocus={startsOnBack || undefined}
          onClick={() => onBack()}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M15 5l-7 7 7 7" />
          </svg>
        </button>
      )}
      <h1 ref={heading} className="title" tabIndex={-1}>
        {title}
      </h1>
      {right}
    </header>
  );
}
