import { type BufferGeometry, CircleGeometry, PlaneGeometry, RingGeometry } from "three";
import { cropPlotAt } from "../../terrain/cropLattice";
import type { EggContext, EggSpot } from "./egg";
import { composeMatrix, localFrame, mixColour, paintGeometry } from "./eggShapes";

const shade = 0x3e3420;
const aboveM = 0.12;

/** Rings and discs pressed into the grain. */
export function buildCropCircle({ x, z, yaw }: EggSpot, context: EggContext): void {
  const {
    placer: {
      world: {
        theme: { fields },
        def,
      },
      groundAt,
    },
    sink,
  } = context;
  const soil = fields ? fields.crops[cropPlotAt(fields, def.seed, x, z).crop].soil : 0xb89a50;
  const { place } = localFrame(x, 0, z, yaw);
  for (const piece of pieces(mixColour(soil, shade, 0.36), mixColour(soil, shade, 0.5))) {
    const { position, normal } = piece.applyMatrix4(place).attributes;
    for (let i = 0; i < position.count; i++) {
      position.setY(i, groundAt(position.getX(i), position.getZ(i)) + aboveM);
      normal.setXYZ(i, 0, 1, 0);
    }
    sink.decal.push(piece.translate(-sink.group.position.x, -sink.group.position.y, -sink.group.position.z));
  }
}

function pieces(light: number, dark: number): BufferGeometry[] {
  return [
    round(light, 10, 1.6),
    round(dark, 13.2, 12),
    round(dark, 18, 16.6),
    ...Array.from({ length: 6 }, (_, k) => {
      const angle = (k / 6) * 2 * Math.PI + 0.3;
      return round(light, 1.4, 0, 14.9 * Math.cos(angle), 14.9 * Math.sin(angle));
    }),
    ...[-1, 1].flatMap((side) => [
      round(light, 3, 0, 23.5 * side),
      round(dark, 1.6, 0, 28.5 * side),
      paintGeometry(new PlaneGeometry(4.6, 0.8, 6, 1), dark, composeMatrix(20.3 * side, 0, 0, -Math.PI / 2)),
    ]),
  ];
}

function round(colour: number, outer: number, inner: number, x = 0, z = 0): BufferGeometry {
  const around = Math.max(24, Math.round(4 * outer));
  const shape =
    inner === 0
      ? new CircleGeometry(outer, around)
      : new RingGeometry(inner, outer, around, Math.max(1, Math.ceil((outer - inner) / 2)));
  return paintGeometry(shape, colour, composeMatrix(x, 0, z, -Math.PI / 2));
}
