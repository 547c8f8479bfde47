import type { PropsWithChildren } from "react";
import { translate } from "../../i18n/translate";

interface Props {
  label: string;
  /** Whether the service, which the line's button needs, is out of reach. */
  isOffline?: boolean;
}

export const AccountLine = ({ label, isOffline, children }: PropsWithChildren<Props>) => (
  <div className="row">
    <span className="account-label">
      {label}
      {isOffline && <OfflineNote />}
    </span>
    {children}
  </div>
);

export const OfflineNote = () => <span className="note">{translate("Nur mit Verbindung")}</span>;
