import { gpuTierFromName, isSoftwareRenderer } from "./gpuName";
import { qualityPreset } from "./preset";
import { capPixelRatio, lowerTier, tierAt, tierIndex, tierPixelBudget, type Tier } from "./tiers";

export interface DeviceInfo {
  renderer: string;
  mobile: boolean;
  cores: number;
  memoryGb: number | undefined;
  /** Milliseconds for one test draw; undefined when it wasn't measured, as without a graphics chip. */
  benchMs: number | undefined;
}

const isMeasured = (ms: number | undefined): ms is number => ms !== undefined && Number.isFinite(ms);

function benchTier(ms: number): Tier {
  return ms < 0.6 ? "ultra" : ms < 2.5 ? "high" : ms < 8 ? "medium" : "low";
}

/** Rates a machine by its weakest part. */
export function deviceTier({ renderer, mobile, cores, memoryGb = Infinity, benchMs }: DeviceInfo): Tier {
  if (isSoftwareRenderer(renderer)) return "low";
  const base: Tier =
    cores <= 2 || memoryGb <= 2
      ? "low"
      : mobile
        ? cores <= 4 || memoryGb <= 4
          ? "medium"
          : "high"
        : memoryGb <= 4
          ? "medium"
          : "ultra";
  const known = [gpuTierFromName(renderer), isMeasured(benchMs) ? benchTier(benchMs) : undefined].filter(
    (tier) => tier !== undefined,
  );
  return (known.length > 0 ? known : [mobile ? ("medium" as const) : ("high" as const)]).reduce(lowerTier, base);
}

/** Lowers a tier until the graphics chip can draw it on a screen of this size. */
export function fitTierToScreen(
  tier: Tier,
  benchMs: number | undefined,
  width: number,
  height: number,
  devicePixelRatio: number,
  mobile: boolean,
): Tier {
  if (!isMeasured(benchMs) || !(width > 0) || !(height > 0)) return tier;
  for (let i = tierIndex(tier); i >= 1; i--) {
    const { pixelRatioMax } = qualityPreset(tierAt(i), mobile);
    const ratio = capPixelRatio(
      pixelRatioMax <= 1 ? 1 : Math.min(devicePixelRatio, pixelRatioMax),
      width,
      height,
      tierPixelBudget[tierAt(i)],
    );
    const megapixels = (width * height * ratio ** 2) / 1e6;
    if (tierIndex(benchTier((benchMs * Math.max(megapixels, 2)) / 2)) >= i) return tierAt(i);
  }
  return "low";
}
