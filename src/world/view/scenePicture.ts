import {
  CustomToneMapping,
  HalfFloatType,
  PCFShadowMap,
  SRGBColorSpace,
  Vector3,
  WebGLRenderer,
  WebGLRenderTarget,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
} from "three";
import { Disposer } from "../../core/disposer";
import { inSlices, pageTurn } from "../../core/inSlices";
import { settleWithin } from "../../core/settleWithin";
import { sleep } from "../../core/sleep";
import type { Steps } from "../../core/steps";
import type { WeatherLighting } from "../nature/weather/records";
import { isSoftwareRenderer } from "../quality/gpuName";
import type { QualityPreset } from "../quality/preset";
import { rendererName } from "../quality/probeGraphics";
import { drawInParts, drawSingly } from "./drawSingly";
import { handfuls } from "./handfuls";
import { leaveOutEmpty } from "./leaveOutEmpty";
import { sunShafts } from "./light/sunShafts";
import type { WorldLight } from "./light/worldLight";
import { EffectChain } from "./post/effectChain";
import type { ViewQuality } from "./viewQuality";

const compileLimitMs = 30_000;
/**
 * Longest wait for the shaders of another quality. Beside a ride that goes on, waiting costs nothing, while a shader
 * that isn't ready holds up a frame.
 */
const changeLimitMs = 180_000;

/** What three.js's types leave out of the renderer's shader programs. */
interface Program {
  isReady: () => boolean;
}

function openRenderer(): WebGLRenderer {
  try {
    return new WebGLRenderer({ antialias: false, alpha: false, stencil: false, powerPreference: "high-performance" });
  } catch {
    throw new Error(
      "Dieser Browser zeigt gerade keine 3D-Grafik. Schalte in seinen Einstellungen die Grafikbeschleunigung ein. Training und Minispiele gehen auch ohne.",
    );
  }
}

/** Draws a scene into its host element, with the effects and shadows that the quality allows. */
export class ScenePicture {
  readonly renderer: WebGLRenderer;
  light: WorldLight | undefined;
  weather: Pick<WeatherLighting, "precip" | "weather"> | undefined;
  /** Whether the shaders of another quality are being prepared. */
  isChanging = false;
  readonly #owned = new Disposer();
  readonly #sunOnScreen = new Vector3();
  #chain: EffectChain | undefined;
  /**
   * The quality that the picture was last set up for. The chosen one may already differ, while its shaders are being
   * prepared.
   */
  #shown: QualityPreset | undefined;
  #isDisposed = false;
  #hasNewSize = false;
  /** Shaders that something was drawn with before the first picture. */
  readonly #drawn = new WeakSet<object>();

  constructor(
    private readonly host: HTMLElement,
    private readonly scene: Scene,
    private readonly camera: PerspectiveCamera,
    private readonly quality: ViewQuality,
  ) {
    const renderer = (this.renderer = openRenderer());
    this.#owned.defer(() => {
      renderer.dispose();
      renderer.forceContextLoss();
      renderer.domElement.remove();
    });
    spareProcessor(renderer);
    leaveOutEmpty(renderer);
    renderer.outputColorSpace = SRGBColorSpace;
    renderer.toneMapping = CustomToneMapping;
    renderer.shadowMap.type = PCFShadowMap;
    renderer.domElement.classList.add("world-canvas");
    // The renderer handles the event first, and has then forgotten all that lay on the graphics card.
    const renew = () => {
      spareProcessor(renderer);
      this.light?.renew();
    };
    renderer.domElement.addEventListener("webglcontextrestored", renew);
    // Removes the listener, since some things that outlive a ride hold on to its canvas once the graphics card was
    // lost.
    this.#owned.defer(() => renderer.domElement.removeEventListener("webglcontextrestored", renew));
    host.append(renderer.domElement);
    // A new size empties the canvas, so it waits for the next frame. Until then, the old picture is stretched.
    const resizes = new ResizeObserver(() => {
      this.#hasNewSize = true;
    });
    resizes.observe(host);
    this.#owned.defer(() => resizes.disconnect());
  }

  get hasEffects(): boolean {
    return this.#chain !== undefined;
  }
  get size(): { width: number; height: number } {
    return { width: Math.max(1, this.host.clientWidth), height: Math.max(1, this.host.clientHeight) };
  }

  resize(): void {
    if (this.#isDisposed) return;
    this.#hasNewSize = false;
    const { width, height } = this.size;
    const ratio = this.quality.pixelRatio({ width, height });
    this.renderer.setPixelRatio(ratio);
    this.renderer.setSize(width, height, false);
    this.#chain?.setSize(width, height, ratio);
    this.camera.aspect = width / height;
    this.camera.updateProjectionMatrix();
  }

  /**
   * Prepares shaders. Waits half a minute at most and never rejects: a shader that isn't ready by then is finished when
   * it is first drawn.
   */
  async compile(root: Object3D = this.scene, target = this.#chain?.target ?? null, scene = this.scene): Promise<void> {
    const { renderer, camera } = this;
    const before = renderer.getRenderTarget();
    let compiling: Promise<unknown>;
    try {
      // A shader belongs to the kind of target that it draws to.
      renderer.setRenderTarget(target);
      compiling = renderer.compileAsync(root, camera, scene);
    } catch (error) {
      compiling = Promise.reject(error as Error);
    } finally {
      renderer.setRenderTarget(before);
    }
    await settleWithin(compiling, compileLimitMs).catch((error: unknown) => {
      console.warn("Shaders", error);
    });
  }

  /** Prepares the shaders of the whole scene, while the page goes on. */
  async compileAll(): Promise<void> {
    await Promise.all(await inSlices(this.#compileSteps()));
  }

  *#compileSteps(): Steps<Promise<void>[]> {
    const compiling: Promise<void>[] = [];
    for (const some of handfuls(this.scene)) {
      if (this.#isDisposed) break;
      compiling.push(this.compile(some));
      yield;
    }
    return compiling;
  }

  /**
   * Without a graphics card, draws something with each shader before the ride: otherwise, the first picture would take
   * as long as all others of a minute. `progress` gets the share that is done.
   */
  async drawAhead(progress: (share: number) => void = () => {}): Promise<void> {
    const { renderer, scene, camera } = this;
    if (this.#chain || !isSoftwareRenderer(rendererName(renderer.getContext()))) return;
    for (const share of drawSingly(renderer, scene, camera, this.#drawn)) {
      progress(share);
      await pageTurn();
      if (this.#isDisposed) return;
    }
  }

  /**
   * In a picture with effects, draws what the camera sees before the ride, part by part: otherwise, all of it would go
   * to the graphics card with the first frame. Call it once everything stands in its place.
   */
  async drawParts(): Promise<void> {
    if (!this.#chain) return;
    const target = new WebGLRenderTarget(1, 1, { type: HalfFloatType });
    for (const _ of drawInParts(this.renderer, this.scene, this.camera, target)) {
      await pageTurn();
      if (this.#isDisposed) break;
    }
    target.dispose();
  }

  /**
   * Applies the chosen quality at once. Only for the time before the first frame: during a ride, `changeQuality`
   * prepares the shaders first.
   */
  applyQuality(): void {
    this.#apply(this.#newChain());
    this.resize();
  }

  /**
   * Changes to the chosen quality during a ride: prepares its shaders first, and resolves to true once the picture has
   * changed. Never rejects.
   */
  async changeQuality(): Promise<boolean> {
    this.isChanging = true;
    try {
      return await this.#change();
    } catch (error) {
      console.warn("The picture stays as it is", error);
      return false;
    } finally {
      this.isChanging = false;
    }
  }

  async #change(): Promise<boolean> {
    const {
      light,
      quality: { profile },
    } = this;
    const next = this.#newChain();
    const before = this.#shown ?? profile;
    try {
      light?.fit(profile);
      void this.compile(this.scene, next?.target ?? null);
    } finally {
      light?.fit(before);
      // Returns to the old shaders: materials without light would otherwise be drawn with their new ones at once, and
      // hold up the frame.
      void this.compile();
    }
    await this.#linked();
    if (this.#isDisposed) {
      next?.dispose();
      return false;
    }
    this.#apply(next);
    return true;
  }

  render(stepS: number): void {
    if (this.#hasNewSize) this.resize();
    const chain = this.#chain;
    if (!chain) {
      this.renderer.render(this.scene, this.camera);
      return;
    }
    if (this.light && this.weather) {
      const { sun, sunDir, daylight } = this.light;
      const strength = chain.shafts ? sunShafts(this.camera, sunDir, daylight, this.weather, this.#sunOnScreen) : 0;
      chain.setShafts(strength, this.#sunOnScreen.x, this.#sunOnScreen.y, sun.color, sun.intensity);
      chain.setDaylight(daylight);
    }
    chain.render(stepS);
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#chain?.dispose();
    this.#owned.dispose();
  }

  /**
   * Resolves when all shaders can be drawn with. three.js itself only checks those that each material was last drawn
   * with: in a running ride, these are still those of the old picture.
   */
  async #linked(): Promise<void> {
    const programs = () => this.renderer.info.programs as unknown as Program[];
    const asked = new Set(programs());
    // Shader programs that were freed meanwhile, or lost with the graphics card, never get ready.
    const isWaiting = () => programs().some((program) => asked.has(program) && !program.isReady());
    for (
      const endMs = performance.now() + changeLimitMs;
      !this.#isDisposed && isWaiting() && performance.now() < endMs;
    )
      await sleep(50);
  }

  #apply(chain: EffectChain | undefined): void {
    this.#shown = this.quality.profile;
    this.light?.fit(this.#shown);
    this.#chain?.dispose();
    this.#chain = chain;
    // Resizes with the next frame: now it would empty a picture that was just drawn, and the next one may take seconds.
    this.#hasNewSize = true;
  }

  #newChain(): EffectChain | undefined {
    const {
      renderer,
      scene,
      camera,
      quality: { profile },
    } = this;
    if (profile.post === "none") return undefined;
    const isDark = (this.light?.daylight ?? 1) < 0.3;
    return new EffectChain(
      renderer,
      scene,
      camera,
      profile,
      this.weather?.weather === "fog" ? 0.12 : isDark ? 0.3 : 0.22,
    );
  }
}

/** Turns off anisotropic filtering without a graphics card: ground that is sharp edge-on would take minutes. */
function spareProcessor(renderer: WebGLRenderer): void {
  if (isSoftwareRenderer(rendererName(renderer.getContext()))) renderer.capabilities.getMaxAnisotropy = () => 1;
}
