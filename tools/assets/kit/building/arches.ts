import { placed } from "../mesh";
import type { Point } from "../vectors";
import type { Structure } from "./structure";
import type { Opening } from "./walls";

interface GateForm<Material extends string> {
  stone: Material;
  leaf: Material;
  width: number;
  height: number;
  /** Size of the stones around the gate. */
  stoneM: number;
  out?: number;
}

/** A door below an arch of cut stones, in the frame of its wall. */
export function archedDoor<Material extends string>(
  structure: Structure<Material>,
  { stone, leaf, width, height, stoneM, out = 0.14 }: GateForm<Material>,
): void {
  const { chance: draw } = structure;
  const spring = height - width / 2;
  const boards = 6;
  for (let i = 0; i < boards; i++) {
    const [from, to] = [i, i + 1].map((edge) => -width / 2 + (width * edge) / boards);
    const topAt = (x: number) => spring + Math.sqrt(Math.max(0, (width / 2) ** 2 - x * x));
    structure.face(
      leaf,
      [
        [from, 0, 0.03],
        [to, 0, 0.03],
        [to, topAt(to), 0.03],
        [from, topAt(from), 0.03],
      ],
      draw.between(0.32, 0.6),
    );
  }
  for (const y of [0.25 * height, 0.68 * height])
    structure.box(leaf, [width * 0.92, 0.07, 0.03], [0, y, 0.045], { shade: 0, without: "-z" });
  const rows = Math.max(2, Math.round(spring / stoneM));
  for (const side of [1, -1]) {
    for (let i = 0; i < rows; i++) {
      const size: Point = [stoneM * (i % 2 ? 0.8 : 1.05), spring / rows - 0.02, out];
      structure.box(stone, size, [side * (width / 2 + stoneM * 0.42), (spring * i) / rows, out / 2], {
        shade: draw.between(0.56, 0.78),
        without: "-z",
      });
    }
  }
  const stones = 9;
  for (let i = 0; i < stones; i++) {
    const turn = Math.PI * ((i + 0.5) / stones - 0.5);
    const length = ((width / 2 + stoneM * 0.4) * Math.PI) / stones;
    structure.within(
      placed({
        at: [Math.sin(turn) * (width / 2), spring + Math.cos(turn) * (width / 2), out / 2],
        turned: [0, 0, -turn],
      }),
      () => {
        structure.box(stone, [length * 1.02, stoneM * (i === 4 ? 1.1 : 0.85), out], [0, 0, 0], {
          shade: draw.between(0.56, 0.8),
          without: "-z",
        });
      },
    );
  }
}

interface PaneForm<Material extends string> {
  frame: Material;
  glass: Material;
  /** Width of the stones around the pane. */
  frameM?: number;
  isLow?: boolean;
}

/** A window below a round arch, in the frame of its wall: cut stones stand out, glass lies behind them. */
export function archedWindow<Material extends string>(
  structure: Structure<Material>,
  { x, y, width, height }: Opening,
  form: PaneForm<Material>,
): void {
  const steps = form.isLow ? 3 : 6;
  framedPane(
    structure,
    (more) => {
      const radius = width / 2 + more;
      const arc = Array.from({ length: steps + 1 }, (_, i): Point => {
        const turn = (i / steps) * Math.PI;
        return [x + Math.cos(turn) * radius, y + height - width / 2 + Math.sin(turn) * radius, 0];
      });
      return [[x - radius, y - more, 0], [x + radius, y - more, 0], ...arc];
    },
    form,
  );
  if (form.isLow) return;
  structure.box(form.frame, [0.05, height, 0.01], [x, y, 0.03], { shade: 0.4, without: "-z-x+x-y+y" });
  for (const share of [0.3, 0.6])
    structure.box(form.frame, [width, 0.05, 0.01], [x, y + share * height, 0.03], {
      shade: 0.4,
      without: "-z-x+x-y+y",
    });
}

/** A round window, or the face of a clock. */
export function roundPane<Material extends string>(
  structure: Structure<Material>,
  [x, y]: readonly [x: number, y: number],
  radius: number,
  form: PaneForm<Material>,
): void {
  const sides = form.isLow ? 6 : 12;
  framedPane(
    structure,
    (more) =>
      Array.from({ length: sides }, (_, i): Point => {
        const turn = (i / sides) * 2 * Math.PI;
        return [x + Math.cos(turn) * (radius + more), y + Math.sin(turn) * (radius + more), 0];
      }),
    form,
  );
}

function framedPane<Material extends string>(
  structure: Structure<Material>,
  outline: (more: number) => Point[],
  form: PaneForm<Material>,
): void {
  const { frame, glass, frameM = 0.16, isLow = false } = form;
  const [inner, outer] = [outline(0), outline(frameM)];
  const at = ([x, y]: Point, z: number): Point => [x, y, z];
  if (isLow) {
    structure.face(
      frame,
      outer.map((corner) => at(corner, 0.04)),
      0.6,
    );
    structure.face(
      glass,
      inner.map((corner) => at(corner, 0.07)),
      0.36,
    );
    return;
  }
  structure.face(
    glass,
    inner.map((corner) => at(corner, 0.015)),
    structure.chance.between(0.28, 0.46),
  );
  inner.forEach((from, i) => {
    const next = (i + 1) % inner.length;
    const [to, outerFrom, outerTo] = [inner[next], outer[i], outer[next]];
    structure.face(
      frame,
      [at(outerFrom, 0.11), at(outerTo, 0.11), at(to, 0.11), at(from, 0.11)],
      structure.chance.between(0.54, 0.72),
    );
    structure.face(frame, [at(from, 0.11), at(to, 0.11), at(to, 0.01), at(from, 0.01)], 0.3);
    structure.face(frame, [at(outerFrom, 0), at(outerTo, 0), at(outerTo, 0.11), at(outerFrom, 0.11)], 0.45);
  });
}
