import { Color, Vector3 } from "three";
import { modelGeometry, type ModelGeometryOptions } from "../../files/models/modelGeometry";
import type { HeightAt, WorldModels } from "../../landscape/buildSite";
import type { Crop, WorldLayout } from "../../records";
import { placementGroups } from "../../scenery/catalog/placementGroups";
import { plotHash, tileM } from "../../space/cells";
import { hash3 } from "../../space/random";
import { CropLattice, vinesToM } from "../../terrain/cropLattice";
import { cropColours } from "../../terrain/surface/cropUniforms";
import { VegetationLayer, type VegetationProfile } from "./layer/vegetationLayer";
import { hasDiscs, markDiscs } from "./materials/sunflowerMaterial";
import type { PlantMaterials } from "./plantKinds";
import { isLowVegetation } from "./radii";

type CropKind = Crop["kind"];

const tilesOf: Partial<Record<CropKind, readonly string[]>> = {
  wheat: ["fa_field_wheat", "fa_field_lavender"],
  corn: ["fa_field_corn"],
  rapeseed: ["fa_field_rapeseed"],
  green: ["fa_field_sunflower"],
  vines: ["fa_vineyard_block"],
};
const usualCellM = 20;
/** Metres from the road where models begin to cover the fields: nearer, plants stand one by one. */
const fromM = 40;
const toM = 260;
const leastSunkM = 0.08;
/**
 * Share of a model's height that is sunk into the ground in a field's outermost squares, or the field would end like a
 * cut cake. Grain has the smoothest sides and is sunk deepest; where leaves cover the sides, a field may end high.
 */
const [usualSunk, ripeSunk, leafySunk] = [0.6, 0.84, 0.08];
/** Share of the height that is sunk in all other squares of a ripe field. */
const innerRipeSunk = 0.6;
const diagonals = [
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
] as const;
/**
 * Crops whose first model in `tilesOf` takes the colour of its field, as ripe fields are one colour up to their end.
 * With colours of their own, these models would be a rug with white spots.
 */
const ripe: readonly CropKind[] = ["wheat", "rapeseed"];
const likeField = 0.85;
/** Factor on the colours of all other models: inside of their rows they are darker than the ground around them. */
const brighter = 1.2;

export const fieldTileRadii = (profile: VegetationProfile): [near: number, far: number] =>
  isLowVegetation(profile) ? [0, 0] : [Math.min(profile.modelNear, 130), Math.min(profile.treeFar, 620)];

/** One model that covers a square of a field. */
export interface FieldTile<L = VegetationLayer> {
  layer: L;
  scale: number;
  cellM: number;
  /** Metres that it is sunk into the ground; `outerSunkM` is for a field's outermost squares. */
  sunkM: number;
  outerSunkM: number;
}
export type FieldTiles<L = VegetationLayer> = ReadonlyMap<CropKind, readonly FieldTile<L>[]>;

/** Makes the models that cover the farther fields of a theme; none on plain machines and in the city. */
export function makeFieldTiles(
  { theme, def }: WorldLayout,
  models: WorldModels,
  materials: PlantMaterials,
  profile: VegetationProfile,
  heightAt: HeightAt,
): FieldTiles {
  const made = new Map<CropKind, FieldTile[]>();
  const { fields } = theme;
  if (!fields || def.city || isLowVegetation(profile)) return made;
  const grown = new Set(fields.crops.map(({ kind }) => kind));
  for (const { name, heightM, lowName } of placementGroups(theme.id).get("fieldTile") ?? []) {
    const model = models.get(name);
    const kinds = [...grown].filter((kind) => tilesOf[kind]?.includes(name));
    if (!model || kinds.length === 0) continue;
    const [soil, row] = cropColours(fields.crops.find(({ kind }) => kind === kinds[0])!);
    const field = soil.lerp(row, 0.45);
    const isRipe = ripe.includes(kinds[0]) && tilesOf[kinds[0]]![0] === name;
    const options: ModelGeometryOptions = {
      height: heightM,
      windFrom: 0.3,
      ...(isRipe
        ? {
            tint: (colour) => {
              colour.lerp(field, likeField);
            },
            leaf: () => false,
          }
        : {
            tint: (colour) => {
              colour.multiplyScalar(brighter);
            },
          }),
    };
    const near = markDiscs(modelGeometry(model, options), model.parts);
    const light = lowName === undefined ? undefined : models.get(lowName);
    const isLeafy = hasDiscs(model.parts);
    near.computeBoundingBox();
    const { x, y, z } = near.boundingBox!.getSize(new Vector3());
    const sizeM = Math.max(x, z) || usualCellM;
    const [nearR, farR] = fieldTileRadii(profile);
    const layer = new VegetationLayer({
      near,
      far: light && markDiscs(modelGeometry(light, options), light.parts),
      material: isLeafy ? materials.sunflower : materials.crop,
      palette: [new Color(0xffffff)],
      nearR,
      farR,
      nearCapacity: 1024,
      farCapacity: 4096,
      fromModel: true,
    });
    layer.radii = fieldTileRadii;
    layer.ground = heightAt;
    layer.group.name = name;
    for (const kind of kinds) {
      const [scale, cellM] =
        kind === "vines" ? [1, Math.max(4, Math.round(sizeM))] : [usualCellM / Math.max(1, sizeM), usualCellM];
      const tallM = y * scale;
      made.set(kind, [
        ...(made.get(kind) ?? []),
        {
          layer,
          scale,
          cellM,
          sunkM: isRipe ? innerRipeSunk * tallM : leastSunkM,
          outerSunkM: (isLeafy ? leafySunk : isRipe ? ripeSunk : usualSunk) * tallM,
        },
      ]);
    }
  }
  return made;
}

/**
 * Covers the fields of one tile of the land, each plot with one kind of model. Returns x, y, z, yaw, scale and pick of
 * each piece.
 */
export function cropFieldTile<L>(
  { theme, def: { seed }, grid, field }: Pick<WorldLayout, "theme" | "def" | "grid" | "field">,
  tiles: FieldTiles<L>,
  heightAt: HeightAt,
  ix: number,
  iz: number,
): Map<L, number[]> {
  const lists = new Map<L, number[]>([...tiles.values()].flat().map(({ layer }) => [layer, []]));
  const { fields } = theme;
  if (!fields || lists.size === 0) return lists;
  const lattice = new CropLattice(fields, seed);
  const { ca, sa, margin } = lattice;
  const angle = (fields.angle * Math.PI) / 180;
  const corners = [0, 1].flatMap((i) =>
    [0, 1].map((j) => {
      const [x, z] = [(ix + i) * tileM, (iz + j) * tileM];
      return [x * ca + z * sa, -x * sa + z * ca];
    }),
  );
  const [us, vs] = [0, 1].map((axis) => corners.map((corner) => corner[axis]));
  const middleOf = (cellM: number, i: number, j: number) => {
    const [u, v] = [(i + 0.5) * cellM, (j + 0.5) * cellM];
    return [u * ca - v * sa, u * sa + v * ca];
  };
  const pieceAt = (cellM: number, i: number, j: number) => {
    const [x, z] = middleOf(cellM, i, j);
    const roadM = grid.dRoadAt(x, z);
    if (roadM < fromM + 0.6 * cellM || roadM > toM) return;
    const plot = lattice.at(x, z);
    if (plot.edge < 0.5 * cellM + margin) return;
    const { kind } = fields.crops[lattice.cropOf(plot.pick)];
    const isVines = kind === "vines";
    const choice = tiles.get(kind)?.filter((tile) => tile.cellM === cellM) ?? [];
    if (choice.length === 0 || (isVines && roadM < vinesToM + 0.6 * cellM)) return;
    const id = (7919 * plot.i + 104_729 * plot.j) % 1_000_003;
    // Half of the plots with sunflowers have been harvested.
    if (kind === "green" && hash3(id, 7, seed) > 0.5) return;
    const { layer, scale, sunkM, outerSunkM } =
      choice[Math.min(choice.length - 1, Math.floor(hash3(id, 3, seed) * choice.length))];
    const slope = grid.slopeAt(x, z);
    const y = heightAt(x, z);
    const water = field.waterAt(x, z);
    if (slope > (isVines ? 0.08 : 0.09) || (water !== undefined && y < water + 0.5)) return;
    const isAlongV = plotHash(plot.j + 3, plot.i) >= 0.5;
    const isOuter = !isVines && (plot.edge < 1.5 * cellM + margin || roadM < fromM + 1.6 * cellM);
    return {
      layer,
      isVines,
      item: [x, y - (isOuter ? outerSunkM : sunkM), z, isAlongV ? -angle : Math.PI / 2 - angle, scale, 0.5],
    };
  };
  for (const cellM of new Set([...tiles.values()].flat().map((tile) => tile.cellM))) {
    for (let i = Math.floor(Math.min(...us) / cellM); i * cellM < Math.max(...us); i++) {
      for (let j = Math.floor(Math.min(...vs) / cellM); j * cellM < Math.max(...vs); j++) {
        const [x, z] = middleOf(cellM, i, j);
        if (Math.floor(x / tileM) !== ix || Math.floor(z / tileM) !== iz) continue;
        const piece = pieceAt(cellM, i, j);
        if (!piece) continue;
        // Vines need three neighbours that make a square with them: hills are level enough in a few spots only, and a
        // lone block would stand on the slope.
        const isInSquare = (di: number, dj: number) =>
          pieceAt(cellM, i + di, j) && pieceAt(cellM, i, j + dj) && pieceAt(cellM, i + di, j + dj);
        if (piece.isVines && !diagonals.some(([di, dj]) => isInSquare(di, dj))) continue;
        lists.get(piece.layer)!.push(...piece.item);
      }
    }
  }
  return lists;
}
