import { DoubleSide, MeshStandardMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import { makeDataTexture, makeLayerTexture } from "../../files/bakes/bakedTextures";
import { clonePatched } from "../../shaders/shaderPatch";
import { greatChurchM, greatChurchShare } from "./floodlight";
import { cellPx, stonePictures } from "./painting/paintCells";
import { layStonePhotos } from "./stonePhotos";
import { addOpenwork, addStoneCells, type StoneLook, type StoneTextures } from "./stoneShaders";

/** What all churches and landmarks are drawn with. */
export interface ChurchMaterials {
  /** Material for masonry, roofs and windows: what a face shows is up to its cell. */
  stone: MeshStandardMaterial;
  /** Material for stone that one sees through, like tracery. */
  openwork: MeshStandardMaterial;
}

interface Made {
  materials: ChurchMaterials;
  textures: StoneTextures;
  /** Stone materials by the values in which they differ. */
  variants: Map<string, MeshStandardMaterial>;
  owned: Disposer;
}

interface MaterialLook extends StoneLook {
  /** Factor on the colour of the stone, which its pictures darken. */
  brightness: number;
}

/** Look of a town's great churches. */
const floodlit: MaterialLook = {
  floodlight: greatChurchShare,
  floodlitM: greatChurchM,
  relief: 1,
  lamps: 0.07,
  brightness: 1,
};
const anisotropy = 4;

let made: Made | undefined;

export function* churchMaterials(): Steps<ChurchMaterials> {
  yield* stonePictures.steps();
  return churchMaterialSet();
}

/** Returns the materials at once, without pauses while their pictures are painted. */
export function churchMaterialSet(): ChurchMaterials {
  made ??= make();
  return made.materials;
}

/** Stone that differs from that of churches: most buildings have no floodlight. Freed together with the others. */
export function stoneMaterial(look: Partial<MaterialLook>): MeshStandardMaterial {
  const { stone } = churchMaterialSet();
  const { textures, variants, owned } = made!;
  const whole = { ...floodlit, ...look };
  const key = keyOf(whole);
  const known = variants.get(key);
  if (known) return known;
  const variant = addStoneCells(owned.own(clonePatched(stone)), { ...textures, ...whole });
  variant.color.setScalar(whole.brightness);
  variants.set(key, variant);
  return variant;
}

/** Frees the materials at the end of a world, whose town and landmarks share them. The next use makes new ones. */
export function disposeChurchMaterials(): void {
  layStonePhotos(undefined);
  made?.owned.dispose();
  made = undefined;
}

const keyOf = ({ floodlight, floodlitM, relief, lamps, brightness }: MaterialLook): string =>
  `${floodlight} ${floodlitM} ${relief} ${lamps} ${brightness}`;

/** Each world uploads the pictures again. */
function make(): Made {
  const { colours, normals, tracery } = stonePictures.picture;
  const owned = new Disposer();
  const textures = {
    colours: owned.own(makeLayerTexture(colours, cellPx, true, anisotropy)),
    normals: owned.own(makeLayerTexture(normals, cellPx, false, anisotropy)),
  };
  const map = Object.assign(owned.own(makeDataTexture(tracery, cellPx, cellPx, true)), { anisotropy });
  const stone = owned.own(new MeshStandardMaterial({ name: "city-kirche-stein", vertexColors: true, roughness: 0.88 }));
  const openwork = owned.own(
    new MeshStandardMaterial({
      name: "city-kirche-masswerk",
      map,
      vertexColors: true,
      roughness: 0.9,
      alphaTest: 0.5,
      side: DoubleSide,
    }),
  );
  addStoneCells(stone, { ...textures, ...floodlit });
  return {
    materials: { stone, openwork: addOpenwork(openwork) },
    textures,
    variants: new Map([[keyOf(floodlit), stone]]),
    owned,
  };
}
