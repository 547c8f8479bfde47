import { fillPolygon, type Ctx, type Point } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { dropSprite, makeSprite, type Sprite } from "../../kit/sprites";
import { gliderFin, gliderProject, gliderTail, gliderWing, propeller, type Corners } from "./gliderShape";
import { strokePoly } from "./shapes";

const films = {
  day: {
    film: "#fff7ec",
    filmBack: "#efd9cf",
    filmFar: "#dcbcb4",
    filmFarBack: "#c49f9c",
    rib: "rgba(150,90,70,0.32)",
    tube: "#5b6474",
  },
  night: {
    film: "#d6e4f0",
    filmBack: "#a9bdd2",
    filmFar: "#8ea4bd",
    filmFarBack: "#6f84a0",
    rib: "rgba(40,60,90,0.35)",
    tube: "#9fb3c8",
  },
} as const;

export const gliderColours = (dark: boolean) => films[dark ? "night" : "day"];
type Film = ReturnType<typeof gliderColours>;

export const spriteOrigin = { x: -8, y: -7, w: 15.5, h: 10 } as const;

export interface GliderSprites {
  key: { size: number; dpr: number; dark: boolean; accent: string } | null;
  back: Sprite | null;
  mid: Sprite | null;
  front: Sprite | null;
}

export const noGliderSprites = (): GliderSprites => ({ key: null, back: null, mid: null, front: null });

/** Paints the glider anew when its size or colours have changed. */
export function keepGliderSprites(
  sprites: GliderSprites,
  size: number,
  dpr: number,
  dark: boolean,
  accent: string,
): void {
  const { key } = sprites;
  const rounded = Math.max(0.25, Math.round(4 * size) / 4);
  if (key?.size !== rounded || key.dpr !== dpr || key.dark !== dark || key.accent !== accent)
    paintGlider(sprites, rounded, dpr, dark, accent);
}

function paintGlider(sprites: GliderSprites, size: number, dpr: number, dark: boolean, accent: string): void {
  dropGliderSprites(sprites);
  const film = gliderColours(dark);
  const layer = (paint: (ctx: Ctx) => void) =>
    makeSprite(
      spriteOrigin.w * size,
      spriteOrigin.h * size,
      (ctx) => {
        ctx.scale(size, size);
        ctx.translate(-spriteOrigin.x, -spriteOrigin.y);
        ctx.lineJoin = ctx.lineCap = "round";
        paint(ctx);
      },
      dpr,
    );
  sprites.key = { size, dpr, dark, accent };
  sprites.back = layer((ctx) => paintBack(ctx, film, accent));
  sprites.mid = layer((ctx) => paintPod(ctx, film));
  sprites.front = layer((ctx) => paintFront(ctx, film, accent));
}

export function dropGliderSprites(sprites: GliderSprites): void {
  for (const sprite of [sprites.back, sprites.mid, sprites.front]) dropSprite(sprite);
  Object.assign(sprites, noGliderSprites());
}

const along = (a: Point, b: Point, t: number): Point => [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t];

/** Draws a wing of two halves, with ribs, a light leading edge and a coloured tip. */
function drawWingPanel(
  ctx: Ctx,
  [leadRoot, leadTip, trailTip, trailRoot]: Corners,
  front: string,
  back: string,
  accent: string,
  rib: string,
  width = 1,
): void {
  const [midRoot, midTip] = [along(leadRoot, trailRoot, 0.45), along(leadTip, trailTip, 0.45)];
  fillPolygon(ctx, front, [leadRoot, leadTip, midTip, midRoot]);
  fillPolygon(ctx, back, [midRoot, midTip, trailTip, trailRoot]);
  fillPolygon(ctx, accent, [along(leadRoot, leadTip, 0.8), leadTip, trailTip, along(trailRoot, trailTip, 0.8)]);
  for (let k = 1; k < 8; k++)
    strokePoly(ctx, [along(leadRoot, leadTip, k / 8), along(trailRoot, trailTip, k / 8)], rib, 0.07 * width);
  strokePoly(ctx, [trailRoot, trailTip, leadTip], "rgba(40,34,52,0.45)", 0.1 * width);
  strokePoly(ctx, [leadRoot, leadTip], "rgba(255,255,255,0.92)", 0.2 * width);
}

function paintFin(ctx: Ctx, [a, b, c, d]: Corners, film: string, back: string, rib: string): void {
  const [rootMiddle, tipMiddle] = [along(a, d, 0.5), along(b, c, 0.5)];
  fillPolygon(ctx, film, [a, b, tipMiddle, rootMiddle]);
  fillPolygon(ctx, back, [rootMiddle, tipMiddle, c, d]);
  strokePoly(ctx, [along(a, b, 0.5), along(d, c, 0.5)], rib, 0.07);
  strokePoly(ctx, [a, b], "rgba(255,255,255,0.85)", 0.12);
}

function paintBack(ctx: Ctx, { filmFar, filmFarBack, rib, tube }: Film, accent: string): void {
  drawWingPanel(ctx, gliderWing(-1), filmFar, filmFarBack, accent, rib, 0.8);
  paintFin(ctx, gliderFin(-1), filmFar, filmFarBack, rib);
  strokePoly(ctx, [[-0.9, -0.35], gliderTail], tube, 0.2);
  strokePoly(
    ctx,
    [
      [-0.9, -0.42],
      [gliderTail[0], gliderTail[1] - 0.05],
    ],
    "rgba(255,255,255,0.35)",
    0.06,
  );
  const [x, y] = gliderTail;
  fillPolygon(ctx, hudPalette.orange, [
    [x + 0.62, y - 0.02],
    [x + 0.12, y - 1.5],
    [x - 0.5, y - 1.55],
    [x - 0.62, y + 0.42],
    [x, y + 0.45],
  ]);
  fillPolygon(ctx, hudPalette.orangeDeep, [
    [x - 0.12, y - 1.54],
    [x - 0.5, y - 1.55],
    [x - 0.62, y + 0.42],
    [x - 0.2, y + 0.44],
  ]);
  const root = gliderProject(0, 3.2, 0);
  strokePoly(ctx, [[-0.85, -0.3], root], tube, 0.16);
  strokePoly(
    ctx,
    [
      [1.55, -0.45],
      [root[0] + 0.5, root[1] + 0.1],
    ],
    tube,
    0.12,
  );
}

function paintPod(ctx: Ctx, { tube }: Film): void {
  // The keel, from the nose under the pedals to the seat.
  ctx.fillStyle = hudPalette.orange;
  ctx.beginPath();
  ctx.moveTo(3.6, -0.12);
  ctx.quadraticCurveTo(3.2, 1.15, 1.5, 1.74);
  ctx.quadraticCurveTo(-0.5, 2.1, -1.75, 0.5);
  ctx.lineTo(-1.35, 0.32);
  ctx.quadraticCurveTo(-0.3, 1.5, 1.2, 1.36);
  ctx.quadraticCurveTo(2.3, 1.1, 2.75, -0.05);
  ctx.closePath();
  ctx.fill();
  strokePoly(
    ctx,
    [
      [3.42, 0.35],
      [2.7, 1.12],
      [1.5, 1.6],
      [0.2, 1.68],
    ],
    hudPalette.orangeHi,
    0.1,
  );
  ctx.fillStyle = "rgba(214,240,250,0.2)";
  ctx.beginPath();
  ctx.moveTo(3.6, -0.12);
  ctx.quadraticCurveTo(2.6, -2.35, 0.9, -2.72);
  ctx.quadraticCurveTo(-0.9, -2.8, -1.75, 0.5);
  ctx.quadraticCurveTo(-0.3, 1.5, 1.2, 1.36);
  ctx.quadraticCurveTo(2.3, 1.1, 3.6, -0.12);
  ctx.fill();
  ctx.strokeStyle = "rgba(255,255,255,0.55)";
  ctx.lineWidth = 0.07;
  ctx.beginPath();
  ctx.moveTo(3.35, -0.45);
  ctx.quadraticCurveTo(2.45, -2.2, 1, -2.55);
  ctx.stroke();
  const [seat, crank, hub]: Point[] = [[-0.45, 0.1], [0.6, 0.95], propeller.hub];
  strokePoly(ctx, [[-1.3, 0.35], seat, crank, hub, [1.85, -0.75]], hudPalette.tealDeep, 0.17);
  strokePoly(ctx, [seat, hub], tube, 0.1);
  strokePoly(
    ctx,
    [
      [-0.95, -0.55],
      [-0.75, 0.12],
      [-0.15, 0.16],
    ],
    "#262c3a",
    0.2,
  );
  disc(ctx, 0.1, 1.85, 0.34, "#20242f");
  disc(ctx, 0.1, 1.85, 0.14, tube);
  ctx.strokeStyle = "#262c3a";
  ctx.lineWidth = 0.1;
  ctx.beginPath();
  ctx.arc(crank[0], crank[1], 0.3, 0, 2 * Math.PI);
  ctx.stroke();
}

function disc(ctx: Ctx, x: number, y: number, r: number, colour: string): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
  ctx.fill();
}

function paintFront(ctx: Ctx, { film, filmBack, rib }: Film, accent: string): void {
  paintFin(ctx, gliderFin(1), film, filmBack, rib);
  drawWingPanel(ctx, gliderWing(1), film, filmBack, accent, rib);
}
