import type { GraphicsMode } from "../../core/settings";
import { detectQuality, isMobileDevice } from "../quality/detectQuality";
import { fitTierToScreen } from "../quality/deviceTier";
import { isSoftwareRenderer } from "../quality/gpuName";
import { type QualityPreset, qualityPreset, setCurrentQuality } from "../quality/preset";
import { RenderScaler } from "../quality/renderScaler";
import {
  capPixelRatio,
  type QualityLevel,
  resolveTier,
  type Tier,
  tierAt,
  tierIndex,
  tierOfQualityLevel,
  tierPixelBudget,
  tierSteps,
} from "../quality/tiers";

interface Size {
  width: number;
  height: number;
}

/**
 * How much a view may draw. It follows the frame time, up to what the rider's graphics setting or the machine allows.
 */
export class ViewQuality {
  tier: Tier;
  profile: QualityPreset;
  readonly isMobile = isMobileDevice();
  /** Seconds between the last two frames, without the time for which the page stood still. */
  frameS = 0;
  #time = 0;
  #highest: Tier;

  /**
   * With `isAuto`, nobody chose a quality for this ride. Then the setting `graphics` decides, or if that is automatic,
   * the machine.
   */
  constructor(
    private readonly level: QualityLevel,
    private isAuto: boolean,
    private readonly graphics: GraphicsMode,
    readonly scaler = new RenderScaler(),
  ) {
    this.tier = this.#highest = tierOfQualityLevel(level);
    this.profile = this.#use(this.tier);
  }

  /** Chooses the quality, before a world is built. */
  choose({ width, height }: Size): void {
    const isFree = this.isAuto && this.graphics === "auto";
    let detected = this.tier;
    let isSlow = false;
    if (isFree) {
      const {
        tier,
        device: { benchMs, renderer },
      } = detectQuality(true);
      detected = fitTierToScreen(tier, benchMs, width, height, devicePixelRatio || 1, this.isMobile);
      isSlow = isSoftwareRenderer(renderer);
    }
    this.#use(resolveTier(this.isAuto ? "auto" : this.level, this.graphics, detected));
    // Without a graphics card, the scaler would come to this anyway, half a minute later.
    if (isSlow) this.scaler.scale = this.scaler.minScale;
    this.#highest = this.tier;
    this.isAuto = isFree;
  }

  /**
   * Follows the frame time; call it with every frame. `time` is the ride's own clock, which moves on by several steps
   * in a slow frame. Returns what has to change in the picture. Until the last change `isShown`, nothing else changes,
   * since it can't have helped yet: preparing it may take many seconds.
   */
  watch(time: number, isShown: boolean): "size" | "tier" | undefined {
    this.frameS = time - this.#time;
    this.#time = time;
    if (!isShown) return undefined;
    const { canDown, canUp } = tierSteps(this.tier, this.#highest);
    const action = this.scaler.push(this.frameS, time, canDown, canUp);
    if (action?.kind === "tier") this.#use(tierAt(tierIndex(this.tier) + action.step));
    return action && (action.kind === "tier" ? "tier" : "size");
  }

  pixelRatio({ width, height }: Size): number {
    const { pixelRatioMax } = this.profile;
    let ratio = pixelRatioMax <= 1 ? 1 : Math.min(devicePixelRatio || 1, pixelRatioMax);
    if (this.isAuto) ratio = capPixelRatio(ratio, width, height, tierPixelBudget[this.tier]);
    return Math.max(0.5, ratio * this.scaler.scale);
  }

  #use(tier: Tier): QualityPreset {
    this.tier = tier;
    this.profile = qualityPreset(tier, this.isMobile);
    setCurrentQuality(this.profile);
    this.scaler.minScale = this.profile.minRenderScale;
    this.scaler.scale = Math.max(this.scaler.scale, this.scaler.minScale);
    return this.profile;
  }
}
