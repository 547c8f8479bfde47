import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import { hash01 } from "../../../kit/numbers";
import { fillFacet, type Ctx, type Point } from "../../../kit/paint";
import { mixHex } from "../../../kit/palette";
import type { Outline } from "../polygonBatch";
import type { AtlasPart } from "./atlas";
import { toneAt, type SprintPalette } from "./sprintPalettes";

/** Index of the first picture of each kind. */
export const propKinds = { rock: 0, tuft: 3, tree: 6, conifer: 7 } as const;

/** How a prop is drawn while it is small: outlines in widths of the prop, from its foot. */
export interface PropShape {
  /** Width in pixels below which the prop is drawn by its outlines. */
  smallPx: number;
  outlines: readonly (readonly [colour: string, outline: Outline])[];
}

function groundShadow(ctx: Ctx, x: number, y: number, rx: number, ry: number): void {
  ctx.fillStyle = "rgba(0,0,0,0.2)";
  ctx.beginPath();
  ctx.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  ctx.fill();
}

function paintRock(ctx: Ctx, v: number, { rock }: SprintPalette): void {
  const [height, half, segments, foot] = [50 + 16 * v, 66 - 5 * v, 7 + v, 108];
  groundShadow(ctx, 74, foot, half + 8, 9);
  const outline = Array.from({ length: segments + 1 }, (_, i): Point => {
    const angle = Math.PI * (1 - i / segments);
    const reach = i === 0 || i === segments ? 1 : 0.72 + 0.28 * hash01(3.1 * i + 17 * v);
    return [80 + Math.cos(angle) * half * reach, foot - Math.sin(angle) * height * reach];
  });
  const apex: Point = [80 + 0.14 * half, foot - 0.42 * height];
  const base: readonly Point[] = [
    outline[0],
    [80 - 0.3 * half, foot + 4],
    [80 + 0.4 * half, foot + 3],
    outline[segments],
  ];
  for (let i = 0; i < 3; i++) fillFacet(ctx, toneAt(rock, 0.12 + 0.14 * i), [base[i], base[i + 1], apex]);
  for (let i = 0; i < segments; i++) {
    const [a, b] = [outline[i], outline[i + 1]];
    const light = clamp(0.18 + (0.85 * (i + 0.5)) / segments + 0.24 * (hash01(5.3 * i + 7 * v) - 0.5), 0, 1);
    fillFacet(ctx, toneAt(rock, light), [a, b, apex]);
    if (light < 0.62) continue;
    ctx.globalAlpha = 0.55;
    ctx.strokeStyle = rock.rim;
    ctx.lineWidth = 1.6;
    ctx.beginPath();
    ctx.moveTo(...a);
    ctx.lineTo(...b);
    ctx.stroke();
    ctx.globalAlpha = 1;
  }
}

function paintTuft(ctx: Ctx, v: number, { tuft }: SprintPalette): void {
  const blades = 8 + 2 * v;
  for (let i = 0; i < blades; i++) {
    const chance = hash01(4.7 * i + 13 * v);
    const lean = (i + 0.5) / blades - 0.5;
    const [x, y] = [32 + 12 * lean, 47];
    const tip: Point = [32 + 56 * lean, 47 - (20 + 24 * chance) * (1 - 0.7 * Math.abs(lean))];
    fillFacet(ctx, mixHex(tuft[0], tuft[1], hash01(2.9 * i + 5 * v)), [[x - 2.4, y], tip, [x + 2.4, y]]);
    if (chance <= 0.35) continue;
    const from = (at: number): Point => [lerp(at, tip[0], 0.55), lerp(y, tip[1], 0.55)];
    fillFacet(ctx, tuft[2], [from(x - 2.4), tip, from(x + 2.4)]);
  }
}

function paintTrunk(ctx: Ctx, { tree: { trunk } }: SprintPalette): void {
  groundShadow(ctx, 44, 146, 30, 4);
  ctx.fillStyle = trunk;
  ctx.fillRect(44.5, 96, 7, 50);
}

function paintTree(ctx: Ctx, palette: SprintPalette): void {
  paintTrunk(ctx, palette);
  const light: Point = [57, 46];
  const sides = 9;
  const rim = Array.from({ length: sides }, (_, i): Point => {
    const angle = (2 * Math.PI * i) / sides - 0.4;
    const reach = 0.88 + 0.18 * hash01(6.1 * i + 3);
    return [48 + Math.cos(angle) * 44 * reach, 60 + Math.sin(angle) * 52 * reach];
  });
  rim.forEach((a, i) => {
    const b = rim[(i + 1) % sides];
    const angle = (2 * Math.PI * (i + 0.5)) / sides - 0.4;
    // The sun is to the right, and low.
    fillFacet(ctx, toneAt(palette.tree, 0.5 + 0.42 * Math.cos(angle + 0.7) + 0.14 * (hash01(3.7 * i) - 0.5)), [
      a,
      b,
      light,
    ]);
  });
}

/** Top, foot and half width of each tier. */
const tiers = [
  [58, 126, 42],
  [30, 92, 34],
  [4, 58, 25],
] as const;

function paintConifer(ctx: Ctx, palette: SprintPalette): void {
  paintTrunk(ctx, palette);
  const { tree } = palette;
  for (const [top, foot, half] of tiers) {
    fillFacet(ctx, tree.shade, [
      [48, top],
      [48 - half, foot],
      [50, foot - 8],
    ]);
    fillFacet(ctx, tree.lit, [
      [48, top],
      [48 + half, foot],
      [50, foot - 8],
    ]);
    fillFacet(ctx, tree.base, [
      [48 - half, foot],
      [50, foot - 8],
      [48 + half, foot],
      [48, foot + 5],
    ]);
  }
}

export const propParts = (palette: SprintPalette): readonly AtlasPart[] => [
  ...[0, 1, 2].map((v) => ({ w: 160, h: 120, standsAt: 0.9, paint: (ctx: Ctx) => paintRock(ctx, v, palette) })),
  ...[0, 1, 2].map((v) => ({ w: 64, h: 48, standsAt: 0.98, paint: (ctx: Ctx) => paintTuft(ctx, v, palette) })),
  { w: 96, h: 150, standsAt: 0.973, paint: (ctx) => paintTree(ctx, palette) },
  { w: 96, h: 150, standsAt: 0.973, paint: (ctx) => paintConifer(ctx, palette) },
];

export function propShapes({ rock, tuft, tree: { lit, shade, trunk } }: SprintPalette): readonly PropShape[] {
  const trunkOutline = [trunk, [-0.035, 0, -0.035, 0.5, 0.035, 0.5, 0.035, 0]] as const;
  const stone = (v: number): PropShape => {
    const height = (50 + 16 * v) / 160;
    return {
      smallPx: 14,
      outlines: [
        [rock.shade, [-0.4, 0, -0.28, 0.8 * height, 0.05, height, 0.1, 0]],
        [rock.lit, [0.05, height, 0.1, 0, 0.4, 0, 0.3, 0.7 * height]],
      ],
    };
  };
  const grass: PropShape = {
    smallPx: 22,
    outlines: [
      [tuft[0], [-0.08, 0, -0.34, 0.34, 0, 0]],
      [tuft[1], [-0.05, 0, -0.1, 0.56, 0.03, 0]],
      [tuft[0], [0, 0, 0.14, 0.52, 0.07, 0]],
      [tuft[1], [0.02, 0, 0.36, 0.36, 0.1, 0]],
    ],
  };
  return [
    stone(0),
    stone(1),
    stone(2),
    grass,
    grass,
    grass,
    {
      smallPx: 20,
      outlines: [
        trunkOutline,
        [shade, [0, 1.5, -0.34, 1.3, -0.46, 0.9, -0.3, 0.5, 0, 0.38]],
        [lit, [0, 1.5, 0.34, 1.3, 0.46, 0.9, 0.3, 0.5, 0, 0.38]],
      ],
    },
    {
      smallPx: 20,
      outlines: [trunkOutline, [shade, [0, 1.48, -0.44, 0.2, 0, 0.2]], [lit, [0, 1.48, 0.44, 0.2, 0, 0.2]]],
    },
  ];
}
