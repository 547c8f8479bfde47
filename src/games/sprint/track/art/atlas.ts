import type { Steps } from "../../../../core/steps";
import type { PaintSprite } from "../../../kit/backdrop";
import type { Ctx } from "../../../kit/paint";
import type { ScreenPoint } from "../camera";

/** A part of an atlas, in its pixels. */
export interface AtlasPiece {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Height divided by width. */
  aspect: number;
  /** Share of its height that is above the ground. */
  standsAt: number;
}

/** Many small pictures on one canvas, which browsers draw faster than as many canvases. */
export interface Atlas {
  image: HTMLCanvasElement;
  pieces: readonly AtlasPiece[];
}

export interface AtlasPart {
  w: number;
  h: number;
  standsAt: number;
  paint: (ctx: Ctx) => void;
}

const [gap, longestRow] = [2, 1024];

export function* packAtlas(sprite: PaintSprite, scale: number, parts: readonly AtlasPart[]): Steps<Atlas> {
  let [x, y, rowHeight, width] = [0, 0, 0, 0];
  const places = parts.map(({ w, h }) => {
    if (x > 0 && (x + w) * scale > longestRow) [x, y, rowHeight] = [0, y + rowHeight + gap, 0];
    const place = { x, y };
    x += w + gap;
    rowHeight = Math.max(rowHeight, h);
    width = Math.max(width, x);
    return place;
  });
  const { image } = yield* sprite(width, y + rowHeight, scale, function* (ctx) {
    for (const [i, { paint }] of parts.entries()) {
      ctx.save();
      ctx.translate(places[i].x, places[i].y);
      paint(ctx);
      ctx.restore();
      yield;
    }
  });
  return {
    image,
    pieces: parts.map(({ w, h, standsAt }, i) => ({
      x: places[i].x * scale,
      y: places[i].y * scale,
      w: w * scale,
      h: h * scale,
      aspect: h / w,
      standsAt,
    })),
  };
}

/** Draws a piece that stands at `place` and is `place.k` pixels wide. */
export function drawPiece(
  ctx: Ctx,
  { image }: Atlas,
  { x, y, w, h, aspect, standsAt }: AtlasPiece,
  place: ScreenPoint,
): void {
  ctx.drawImage(
    image,
    x,
    y,
    w,
    h,
    place.x - place.k / 2,
    place.y - place.k * aspect * standsAt,
    place.k,
    place.k * aspect,
  );
}
