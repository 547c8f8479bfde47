import { type BufferGeometry, CylinderGeometry, Group, Mesh, SphereGeometry, TorusGeometry } from "three";
import { propModels } from "../catalog/propModels";
import type { EggContext, EggSpot } from "./egg";
import { ball, composeMatrix, inSection, makeEggMesh, mixColour, paintGeometry, rodBetween, shaded } from "./eggShapes";

const aboveM = 24;
const lamps = 12;
const grey = 0x8d959f;

/** A flying saucer that lifts a cow, if there is a model of one. */
export function buildUfo({ x, z }: EggSpot, context: EggContext): void {
  const { sink, kit, placer } = context;
  const hull = makeEggMesh(context, hullParts(), "egg-ufo");
  const glow = makeEggMesh(context, glowParts(), "egg-ufo-glow", kit.glowMaterial, false);
  if (!hull || !glow) return;
  const ground = inSection(context, x, placer.groundAt(x, z), z);
  const saucer = new Group().add(hull, glow);
  saucer.position.copy(ground);
  sink.group.add(saucer);
  sink.animators.push((t) => {
    saucer.position.y = ground.y + aboveM + 0.6 * Math.sin(0.7 * t);
    saucer.rotation.set(0.04 * Math.sin(0.5 * t), 0.6 * t, 0.04 * Math.cos(0.45 * t));
  });

  const shape = kit.geometry(propModels.cow.name);
  if (!shape) return;
  const cow = new Mesh(shape, kit.material);
  cow.name = "egg-ufo-cow";
  cow.castShadow = cow.receiveShadow = true;
  cow.position.copy(ground);
  sink.group.add(cow);
  sink.animators.push((t) => {
    cow.position.y = ground.y + 3 + 0.8 * Math.sin(0.9 * t);
    cow.rotation.set(0, 0.35 * t, 0.25 * Math.sin(0.6 * t));
  });
}

function hullParts(): BufferGeometry[] {
  return [
    ball(shaded(0xc3cad2, 0x9aa3ad, -0.5), [7, 1.3, 7], [0, 0, 0], undefined, [36, 12]),
    paintGeometry(new TorusGeometry(7, 0.35, 8, 48), grey, composeMatrix(0, 0, 0, Math.PI / 2)),
    paintGeometry(
      new SphereGeometry(2.8, 24, 10, 0, 2 * Math.PI, 0, Math.PI / 2),
      0x8fd3ff,
      composeMatrix(0, 0.9, 0, 0, 0, 0, 1, 0.85, 1),
    ),
    rodBetween([0, 3, 0], [0, 4.2, 0], 0.06, grey),
    ball(0xd23a2e, 0.2, [0, 4.3, 0]),
  ];
}

function glowParts(): BufferGeometry[] {
  const [top, length] = [-1.2, 22.8];
  const beam = new CylinderGeometry(1.8, 6.5, length, 32, 6, true);
  return [
    ...Array.from({ length: lamps }, (_, k) => {
      const angle = (k / lamps) * 2 * Math.PI;
      return ball(
        k % 2 === 0 ? 0x8a7a3a : 0x6a8a4a,
        0.35,
        [7.35 * Math.cos(angle), 0, 7.35 * Math.sin(angle)],
        undefined,
        [8, 6],
      );
    }),
    paintGeometry(beam, (_x, y) => mixColour(0x2a4038, 0, (top - y) / length), composeMatrix(0, top - length / 2, 0)),
  ];
}
