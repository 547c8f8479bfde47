import { type BufferGeometry, type Group, type Material, Mesh, type MeshStandardMaterial } from "three";
import type { Steps } from "../../../../core/steps";
import { churchGroup } from "../../stone/churchGroup";
import { stoneMaterial } from "../../stone/churchMaterials";
import { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import type { StoneLook } from "../../stone/stoneShaders";
import type { LandmarkLevel } from "../builders/landmarkBuilder";
import { LampBuilder, lampLight } from "./lampLight";
import { agedMaterial, landmarkMaterials, sandstoneMaterial } from "./landmarkMaterials";

/** Builders for one model, one for each material. `stone` takes all that has no material of its own. */
export interface LandmarkBuilderSet {
  stone: StoneMeshBuilder;
  /** Lamps and lit windows. */
  glow: LampBuilder;
  cloth: StoneMeshBuilder;
  /** Falling and splashing water. */
  foam: StoneMeshBuilder;
}

export function landmarkBuilders(seed: number): LandmarkBuilderSet {
  return {
    stone: new StoneMeshBuilder(seed),
    glow: new LampBuilder(seed + 1),
    cloth: new StoneMeshBuilder(seed + 2),
    foam: new StoneMeshBuilder(seed + 3),
  };
}

/**
 * How much floodlight falls on each kind at night, less on white walls, and how high it reaches. All others show only
 * what their lamps reach.
 */
const floodlights: Readonly<Partial<Record<string, Pick<StoneLook, "floodlight" | "floodlitM">>>> = {
  burg: { floodlight: 0.42, floodlitM: 30 },
  marktplatz: { floodlight: 0.7, floodlitM: 27 },
  holzkirche: { floodlight: 0.45, floodlitM: 15 },
  leuchtturm: { floodlight: 0.55, floodlitM: 26 },
  steinbruecke: { floodlight: 0.12, floodlitM: 150 },
};

/** Brightness of the stone of some kinds. Any darker, castles look like clay, and the mill looks burnt. */
const brightnesses: Readonly<Record<string, number>> = { burg: 1.4, steinbruecke: 1.4, wehr: 1.4, windmuehle: 1.4 };

function solidMaterial(name: string, isBright: boolean): MeshStandardMaterial {
  if (isBright) return landmarkMaterials().bright;
  if (name === "felsbogen") return sandstoneMaterial();
  const look = { floodlight: 0, ...floodlights[name], lamps: 1, brightness: brightnesses[name] ?? 1 };
  return name === "burg" ? agedMaterial(look) : stoneMaterial(look);
}

/**
 * Joins what was built into one mesh for each material, and one for the light of its lamps. That one is there from afar
 * as well, or a rider who comes closer would see it snap on. `isBright` is for stone in deep shade.
 */
export function* assembleLandmark(
  name: string,
  { stone, glow, cloth, foam }: LandmarkBuilderSet,
  level: LandmarkLevel,
  isBright = false,
): Steps<Group> {
  const materials = landmarkMaterials();
  const group = yield* churchGroup(name, stone, undefined, solidMaterial(name, isBright));
  const add = (part: string, builder: StoneMeshBuilder, material: Material, isSolid: boolean) => {
    if (builder.triangles === 0) return;
    // Foam is drawn later than rivers, which are transparent as well and would hide the foam on them.
    const renderOrder = builder === foam ? 1 : 0;
    group.add(
      Object.assign(new Mesh(builder.toGeometry(), material), {
        name: `${name}-${part}`,
        castShadow: isSolid,
        receiveShadow: isSolid,
        renderOrder,
      }),
    );
  };
  add("licht", glow, materials.glow, false);
  add("tuch", cloth, materials.cloth, true);
  add("gischt", foam, materials.foam, false);
  yield;
  const walls = group.children.at(0) as Mesh<BufferGeometry> | undefined;
  const shine = walls && (yield* lampLight(name, walls.geometry, glow));
  if (shine) group.add(shine);
  for (const mesh of group.children) {
    mesh.castShadow &&= level === "high";
    mesh.matrixAutoUpdate = false;
  }
  return group;
}
