import { stake } from "../kit/building/bars";
import { metal, timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface Postbox {
  height: number;
  width: number;
  box: Ramp;
  post: Ramp;
  /** Radians by which snow ploughs have pushed it. */
  lean: number;
  isFlagUp: boolean;
}

export const postboxes: Record<string, Postbox> = {
  pr_mailbox: {
    height: 1.31,
    width: 0.25,
    box: [0x17352a, 0x2f6a50, 0x6b9c84],
    post: timber.brown,
    lean: 0.02,
    isFlagUp: true,
  },
  mailbox: {
    height: 1.2,
    width: 0.23,
    box: [0x50565a, 0xa4acb0, 0xdbe0e2],
    post: timber.silver,
    lean: 0.05,
    isFlagUp: false,
  },
};

/** A tin tunnel with a flap in front, and a small flag at its side for whoever collects letters. */
export function postbox(name: string, { height, width, box, post, lean, isFlagUp }: Postbox): Part[] {
  const structure = new Structure(
    { blech_kasten: box, pfosten: post, lack_rot: [0x6a1810, 0xc4301f, 0xe2705e] as Ramp, metall_griff: metal.zinc },
    chance(name),
  );
  const { chance: draw } = structure;
  const [half, depth] = [width / 2, 0.5];
  const flagTop = isFlagUp ? 0.07 : 0;
  const [foot, top] = [height - 0.29 - flagTop, height - flagTop];
  stake(structure, "pfosten", [0, 0, -0.03], foot, { radius: 0.062, sides: 4, lean });
  structure.box("pfosten", [width * 0.8, 0.03, depth * 0.86], [0, foot - 0.03, 0], { shade: 0.45 });
  structure.box("pfosten", [0.045, 0.3, 0.045], [0, foot - 0.26, 0.07], {
    turned: [0.6, 0, 0],
    shade: 0.4,
    without: "-y+y",
  });
  const bow = [1, 2, 3, 4, 5].map(
    (i) => [Math.cos((i * Math.PI) / 6) * half, top - half + Math.sin((i * Math.PI) / 6) * half] as const,
  );
  const arch = [[half, foot], [half, top - half], ...bow, [-half, top - half], [-half, foot]] as const;
  for (let i = 1; i < arch.length; i++) {
    const [[fromX, fromY], [toX, toY]] = [arch[i - 1], arch[i]];
    const up = (fromX - toX) / Math.hypot(fromX - toX, fromY - toY);
    const sheet: Point[] = [
      [fromX, fromY, depth / 2],
      [fromX, fromY, -depth / 2],
      [toX, toY, -depth / 2],
      [toX, toY, depth / 2],
    ];
    structure.face("blech_kasten", sheet, 0.42 + 0.26 * up + draw.between(-0.02, 0.02));
  }
  const outline = (z: number, by = 1) => arch.map(([x, y]): Point => [x * by, foot + (y - foot) * by, z]);
  structure.face("blech_kasten", outline(-depth / 2).reverse(), 0.38);
  // The flap stands a little out, with a dark gap behind it.
  structure.face("metall_griff", outline(depth / 2 + 0.001, 0.99), 0);
  structure.face("blech_kasten", outline(depth / 2 + 0.012, 0.95), 0.62);
  structure.box("metall_griff", [0.05, 0.016, 0.024], [0, foot + 0.2, depth / 2 + 0.012], {
    shade: 0.6,
    without: "-z",
  });
  structure.box("metall_griff", [width * 0.5, 0.022, 0.004], [0, foot + 0.12, depth / 2 + 0.013], {
    shade: 0.15,
    without: "-z",
  });
  const x = half + 0.012;
  if (isFlagUp) {
    structure.box("lack_rot", [0.008, height - foot - 0.13, 0.022], [x, foot + 0.13, 0.1], {
      shade: 0.5,
      without: "-y",
    });
    structure.box("lack_rot", [0.008, 0.06, 0.1], [x, height - 0.06, 0.05], { shade: 0.55 });
  } else {
    structure.box("lack_rot", [0.008, 0.022, 0.2], [x, foot + 0.13, 0.02], { shade: 0.5 });
    structure.box("lack_rot", [0.008, 0.09, 0.06], [x, foot + 0.11, -0.1], { shade: 0.55 });
  }
  return structure.parts();
}
