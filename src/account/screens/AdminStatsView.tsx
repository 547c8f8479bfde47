import { translate, translateFormat } from "../../i18n/translate";
import type { AdminStats, RideCounts } from "../client/adminStats";
import { gradeServerHealth } from "../client/serverHealth";
import { bytesText, healthSummaryText, percentText, uptimeText, usedText } from "./adminTexts";
import { AdminBigNumber, AdminRows, AdminTile, HealthMeter, UserCountsTable } from "./adminTiles";

export function AdminStatsView({ stats: { konten, fahrten, server } }: { stats: AdminStats }) {
  const health = gradeServerHealth(server);
  return (
    <>
      <p className={`admin-overall ${health.overall}`} role="status">
        <span className="dot" />
        {translate(healthSummaryText[health.overall])}
      </p>
      <div className="admin-tiles">
        <AdminTile id="admin-users" title={translate("Nutzer")}>
          <AdminBigNumber value={konten.total} label={translate("Konten")} />
          <UserCountsTable counts={konten} />
          <AdminRows rows={[[translate("E-Mail bestätigt"), konten.verified]]} />
        </AdminTile>
        <AdminTile id="admin-live" title={translate("Live")}>
          {fahrten ? <LiveRides rides={fahrten} /> : <p className="note">{translate("Keine Live-Daten")}</p>}
          <h4>{translate("Angemeldete Geräte")}</h4>
          <AdminRows
            rows={[
              ["Web", konten.sessions.web],
              ["Android", konten.sessions.android],
              ["Windows", konten.sessions.windows],
            ]}
          />
        </AdminTile>
        <AdminTile id="admin-server" title={translate("Server")}>
          <HealthMeter
            label={translate("Auslastung")}
            grade={health.load}
            detail={translateFormat("{n} Kerne, 15 Min.: {p}", {
              n: server.cpus,
              p: percentText(server.load[2] / server.cpus),
            })}
          />
          <HealthMeter label={translate("Arbeitsspeicher")} grade={health.memory} detail={usedText(server.mem)} />
          {health.disk && server.disk && (
            <HealthMeter label={translate("Speicherplatz")} grade={health.disk} detail={usedText(server.disk)} />
          )}
          <AdminRows
            rows={[
              [translate("Laufzeit Server"), uptimeText(server.uptimeS)],
              [translate("Laufzeit Dienst"), uptimeText(server.process.uptimeS)],
              [translate("Speicher Dienst"), bytesText(server.process.rss)],
            ]}
          />
        </AdminTile>
      </div>
    </>
  );
}

const LiveRides = ({ rides: { clients, rooms, events, groupRides } }: { rides: RideCounts }) => (
  <>
    <AdminBigNumber value={clients} label={translate("Fahrer online")} />
    <AdminRows
      rows={[
        [translate("Räume"), rooms],
        [translate("Ausfahrten"), events],
        ...(groupRides === null ? [] : [[translate("Gruppenfahrten"), groupRides] as const]),
      ]}
    />
  </>
);
