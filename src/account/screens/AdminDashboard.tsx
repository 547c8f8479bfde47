import { useEffect, useRef } from "react";
import { formatDate } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { AdminStatsView } from "./AdminStatsView";
import { useAdminStats } from "./useAdminStats";
import { useBackToClose } from "../../ui/useBackToClose";

/** Users, riders and the server's health, for administrators. */
export function AdminDashboard({ onClose }: { onClose: () => void }) {
  const { stats, error, isLoading, load } = useAdminStats();
  const refresh = useRef<HTMLButtonElement>(null);
  useBackToClose(onClose);
  useEffect(() => refresh.current?.focus(), []);
  return (
    <div className="dialog-bg" role="dialog" aria-modal="true" aria-labelledby="admin-title" data-nav-trap="">
      <div className="dialog admin">
        <header className="admin-head">
          <h2 id="admin-title">{translate("Verwaltung")}</h2>
          <p className="note" aria-live="polite">
            {stats ? translateFormat("Stand {zeit}", { zeit: formatDate(stats.at, { hour: "2-digit", minute: "2-digit", second: "2-digit" }) })
              : isLoading && translate("Wird geladen ...")}
          </p>
          {/* A disabled button would lose the focus with every load. */}
          <button ref={refresh} type="button" className="btn" data-autofocus="" aria-disabled={isLoading} aria-busy={isLoading} onClick={load}>{translate("Aktualisieren")}</button>
          <button type="button" className="btn primary" onClick={onClose}>{translate("Schließen")}</button>
        </header>
        {error && <p className="form-message warn" role="alert">{translate(error)}</p>}
        {stats && <AdminStatsView stats={stats} />}
      </div>
    </div>
  );
}
