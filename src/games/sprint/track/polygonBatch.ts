import type { Ctx } from "../../kit/paint";
import type { ScreenPoint } from "./camera";

/** Polygons of one colour: how many corners each has, and all of them in a row. */
class Layer {
  corners = new Float32Array(1024);
  cornerCount = 0;
  sizes = new Uint8Array(256);
  polygonCount = 0;

  constructor(readonly colour: string) {}
}

/** Corners, one after the other: x and y. Heights are counted upwards. */
export type Outline = readonly number[];

/**
 * Collects small things that are far away and draws all of one colour in one fill. Flush it before something is drawn
 * over them.
 */
export class PolygonBatch {
  readonly #layers: Layer[] = [];
  readonly #byColour = new Map<string, Layer>();
  #left = Infinity;
  #top = Infinity;
  #right = -Infinity;
  #bottom = -Infinity;

  /** `place.k` is the size of one unit of the outline. */
  add(colour: string, outline: Outline, place: ScreenPoint): void {
    const layer = this.#byColour.get(colour) ?? this.#addLayer(colour);
    if (2 * layer.cornerCount + outline.length > layer.corners.length)
      layer.corners = grown(layer.corners, new Float32Array(2 * layer.corners.length));
    if (layer.polygonCount === layer.sizes.length)
      layer.sizes = grown(layer.sizes, new Uint8Array(2 * layer.sizes.length));
    const { corners } = layer;
    let at = 2 * layer.cornerCount;
    for (let i = 0; i < outline.length; i += 2) {
      const x = place.x + outline[i] * place.k;
      const y = place.y - outline[i + 1] * place.k;
      corners[at++] = x;
      corners[at++] = y;
      if (x < this.#left) this.#left = x;
      if (x > this.#right) this.#right = x;
      if (y < this.#top) this.#top = y;
      if (y > this.#bottom) this.#bottom = y;
    }
    layer.cornerCount = at / 2;
    layer.sizes[layer.polygonCount++] = outline.length / 2;
  }

  flush(ctx: Ctx): void {
    if (this.#left > this.#right) return;
    for (const layer of this.#layers) {
      if (layer.polygonCount > 0) fillLayer(ctx, layer);
      layer.cornerCount = layer.polygonCount = 0;
    }
    this.#left = this.#top = Infinity;
    this.#right = this.#bottom = -Infinity;
  }

  /** Flushes if a picture that stands at a place and is `k` pixels wide would cover something that still waits. */
  flushBehind(ctx: Ctx, { x, y, k }: ScreenPoint, { aspect }: { readonly aspect: number }): void {
    if (x + k / 2 > this.#left && x - k / 2 < this.#right && y > this.#top && y - k * aspect < this.#bottom)
      this.flush(ctx);
  }

  #addLayer(colour: string): Layer {
    const layer = new Layer(colour);
    this.#layers.push(layer);
    this.#byColour.set(colour, layer);
    return layer;
  }
}

function grown<T extends Float32Array | Uint8Array>(from: T, to: T): T {
  to.set(from);
  return to;
}

function fillLayer(ctx: Ctx, { colour, corners, sizes, polygonCount }: Layer): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  let at = 0;
  for (let p = 0; p < polygonCount; p++) {
    ctx.moveTo(corners[at], corners[at + 1]);
    for (let end = at + 2 * sizes[p]; at < end; at += 2) ctx.lineTo(corners[at], corners[at + 1]);
  }
  ctx.fill();
}
