import type { FxLevel } from "./fxLevel";
import { feedbackKinds, type MomentTier, type RideMoment } from "./rideMoment";

export interface FeedbackStyle {
  /** How large the moment is shown; null when it isn't. */
  tier: MomentTier | null;
  /** How strongly the world celebrates, from 0 to 1. */
  world: number;
  vibMs: number;
  /** The whole screen lights up. */
  flash: boolean;
  /** 1 when the camera is jolted. */
  kick: 0 | 1;
}

const quiet: Readonly<FeedbackStyle> = { tier: null, world: 0, vibMs: 0, flash: false, kick: 0 };
const calmWorld = 0.45;
const calmVibMs = 250;
/** Strength of the world's effects at each quality level. */
const worldShares = [0.55, 0.8, 1] as const;

export function feedbackStyle(
  { kind, tier: ownTier }: Pick<RideMoment, "kind" | "tier">,
  level: FxLevel,
  quality: 0 | 1 | 2,
  reducedMotion = false,
): FeedbackStyle {
  if (level === "off") return quiet;
  const { tier: usual, vibMs: usualMs } = feedbackKinds[kind];
  const tier = ownTier ?? usual;
  const isBig = tier === 2;
  // No vibration for a moment that is only shown as a hint although its kind is usually larger.
  const vibMs = tier === 0 && usual > 0 ? 0 : usualMs;
  const world = worldShares[quality];
  if (level === "calm")
    return {
      tier: isBig ? 1 : tier,
      world: calmWorld * world,
      vibMs: isBig ? Math.min(calmVibMs, vibMs) : 0,
      flash: false,
      kick: 0,
    };
  const strikes = isBig && !reducedMotion;
  return { tier, world, vibMs, flash: strikes, kick: strikes ? 1 : 0 };
}
