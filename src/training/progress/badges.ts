import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { ProgressStats } from "./progressStats";

export type BadgeIconName =
  | "star"
  | "flag"
  | "map"
  | "marks"
  | "clock"
  | "trophy"
  | "jersey"
  | "group"
  | "race"
  | "gauge"
  | "pulse"
  | "road"
  | "peak";

export interface Badge {
  id: string;
  icon: BadgeIconName;
  tier: 1 | 2 | 3;
  /** Name in the current language, like `desc`. */
  name: () => string;
  desc: () => string;
  goal: (stats: ProgressStats) => [current: number, target: number];
}

function badge(
  id: string,
  icon: BadgeIconName,
  tier: Badge["tier"],
  name: TextKey,
  desc: TextKey,
  value: (stats: ProgressStats) => number,
  target = 1,
): Badge {
  return {
    id,
    icon,
    tier,
    name: () => translate(name),
    desc: () => translate(desc),
    goal: (stats) => [Math.min(target, value(stats)), target],
  };
}

function distanceBadge(id: string, n: number, tier: Badge["tier"]): Badge {
  return {
    id,
    icon: "road",
    tier,
    name: () => translateFormat("{n} Kilometer", { n: formatNumber(n) }),
    desc: () => translateFormat("Insgesamt {n} km gefahren.", { n: formatNumber(n) }),
    goal: ({ distM }) => [Math.min(n, Math.floor(distM / 1000)), n],
  };
}

function climbBadge(id: string, n: number, tier: Badge["tier"]): Badge {
  return {
    id,
    icon: "peak",
    tier,
    name: () => translateFormat("{n} Höhenmeter", { n: formatNumber(n) }),
    desc: () => translateFormat("Insgesamt {n} Höhenmeter geklettert.", { n: formatNumber(n) }),
    goal: ({ ascentM }) => [Math.min(n, Math.floor(ascentM)), n],
  };
}

/** All badges, in the order in which they are shown. */
export const badgeCatalog: readonly Badge[] = [
  badge("first-ride", "star", 1, "Erste Fahrt", "Die erste Fahrt gespeichert.", (stats) => stats.rides),
  badge(
    "route-done",
    "flag",
    1,
    "Angekommen",
    "Eine Strecke der Radwelt bis ins Ziel gefahren.",
    (stats) => stats.routesDone,
  ),
  badge(
    "routes-5",
    "map",
    2,
    "Weltenbummler",
    "Fünf verschiedene Strecken bis ins Ziel gefahren.",
    (stats) => stats.routesDone,
    5,
  ),
  badge(
    "all-marks",
    "marks",
    2,
    "Alle Wertungen",
    "Auf einer Strecke jede Wertung gefahren.",
    (stats) => stats.routesAllMarks,
  ),
  badge(
    "seg-best",
    "clock",
    1,
    "Schneller als zuvor",
    "Eigene Bestzeit in einer Wertung verbessert.",
    (stats) => stats.segImproved,
  ),
  badge(
    "route-best",
    "trophy",
    2,
    "Rekordfahrt",
    "Eigene Bestzeit auf einer Strecke verbessert.",
    (stats) => stats.routeBests,
  ),
  badge(
    "jersey",
    "jersey",
    2,
    "Trikotträger",
    "Mit dem Trikot einer Wertung ins Ziel gekommen.",
    (stats) => stats.jerseys,
  ),
  badge("group", "group", 1, "Erste Gruppenfahrt", "Zusammen mit anderen gefahren.", (stats) => stats.groups),
  badge("race", "race", 2, "Erstes Rennen", "Ein Rennen bis ins Ziel gefahren.", (stats) => stats.races),
  badge("ftp-test", "gauge", 1, "Leistung gemessen", "Einen FTP-Test gemacht.", (stats) => stats.ftpTests),
  badge("workout", "pulse", 1, "Erstes Workout", "Ein Workout vollständig gefahren.", (stats) => stats.workouts),
  badge(
    "workouts-10",
    "pulse",
    2,
    "Zehn Workouts",
    "Zehn Workouts vollständig gefahren.",
    (stats) => stats.workouts,
    10,
  ),
  distanceBadge("km-100", 100, 1),
  distanceBadge("km-500", 500, 2),
  distanceBadge("km-1000", 1000, 2),
  distanceBadge("km-5000", 5000, 3),
  climbBadge("hm-1000", 1000, 1),
  climbBadge("hm-5000", 5000, 2),
  climbBadge("hm-8848", 8848, 2),
  climbBadge("hm-25000", 25_000, 3),
];

export function badgeEarned({ goal }: Badge, stats: ProgressStats): boolean {
  const [current, target] = goal(stats);
  return current >= target;
}

/** Returns the badges that these numbers earn and the rider doesn't hold yet. */
export function newBadges(stats: ProgressStats, held: Readonly<Record<string, unknown>>): Badge[] {
  return badgeCatalog.filter((each) => !Object.hasOwn(held, each.id) && badgeEarned(each, stats));
}
