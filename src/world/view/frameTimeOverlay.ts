import type { WebGLRenderer } from "three";

export interface OverlayInfo {
  tier: string;
  scale: number;
  pixelRatio: number;
  sections: number;
  bikes: string | undefined;
}

const capacity = 120;
const textEveryMs = 250;

export function frameTimeLines(timesMs: readonly number[]): { meanMs: number; p95Ms: number; fps: number } {
  const sorted = timesMs.toSorted((a, b) => a - b);
  const meanMs = sorted.reduce((sum, ms) => sum + ms, 0) / Math.max(1, sorted.length);
  return {
    meanMs,
    p95Ms: sorted[Math.min(sorted.length - 1, Math.floor(0.95 * sorted.length))] ?? 0,
    fps: 1000 / Math.max(1, meanMs),
  };
}

/** Frame times and what the graphics card holds, over the picture: F3, for developers only. */
export class FrameTimeOverlay {
  #element: HTMLElement | undefined;
  #times: number[] = [];
  #next = 0;
  #lastTextMs = -Infinity;
  readonly #stopKeys: () => void;

  constructor(
    private readonly host: HTMLElement,
    enabled: boolean,
  ) {
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== "F3") return;
      event.preventDefault();
      this.toggle();
    };
    if (enabled) addEventListener("keydown", onKey);
    this.#stopKeys = () => removeEventListener("keydown", onKey);
  }

  get shown(): boolean {
    return this.#element !== undefined;
  }

  toggle(): void {
    if (this.#element) {
      this.#element.remove();
      this.#element = undefined;
      return;
    }
    const element = document.createElement("pre");
    element.ariaHidden = "true";
    element.style.cssText =
      "position:absolute;left:8px;top:8px;z-index:5;margin:0;padding:6px 8px;border-radius:6px;background:#000a;color:#fff;font:11px/1.4 monospace;pointer-events:none;white-space:pre";
    this.#element = this.host.appendChild(element);
  }

  begin(renderer: WebGLRenderer, stepS: number): void {
    this.#times[this.#next] = stepS * 1000;
    this.#next = (this.#next + 1) % capacity;
    // Counts all passes of a frame while somebody looks.
    renderer.info.autoReset = !this.shown;
    if (this.shown) renderer.info.reset();
  }

  end(renderer: WebGLRenderer, { tier, scale, pixelRatio, sections, bikes }: OverlayInfo): void {
    const nowMs = performance.now();
    if (!this.#element || nowMs - this.#lastTextMs < textEveryMs) return;
    this.#lastTextMs = nowMs;
    const { meanMs, p95Ms, fps } = frameTimeLines(this.#times);
    const { render, memory } = renderer.info;
    const heap = (performance as Performance & { memory?: { usedJSHeapSize: number } }).memory?.usedJSHeapSize;
    const { width, height } = renderer.domElement;
    this.#element.textContent = [
      `${meanMs.toFixed(1)} ms  p95 ${p95Ms.toFixed(1)}  ${fps.toFixed(0)} fps`,
      `draw ${render.calls}  tri ${(render.triangles / 1000).toFixed(0)}k`,
      `geo ${memory.geometries}  tex ${memory.textures}${heap ? `  heap ${(heap / 1048576).toFixed(0)} MB` : ""}`,
      `${tier}  scale ${scale.toFixed(2)}  dpr ${pixelRatio.toFixed(2)}  ${width}x${height}`,
      `sections ${sections}`,
      ...(bikes ? [bikes] : []),
    ].join("\n");
  }

  dispose(): void {
    this.#stopKeys();
    this.#element?.remove();
    this.#element = undefined;
  }
}
