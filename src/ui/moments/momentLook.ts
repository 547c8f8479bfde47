import type { FeedbackKind, RideMoment } from "../../core/feedback/rideMoment";

export type MomentTone = "good" | "bad" | "gold" | "plain" | "accent" | "teal" | "violet";
export type GlyphName =
  | "bolt"
  | "peak"
  | "watch"
  | "bell"
  | "ghost"
  | "spark"
  | "fork"
  | "wind"
  | "pass"
  | "ring"
  | "levelUp"
  | "medal"
  | "check";

const looks: Readonly<Record<FeedbackKind, readonly [MomentTone, GlyphName]>> = {
  sprint: ["good", "bolt"],
  kom: ["bad", "peak"],
  segBest: ["gold", "watch"],
  best: ["gold", "watch"],
  lapRecord: ["gold", "watch"],
  lap: ["plain", "watch"],
  lastLap: ["accent", "bell"],
  ahead: ["teal", "ghost"],
  egg: ["violet", "spark"],
  fork: ["accent", "fork"],
  draft: ["teal", "wind"],
  overtake: ["accent", "pass"],
  points: ["teal", "ring"],
  level: ["gold", "levelUp"],
  badge: ["gold", "medal"],
  interval: ["good", "check"],
  checkpoint: ["teal", "ring"],
};

export const chipColour = (kind: FeedbackKind): MomentTone => looks[kind][0];

export function momentGlyph({ kind, mark }: Pick<RideMoment, "kind" | "mark">): GlyphName {
  return kind === "segBest" && mark ? looks[mark][1] : looks[kind][1];
}

/**
 * Splits a moment's second line at each " · ". A time among the parts is what riders look for, so it is shown apart.
 * The rest may only break between parts.
 */
export function splitSub(sub: string): { time: string; rest: string } {
  const parts = sub.split(/\s· /);
  const time = parts.find((part) => /^\d+(:\d\d)+/.test(part)) ?? "";
  return {
    time,
    rest: parts
      .filter((part) => part !== time)
      .map((part) => part.replaceAll(" ", "\u00a0"))
      .join("\u00a0· "),
  };
}
