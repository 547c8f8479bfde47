import { archedDoor } from "../kit/building/arches";
import { common, metal, paint, stone } from "../kit/building/colours";
import { windowIn } from "../kit/building/openings";
import { onRound, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface Lighthouse {
  height: number;
  /** Radius at the foot, and below the gallery. */
  radii: readonly [foot: number, top: number];
  plinth: number;
  gallery: number;
  /** How many bands of paint. */
  bands: number;
  colours: { even: Ramp; odd: Ramp; roof: Ramp };
}

const white: Ramp = [0x85847d, 0xe0ddd2, 0xf8f5eb];
const signalRed: Ramp = [0x5d1813, 0xb0352a, 0xd5695a];

export const lighthouses: Record<string, Lighthouse> = {
  lighthouse: {
    height: 18,
    radii: [2.75, 1.75],
    plinth: 3.1,
    gallery: 2.5,
    bands: 1,
    colours: { even: white, odd: white, roof: metal.green },
  },
  pr_lighthouse: {
    height: 16.6,
    radii: [2.5, 1.6],
    plinth: 2.85,
    gallery: 2.3,
    bands: 5,
    colours: { even: signalRed, odd: white, roof: signalRed },
  },
};

/** A round tower with a gallery, and a lantern whose light the program finds by its material. */
export function lighthouse(
  name: string,
  { height, radii: [foot, top], plinth, gallery, bands, colours }: Lighthouse,
): Part[] {
  const structure = new Structure<
    | "anstrich_a"
    | "anstrich_b"
    | "stein_sockel"
    | "metall_kuppel"
    | "metall_gitter"
    | "lamp_glow"
    | "tuer"
    | "fenster_glas"
  >(
    {
      anstrich_a: colours.even,
      anstrich_b: colours.odd,
      stein_sockel: stone.grey,
      metall_kuppel: colours.roof,
      metall_gitter: metal.iron,
      lamp_glow: [0xd9b866, 0xffe6a0, 0xfff6d8],
      tuer: paint.green,
      fenster_glas: common.fenster_glas,
    },
    chance(name),
  );
  const sides = 16;
  const deck = height - 4;
  roundWall(structure, "stein_sockel", {
    rings: [
      [plinth, 0],
      [plinth, 0.55],
      [foot - 0.05, 0.6],
    ],
    sides,
    shade: (row) => (row === 0 ? 0.42 : 0.6),
    spread: 0.12,
  });
  const radiusAt = (y: number) => top + (foot - top) * (1 - (y - 0.5) / (deck - 0.5)) ** 1.4;
  for (let band = 0; band < bands; band++) {
    const [from, to] = [band, band + 1].map((edge) => 0.5 + ((deck - 0.5) * edge) / bands);
    const rows = bands === 1 ? 9 : 2;
    const rings = Array.from({ length: rows + 1 }, (_, i) => {
      const y = from + ((to - from) * i) / rows;
      return [radiusAt(y), y] as const;
    });
    // A little darker at the foot and below the gallery.
    const shade = (row: number) =>
      band === 0 && row === 0 ? 0.4 : band === bands - 1 && row === rows - 1 ? 0.42 : 0.53;
    roundWall(structure, band % 2 ? "anstrich_b" : "anstrich_a", {
      rings,
      sides,
      shade,
      spread: 0.015,
      isSmooth: true,
    });
  }
  const inFrame = (i: number, y: number, build: () => void) => {
    structure.within(
      onRound(
        ((i + 0.5) / sides) * 2 * Math.PI,
        radiusAt(y) * Math.cos(Math.PI / sides) - 0.03,
        y,
        (foot - top) / deck,
      ),
      build,
    );
  };
  structure.within(onRound(0, foot * 0.985, 0.6, 0.08), () => {
    archedDoor(structure, { stone: "stein_sockel", leaf: "tuer", width: 1.05, height: 2.15, stoneM: 0.26, out: 0.22 });
  });
  for (let i = 0; i < 3; i++)
    structure.box("stein_sockel", [1.7, 0.19, 0.34], [0, 0.4 - i * 0.19, plinth + 0.1 + i * 0.07], {
      shade: 0.58,
      without: "-z-y",
    });
  const windowed = { wall: "stein_sockel", frame: "stein_sockel", glass: "fenster_glas", depth: -0.07 } as const;
  for (const [i, y] of [
    [0, 5],
    [8, 3.4],
    [4, 7.2],
    [12, 6],
    [15, 9.4],
    [8, 10.4],
  ]) {
    if (y < deck - 1.4)
      inFrame(i, y, () => {
        windowIn(structure, { x: 0, y: 0, width: 0.6, height: 0.95 }, windowed);
      });
  }
  // The gallery on its brackets.
  roundWall(structure, "metall_gitter", {
    rings: [
      [top - 0.02, deck - 0.5],
      [gallery, deck - 0.08],
      [gallery, deck + 0.06],
      [1.2, deck + 0.06],
    ],
    sides,
    shade: (row) => [0.2, 0.6, 0.5][row],
  });
  const posts = 14;
  const at = (i: number, y: number): Point => [
    Math.sin((i / posts) * 2 * Math.PI) * (gallery - 0.06),
    deck + y,
    Math.cos((i / posts) * 2 * Math.PI) * (gallery - 0.06),
  ];
  for (let i = 0; i < posts; i++) {
    pole(structure, "metall_gitter", at(i, 0), at(i, 1.08), 0.028, 0.028, 3);
    for (const y of [0.55, 1.06]) pole(structure, "metall_gitter", at(i, y), at(i + 1, y), 0.024, 0.024, 3);
  }
  const lantern = 1.2;
  roundWall(structure, "anstrich_b", {
    rings: [
      [lantern + 0.04, deck],
      [lantern + 0.04, deck + 0.8],
      [lantern - 0.1, deck + 0.8],
    ],
    sides: 10,
    spread: 0.02,
  });
  roundWall(structure, "lamp_glow", {
    rings: [
      [lantern - 0.06, deck + 0.8],
      [lantern - 0.06, deck + 2.35],
    ],
    sides: 10,
    shade: 0.55,
    spread: 0.12,
  });
  for (let i = 0; i < 10; i++) {
    const [x, z] = [Math.sin((i / 5) * Math.PI) * (lantern - 0.04), Math.cos((i / 5) * Math.PI) * (lantern - 0.04)];
    pole(structure, "metall_gitter", [x, deck + 0.8, z], [x, deck + 2.35, z], 0.035, 0.035, 3, 0.3);
  }
  const eaves = deck + 2.3;
  roundWall(structure, "metall_kuppel", {
    rings: [
      [lantern - 0.1, eaves],
      [lantern + 0.24, eaves],
      [lantern + 0.2, eaves + 0.14],
      [0.86, eaves + 0.62],
      [0.4, eaves + 0.92],
      [0.13, eaves + 1.02],
      [0.16, eaves + 1.2],
      [0.001, eaves + 1.34],
    ],
    sides: 10,
    shade: (row) => (row === 0 ? 0.1 : 0.5),
    spread: 0.05,
  });
  pole(structure, "metall_gitter", [0, eaves + 1.2, 0], [0, height, 0], 0.025, 0.015, 4);
  return structure.parts();
}
