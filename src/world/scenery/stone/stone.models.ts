import { Group } from "three";
import type { Model } from "../../../../tests/tools/models";
import type { SectionPiece } from "../../landscape/buildSite";
import { disposeGeometries } from "../../mesh/disposeGeometries";
import type { Point } from "../../mesh/polygons";
import { cellPainters } from "./painting/cellPainters";
import { churchGroup } from "./churchGroup";
import { churchMaterials, stoneMaterial } from "./churchMaterials";
import { setNightLevel } from "./floodlight";
import { stoneCellNames, stoneCellSpec } from "./stoneCells";
import { StoneMeshBuilder } from "./stoneMeshBuilder";
import { layStonePhotos } from "./stonePhotos";

const colours = {
  stone: 0xa39a8b,
  light: 0xc4baa8,
  dark: 0x7d766c,
  roof: 0xa4503a,
  slate: 0x4d545c,
  wood: 0x5a3a24,
  plaster: 0xece4d4,
  rock: 0x8f8c86,
};
const rough = stoneCellSpec("STONE", 2.6);
const fine = stoneCellSpec("STONE", 1.6);
const plain = stoneCellSpec("PLAIN", 3);
const slate = stoneCellSpec("SLATE", 2.4);
const boards = stoneCellSpec("ROOF", 1.6, 2);
const rock = stoneCellSpec("ROCK", 4);

interface Builders {
  stone: StoneMeshBuilder;
  openwork: StoneMeshBuilder;
  unlit: StoneMeshBuilder;
}

const model = (name: string, build: (builders: Builders) => void): Model => ({
  name,
  *build({ lampGlow, photos }) {
    yield* churchMaterials();
    layStonePhotos(photos);
    setNightLevel(lampGlow.value);
    const [stone, openwork, unlit] = [1, 2, 3].map((seed) => new StoneMeshBuilder(seed));
    build({ stone, openwork, unlit });
    const group = new Group().add(
      yield* churchGroup(name, stone, openwork),
      yield* churchGroup(`${name}-unlit`, unlit, undefined, stoneMaterial({ floodlight: 0 })),
    );
    return { group, dispose: () => disposeGeometries(group) } satisfies SectionPiece;
  },
});

/** A gate between the stump of a tower and a house. No lamp shines on the rocks beside it. */
function ruin({ stone: b, openwork, unlit }: Builders): void {
  b.prism(-5, 0, -0.5, 7, 2.5, 2.3, 16, colours.stone, rough, { top: null, round: true });
  b.prism(-5, 0, 7, 7.5, 2.6, 2.6, 16, colours.light, fine, { base: true, round: true });
  b.prism(-5, 0, 7.5, 11, 3, 0, 16, colours.slate, slate, { round: true });
  gate(b);
  b.box(3, 0, -3, 9, 0.7, 3, colours.dark, stoneCellSpec("PLINTH", 2, 1.2));
  b.box(3.1, 0.7, -2.9, 8.9, 4.6, 2.9, colours.plaster, plain);
  b.gable(3.1, 8.9, -2.9, 2.9, 4.6, 2.6, true, colours.plaster, plain, { color: colours.plaster, tile: plain });
  b.gable(2.6, 9.4, -3.5, 3.5, 4.2, 3.2, true, colours.roof, slate);
  for (const x of [4, 6.5])
    b.walls(
      [
        [x, 2.95],
        [x + 1, 2.95],
      ],
      1.4,
      3.5,
      colours.light,
      stoneCellSpec("LANCET2", 1),
      [x, 0],
      true,
    );
  b.box(5.3, 0, 2.9, 6.2, 2.6, 3.02, colours.wood, boards);
  openwork.walls(
    [
      [-2.6, 0],
      [2.4, 0],
    ],
    5.25,
    6.15,
    colours.light,
    stoneCellSpec("STONE", 0.9),
    [0, -1],
  );
  for (const [x, z, size] of [
    [-8, 2, 1.3],
    [-7.4, 3.6, 0.8],
    [1.9, 2.4, 0.6],
  ])
    boulder(unlit.frame(x, 0, z, x), size);
}

/** A wall with a round arch of hewn stones. */
function gate(b: StoneMeshBuilder): void {
  const [halfM, springM, topM, stones] = [1.4, 2.2, 5, 11];
  const ring = (radius: number, k: number, z: number): Point => {
    const angle = Math.PI * (1 - k / stones);
    return [radius * Math.cos(angle), springM + radius * Math.sin(angle), z];
  };
  b.box(-3, 0, -0.6, -halfM, topM, 0.6, colours.stone, rough);
  b.box(halfM, 0, -0.6, 3, topM, 0.6, colours.stone, rough);
  for (let k = 0; k < stones; k++) {
    const faces = [0.6, -0.6].map((z) => [ring(halfM, k, z), ring(halfM, k + 1, z)]);
    for (const [from, to] of faces)
      b.poly([from, to, [to[0], topM, to[2]], [from[0], topM, from[2]]], colours.stone, rough, {
        inside: [0, topM, 0],
        vary: 0,
      });
    b.poly([...faces[0], ...faces[1].toReversed()], colours.dark, fine, { inside: [0, 2 * topM, 0] });
    const voussoir = [0.58, 0.72].flatMap((z) => [
      ring(halfM, k, z),
      ring(halfM, k + 1, z),
      ring(halfM + 0.5, k, z),
      ring(halfM + 0.5, k + 1, z),
    ]);
    b.hull(
      voussoir,
      [
        [0, 2, 6, 4],
        [1, 3, 7, 5],
        [0, 1, 5, 4],
        [2, 3, 7, 6],
        [4, 5, 7, 6],
      ],
      colours.light,
      plain,
    );
  }
  b.box(-3, topM, -0.8, 3, topM + 0.25, 0.8, colours.light, fine, { skip: [] });
}

function boulder(b: StoneMeshBuilder, size: number): void {
  const rings = [
    [0.9, 0],
    [1.1, 0.5],
    [0.6, 1],
  ].flatMap(([radius, y], row) =>
    Array.from({ length: 7 }, (_, i): Point => {
      const angle = ((i + 0.3 * row) * 2 * Math.PI) / 7;
      return [size * radius * Math.cos(angle), size * y, size * radius * Math.sin(angle)];
    }),
  );
  const sides = [0, 7].flatMap((from) =>
    Array.from({ length: 7 }, (_, i) => [from + i, from + ((i + 1) % 7), from + 7 + ((i + 1) % 7), from + 7 + i]),
  );
  b.hull(rings, [...sides, [14, 15, 16, 17, 18, 19, 20]], colours.rock, rock);
}

/** Each surface once, 3 m wide. */
function cells({ stone: b }: Builders): void {
  let [x, y, tallestM] = [0, 0, 0];
  for (const cell of stoneCellNames) {
    const heightM = 3 * cellPainters[cell].extent;
    b.walls(
      [
        [x, 0],
        [x + 3, 0],
      ],
      y,
      y + heightM,
      colours.light,
      stoneCellSpec(cell, 3),
      [x, -1],
      true,
    );
    tallestM = Math.max(tallestM, heightM);
    x += 3.2;
    if (x < 19) continue;
    y += tallestM + 0.2;
    [x, tallestM] = [0, 0];
  }
}

export default [model("stone", ruin), model("stone-cells", cells)] satisfies Model[];
