import { parseJson } from "../../core/json";
import { storageGet, storageSet } from "../../core/storage";
import { deviceTier, type DeviceInfo } from "./deviceTier";
import { probeGraphics, type GraphicsProbe } from "./probeGraphics";
import { qualityLevelOfTier, tierIndex, type QualityLevel, type Tier } from "./tiers";

export interface Detection {
  tier: Tier;
  device: DeviceInfo;
}

const key = "tarnwell.quality.detect.v1";

export function isMobileDevice(): boolean {
  return typeof navigator !== "undefined" && /Android|iPhone|iPad|Mobile/i.test(navigator.userAgent ?? "");
}

function deviceInfo({ renderer, benchMs }: GraphicsProbe): DeviceInfo {
  const { hardwareConcurrency, deviceMemory } = (typeof navigator === "undefined" ? {} : navigator) as Partial<
    Navigator & { deviceMemory: number }
  >;
  return {
    renderer,
    benchMs,
    mobile: isMobileDevice(),
    cores: hardwareConcurrency || 4,
    memoryGb: typeof deviceMemory === "number" ? deviceMemory : undefined,
  };
}

function readCache(): { tier: Tier; renderer: string; benchMs: number | undefined } | undefined {
  const { tier, renderer, benchMs } = (parseJson(storageGet(key)) ?? {}) as Record<string, unknown>;
  if (typeof tier !== "string" || tierIndex(tier) < 0 || typeof renderer !== "string") return undefined;
  return { tier: tier as Tier, renderer, benchMs: typeof benchMs === "number" ? benchMs : undefined };
}

/**
 * Finds out what this machine can draw. The benchmark runs again only with another graphics chip, or if it gave no
 * result.
 */
export function detectQuality(withBenchmark: boolean): Detection {
  const cache = readCache();
  let probe = probeGraphics(withBenchmark && !cache);
  if (cache && cache.renderer === probe.renderer && (cache.benchMs !== undefined || !withBenchmark)) {
    return { tier: cache.tier, device: deviceInfo({ ...probe, benchMs: cache.benchMs }) };
  }
  if (withBenchmark && probe.benchMs === undefined) probe = probeGraphics(true);
  const device = deviceInfo(probe);
  const tier = deviceTier(device);
  if (withBenchmark)
    storageSet(key, JSON.stringify({ tier, renderer: device.renderer, benchMs: device.benchMs ?? null }));
  return { tier, device };
}

export function autoQualityTier(): QualityLevel {
  return qualityLevelOfTier(detectQuality(false).tier);
}
