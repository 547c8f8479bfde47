import type { BufferGeometry, Vector3 } from "three";
import type { DetailSpec } from "../../../src/world/riders/bikes/detail";
import { joinGeometries } from "../../../src/world/mesh/joinGeometries";
import type { Mesh } from "../kit/mesh";
import type { Model, ModelMesh, ModelNode } from "../kit/model";
import { type BikeName, type Layout, layoutOf, type Measures } from "./layout";

/**
 * Names of the materials in the model's file. The program multiplies the colours of `paint` by the rider's own: white
 * gives the full colour, grey a darker one.
 */
const materials = { paint: "rahmen", metal: "metall", rubber: "gummi", carbon: "kunststoff" };
type Material = keyof typeof materials;

/** Geometry of the frame or of one part that moves, by material. */
export class Pieces {
  readonly all = new Map<Material, BufferGeometry[]>();

  add(material: Material, ...pieces: readonly BufferGeometry[]): void {
    const known = this.all.get(material);
    if (known) known.push(...pieces);
    else if (pieces.length > 0) this.all.set(material, [...pieces]);
  }
}

/**
 * Where a bike is put together. Places on frame and fork count from the ground below the bike's middle, all others from
 * their own axle.
 */
export class Workbench {
  readonly frame = new Pieces();
  /** All that turns with the bar, except the wheel. */
  readonly fork = new Pieces();
  readonly frontWheel = new Pieces();
  readonly rearWheel = new Pieces();
  /** The crank, in the position in which its left arm points up. */
  readonly crank = new Pieces();
  readonly leftPedal = new Pieces();
  readonly rightPedal = new Pieces();

  constructor(
    readonly layout: Layout,
    readonly detail: DetailSpec,
  ) {}

  model(): Model {
    const {
      pivot,
      frontAxle,
      rearAxle,
      bottomBracket,
      saddle,
      grip,
      drop,
      crankLength,
      pedalX,
      headAngleDeg,
      wheelRadius,
    } = this.layout;
    const node = (name: string, place: Vector3, below = "rad", from?: Vector3): ModelNode => ({
      name,
      below,
      at: (from ? place.clone().sub(from) : place).toArray(),
    });
    const pedal = (side: number) =>
      bottomBracket
        .clone()
        .setX(side * pedalX)
        .setY(bottomBracket.y + side * crankLength);
    const hands = (name: string, place: Vector3) => [
      node(`${name}_l`, place),
      node(`${name}_r`, place.clone().setX(-place.x)),
    ];
    return {
      plainPositions: true,
      nodes: [
        {
          name: "rad",
          extras: { lenkwinkel: headAngleDeg, kurbelLaenge: crankLength, pedalX, radDurchmesser: 2 * wheelRadius },
        },
        node("lenkung", pivot),
        node("vorderrad", frontAxle, "lenkung", pivot),
        node("hinterrad", rearAxle),
        node("kurbel", bottomBracket),
        node("pedal_l", pedal(1), "kurbel", bottomBracket),
        node("pedal_r", pedal(-1), "kurbel", bottomBracket),
        node("anker_tretlager", bottomBracket),
        node("anker_sattel", saddle),
        ...hands("anker_griff", grip),
        ...(drop ? hands("anker_unterlenker", drop) : []),
      ],
      meshes: [
        ...meshesOf(this.frame, "rad"),
        ...meshesOf(this.fork, "lenkung", pivot),
        ...meshesOf(this.frontWheel, "vorderrad"),
        ...meshesOf(this.rearWheel, "hinterrad"),
        ...meshesOf(this.crank, "kurbel"),
        ...meshesOf(this.leftPedal, "pedal_l"),
        ...meshesOf(this.rightPedal, "pedal_r"),
      ],
    };
  }
}

/** One file's model: a bike of these measures, put together by `build`. */
export function bikeModel(
  name: BikeName,
  measures: Measures,
  detail: DetailSpec,
  build: (bench: Workbench) => void,
): Model {
  const bench = new Workbench(layoutOf(name, measures), detail);
  build(bench);
  return bench.model();
}

function meshesOf({ all }: Pieces, below: string, origin?: Vector3): ModelMesh[] {
  return [...all].map(([material, pieces]) => {
    const joined = joinGeometries(pieces);
    if (!joined)
      throw new Error(`Pieces of ${below} don't fit together: all need places, normals, colours and an index.`);
    if (origin) joined.translate(-origin.x, -origin.y, -origin.z);
    const { position, normal, color } = joined.attributes;
    const mesh: Mesh = {
      positions: rounded(position.array),
      normals: [...normal.array],
      indices: [...joined.index!.array],
      shades: Array<number>(position.count).fill(1),
    };
    return {
      name: `${below}-${materials[material]}`,
      below,
      parts: [{ material: materials[material], mesh, paint: { colours: [...color.array] } }],
    };
  });
}

/** Rounds to 1/65,536 m, about 0.015 mm. The last bits of such numbers are empty, so that files compress well. */
const rounded = (numbers: ArrayLike<number>) => Array.from(numbers, (value) => Math.round(value * 65_536) / 65_536);
