import { formatDate } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { Dialog } from "../../ui/Dialog";
import { AdminStatsView } from "./AdminStatsView";
import { useAdminStats } from "./useAdminStats";

/** Users, riders and the server's health, for administrators. */
export function AdminDashboard({ onClose }: { onClose: () => void }) {
  const { stats, error, isLoading, load } = useAdminStats();
  return (
    <Dialog
      title={translate("Verwaltung")}
      className="admin"
      onClose={onClose}
      aside={
        <>
          <p className="note" aria-live="polite">
            {stats
              ? translateFormat("Stand {zeit}", {
                  zeit: formatDate(stats.at, { hour: "2-digit", minute: "2-digit", second: "2-digit" }),
                })
              : isLoading && translate("Wird geladen ...")}
          </p>
          {/* A disabled button would lose the focus with every load. */}
          <button
            type="button"
            className="btn"
            data-autofocus=""
            aria-disabled={isLoading}
            aria-busy={isLoading}
            onClick={load}
          >
            {translate("Aktualisieren")}
          </button>
          <button type="button" className="btn primary" onClick={onClose}>
            {translate("Schließen")}
          </button>
        </>
      }
    >
      {error && (
        <p className="form-message warn" role="alert">
          {translate(error)}
        </p>
      )}
      {stats && <AdminStatsView stats={stats} />}
    </Dialog>
  );
}
