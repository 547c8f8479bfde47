import { Group, MeshStandardMaterial } from "three";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addFigure, type FigureOptions } from "./eggFigure";
import { addEggMover, type BuildCityEgg, eggColors, eggGroup, eggMesh, ownedMaterial } from "./eggScene";

const { red, white, brass } = eggColors;

const band: readonly {
  x: number;
  z: number;
  look: FigureOptions;
  scale?: number;
  instrument: (to: ColorMeshBuilder) => void;
}[] = [
  { x: -1.4, z: -0.4, look: { top: 0x2f6d8a, leg: 0x2e3440, haar: 0x2a1d12, arme: "vorn" }, instrument: addDrum },
  {
    x: 0,
    z: -0.9,
    look: { top: 0x8a3a3a, leg: 0x2e2e34, rock: 0x2e2e34, haar: 0x9a9c9e, arme: "vorn" },
    instrument: addAccordion,
  },
  {
    x: 1.4,
    z: -0.4,
    look: { top: 0x3a5a3a, leg: 0x3a3a40, haar: 0xc8a060, arme: "vorn" },
    scale: 1.05,
    instrument: () => {},
  },
];

/** Drum, accordion and tuba before the cathedral. */
export const buildMusik: BuildCityEgg = function* (site, ctx) {
  const { plain } = ctx.kit;
  const scene = eggGroup(site, ctx);
  const players = band.map(({ x, z, look, scale, instrument }, i) => {
    const player = new Group();
    player.position.set(x, 0, z);
    scene.add(player);
    eggMesh(
      ctx,
      player,
      (to) => {
        addFigure(to, 0, 0, 0, 0, look, scale);
        instrument(to);
      },
      plain,
      `musiker-${i}`,
      true,
    );
    return player;
  });
  const metal = ownedMaterial(ctx, new MeshStandardMaterial({ vertexColors: true, metalness: 0.85, roughness: 0.3 }));
  eggMesh(ctx, players[2], addTuba, metal, "tuba", true);
  eggMesh(
    ctx,
    scene,
    (to) => {
      to.ring(0.2, 0.9, 0, 0.02, 0.22, 0.22, 10, 0x2a2a2c);
      to.ring(0.2, 0.9, 0.02, 0.14, 0.11, 0.12, 10, 0x2a2a2c);
      for (let i = 0; i < 7; i++)
        to.ring(0.2 + 0.07 * Math.cos(i), 0.9 + 0.07 * Math.sin(i), 0.14, 0.15, 0.016, 0.016, 6, 0xe0b850);
      if (to.isPlain) return;
      addFigure(to, -2.2, 0, 2.6, Math.PI + 0.7, { top: 0x2f4f86, leg: 0x3a3a40 });
      addFigure(to, -0.7, 0, 3.2, Math.PI + 0.15, { top: 0xe8dcc0, leg: 0x6a4a3a, rock: 0x6a4a3a, haar: 0x6e5240 });
      addFigure(to, 2.4, 0, 2.5, Math.PI - 0.7, { top: 0xf0c040, leg: 0x2f6e9a, arme: "hoch" }, 0.62);
    },
    plain,
    "publikum",
    true,
  );
  addEggMover(ctx, site, 150, (t) => {
    const beat = 1.93 * Math.PI * t;
    for (let j = 0; j < players.length; j++) {
      players[j].position.y = Math.abs(Math.sin(beat + 0.4 * j)) * 0.04;
      players[j].rotation.z = 0.05 * Math.sin(beat / 2 + j);
    }
  });
  yield;
};

function addDrum(to: ColorMeshBuilder): void {
  to.ring(0, 0.42, 0.9, 1.15, 0.24, 0.24, 12, white, { keepDown: true });
  to.ring(0, 0.42, 0.98, 1.06, 0.247, 0.247, 12, red);
  for (const side of [-1, 1]) to.beam([0.14 * side, 1.18, 0.36], [0.04 * side, 1.17, 0.6], 0.018, 0.018, 0xc9a070);
}

function addAccordion(to: ColorMeshBuilder): void {
  for (const side of [-1, 1]) to.box(side < 0 ? -0.32 : 0.2, 0.95, 0.2, side < 0 ? -0.2 : 0.32, 1.38, 0.44, 0x1b1b1d);
  for (let i = 0; i < 5; i++)
    to.box(
      -0.2 + 0.08 * i,
      0.97,
      0.21 + 0.01 * (i % 2),
      -0.12 + 0.08 * i,
      1.36,
      0.43 - 0.01 * (i % 2),
      i % 2 === 0 ? red : 0xf4e8c4,
    );
}

function addTuba(to: ColorMeshBuilder): void {
  to.beam([-0.06, 1.5, 0.24], [0.02, 0.86, 0.36], 0.07, 0.07, brass);
  to.beam([0.02, 0.86, 0.36], [0.24, 0.9, 0.34], 0.1, 0.1, brass);
  to.ring(0.26, 0.32, 0.86, 1.6, 0.08, 0.13, 10, brass, { keepDown: true });
  to.ring(0.26, 0.32, 1.6, 1.85, 0.13, 0.2, 12, brass);
  to.ring(0.26, 0.32, 1.85, 2, 0.2, 0.38, 12, brass, { keepDown: true, top: 0x6a4a18 });
  for (let i = 0; i < 3; i++) to.ring(0.1 + 0.05 * i, 0.4, 1.02, 1.22, 0.02, 0.02, 6, brass);
}
