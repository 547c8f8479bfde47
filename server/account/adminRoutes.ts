import { cpus, freemem, loadavg, totalmem, uptime } from "node:os";
import type { AccountCounts, AdminStats, RideCounts, ServerFigures } from "../../src/account/client/adminStats";
import { paths, type ClientKind } from "../../src/account/client/protocol";
import type { Route } from "../http/route";
import type { Database } from "../storage/database";
import { diskSpace } from "../storage/diskSpace";
import { userOf } from "./accounts";
import { refused } from "./input";
import type { AccountService } from "./service";
import { sessionMs } from "./sessions";

const dayMs = 24 * 3_600_000;

/** The service's figures, for administrators only. `rides` gives those of the group rides. */
export function adminRoutes(
  service: AccountService,
  { dataFolder, rides }: { dataFolder: string; rides: () => Promise<RideCounts | null> },
): readonly Route[] {
  const { database, now, riderRoute } = service;
  const countAccounts = accountCounter(database);
  return [
    riderRoute({
      method: "GET",
      path: paths.adminStats,
      async handle(_, { account }) {
        if (!userOf(account, service).admin) return refused("not_found");
        const stats: AdminStats = {
          at: now(),
          konten: countAccounts(now()),
          fahrten: await rides(),
          server: await serverFigures(dataFolder),
        };
        return { status: 200, body: stats };
      },
    }),
  ];
}

function accountCounter(database: Database): (now: number) => AccountCounts {
  const totals = database.prepare<{ total: number; verified: number; strava: number }>(
    "SELECT count(*) AS total, total(verified) AS verified, (SELECT count(*) FROM stravaLinks) AS strava FROM accounts",
  );
  const since = database.prepare<{ created: number; active: number }>(
    "SELECT total(createdAt > ?1) AS created, total(activeAt > ?1) AS active FROM accounts",
  );
  const devices = database.prepare<{ client: ClientKind; count: number }>(
    "SELECT client, count(*) AS count FROM sessions WHERE usedAt > ? GROUP BY client",
  );
  return (now) => {
    const [d1, d7, d30] = [1, 7, 30].map((days) => since.get(now - days * dayMs) ?? { created: 0, active: 0 });
    return {
      ...(totals.get() ?? { total: 0, verified: 0, strava: 0 }),
      new: { d1: d1.created, d7: d7.created, d30: d30.created },
      active: { d1: d1.active, d7: d7.active, d30: d30.active },
      sessions: {
        web: 0,
        android: 0,
        windows: 0,
        ...Object.fromEntries(devices.all(now - sessionMs).map(({ client, count }) => [client, count])),
      },
    };
  };
}

async function serverFigures(dataFolder: string): Promise<ServerFigures> {
  const [m1, m5, m15] = loadavg();
  const { rss, heapUsed } = process.memoryUsage();
  return {
    load: [m1, m5, m15],
    // Some phones hide their processors.
    cpus: Math.max(1, cpus().length),
    mem: { total: totalmem(), free: freemem() },
    process: { rss, heapUsed, uptimeS: process.uptime() },
    uptimeS: uptime(),
    disk: await diskSpace(dataFolder),
    node: process.version,
  };
}
