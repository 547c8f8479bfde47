import type { RideMoment } from "../../core/feedback/rideMoment";

/** Moments to look at, each with the longest texts that it can have. */
export const sampleMoments = {
  climb: {
    kind: "kom",
    title: "Bergwertung",
    sub: "18:42,6\u00a0· +12,4 s zur Bestzeit\u00a0· Platz 3 von 9",
    pts: 20,
    mark: "kom",
  },
  sprintBest: {
    kind: "segBest",
    title: "Neue Bestzeit!",
    sub: "Sprintwertung\u00a0· 0:38,2\u00a0· -1,4 s\u00a0· Platz 1 von 9",
    pts: 45,
    mark: "sprint",
  },
  best: { kind: "best", title: "Neue Bestzeit!", sub: "1:12:08" },
  lapRecord: { kind: "lapRecord", title: "Rundenrekord!", sub: "24:07\u00a0· -3,6 s" },
  level: { kind: "level", title: "Level 12 erreicht!", sub: "" },
  lastLap: { kind: "lastLap", title: "Letzte Runde", sub: "" },
  egg: { kind: "egg", title: "Überraschung entdeckt!", sub: "12 von 30" },
  ahead: { kind: "ahead", title: "Vor der Bestzeit!", sub: "2,3 s schneller" },
  fork: { kind: "fork", title: "Abzweig gewählt", sub: "Uferweg\u00a0· Runde: 12,4 km" },
  badge: { kind: "badge", title: "Neues Abzeichen", sub: "Bergziege", pts: 50 },
  draft: { kind: "draft", title: "Im Windschatten", sub: "Spart Kraft" },
  overtake: { kind: "overtake", title: "Überholt!", sub: "Lena, Mara +1" },
  lap: { kind: "lap", title: "Runde 2", sub: "24:19" },
  points: { kind: "points", title: "Checkpoint", sub: "", pts: 1 },
} satisfies Readonly<Record<string, Omit<RideMoment, "id">>>;
