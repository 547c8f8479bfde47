import { clamp } from "../../../core/numbers";
import type { QualityLevel } from "../../quality/tiers";
import { isMorningSeaFog } from "./lightingFor";
import type { ParticleCounts, WeatherLighting } from "./records";

/** Most particles of each kind, by quality. */
export const particleBudgets: Readonly<Record<QualityLevel, Readonly<ParticleCounts>>> = {
  0: { rain: 1400, snow: 900, leaves: 40, motes: 120, birds: 14, puffs: 16 },
  1: { rain: 2800, snow: 1800, leaves: 90, motes: 260, birds: 28, puffs: 32 },
  2: { rain: 5000, snow: 3200, leaves: 180, motes: 500, birds: 48, puffs: 56 },
};

export function particleCountsFor(light: WeatherLighting, quality: QualityLevel): ParticleCounts {
  const { precip, precipAmount, leaves, wind, motes, birds, cloudStyle } = light;
  const count = (kind: keyof ParticleCounts, share: number) =>
    Math.round(particleBudgets[quality][kind] * clamp(share, 0, 1));
  return {
    rain: count("rain", precip === "rain" ? precipAmount : 0),
    snow: count("snow", precip === "snow" ? precipAmount : 0),
    leaves: count("leaves", leaves * (0.35 + wind)),
    motes: count("motes", motes),
    birds: count("birds", birds),
    puffs: count("puffs", cloudStyle === "none" ? 0 : isMorningSeaFog(light) ? 0.45 : 1),
  };
}
