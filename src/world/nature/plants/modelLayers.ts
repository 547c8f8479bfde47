import { type BufferGeometry, Color, type HSL, type Material, Vector3 } from "three";
import { luminance } from "../../../core/colour";
import type { Steps } from "../../../core/steps";
import type { WorldModels } from "../../landscape/buildSite";
import {
  isLeafy,
  leafWoodColors,
  modelGeometry,
  type ModelGeometryOptions,
  modelTriangles,
} from "../../files/models/modelGeometry";
import type { WorldModel } from "../../files/models/worldModel";
import type { ThemePreset } from "../../records";
import { isTree, type PlantKind, type PlantModelEntry } from "../plantCatalog";
import { VegetationLayer, type VegetationProfile } from "./layer/vegetationLayer";
import type { Variety } from "./layer/plantMesh";
import { sunkM } from "./placement/rocksOnGround";
import type { ModelShare } from "./placement/splitByModel";
import { colours, type PlantForm } from "./plantKinds";
import { fullModelRadius, heavyModelRadius, isLowVegetation, midStageRadius } from "./radii";
import { autumnPalette, isTurning } from "./seasons";
import { farForkedGeometry } from "./shapes/farForked";
import { farTreeGeometry } from "./shapes/farTree";
import { bluntEdge } from "./shapes/rocks";
import { softStone } from "./shapes/softStone";
import { fewerSprays, markClosed, markSnow, markSprays } from "./shapes/sprays";
import { themeClimate } from "./themeClimate";
import { standIns } from "./vegetationModels";

/**
 * Trees without a light form are their own far form up to this number of triangles; bushes with more count as heavy.
 */
const lightTriangles = 650;
const heavyTriangles = 1200;
/**
 * Sprays of leaves that a bush keeps in the distance: more if it has no light form, as its far form then begins nearer
 * to the rider.
 */
const farBushSprays = { afterLight: 80, afterFull: 110 };
/** Factor on the colour of boulders in a canyon, which are as dark as the walls that they have fallen from. */
const canyonRock = 0.7;
/** Share of a rock that lies in the ground. */
const sunkShare = 0.15;
/** Share of a bush or a cactus that lies in the ground in the distance, where the ground is coarse. */
const sunkFarShare = 0.06;

/** Radius of a trunk's foot as a share of the crown's. */
const trunkShare = 0.2;

/** Height in metres below which trees are mostly those that people plant for fruit and rods. */
const plantedM = 6.5;

const modelPalette = colours([0xffffff, 0xf1f6e6, 0xe4ecd8, 0xfff3df, 0xeaf0f4]);

/** Tints of rimed bushes: in the warm ones of spring, rime would look like blossom. */
const rimePalette = colours([0xffffff, 0xf2f6fa, 0xe2eaf1, 0xf8fafc, 0xeaf0f4]);

/** Tints of plants in deserts, whose leaves lose most of their green to dust and wax. */
const dryPalette = colours([0xf0dcd2, 0xe6d6c6, 0xf4dfc8, 0xdccec6, 0xead9d0]);

/** Tints of bushes. Below trees they grow dark leaves: in the tints of crowns they would glow before a wood. */
const bushPalette = colours([0xe4e9d8, 0xc4cfb4, 0xd4d9be, 0xb2c0a2, 0xcad3c6]);

/** Tints of poplars: beside cypresses, they would glow in those of other crowns. */
const columnPalette = modelPalette.map((colour) => colour.clone().multiplyScalar(0.78));

/** Tints of cypresses: in the sun, their dark green turns to olive. */
const scalyPalette = colours([0xe6e2c6, 0xd8dabe, 0xeee6c4, 0xd4d8c2, 0xe4debe]);

/** Whether the leaves of a model are loose sprays. Those of palms, for example, have a shape of their own. */
const hasSprays = ({ parts }: WorldModel): boolean => parts.some(({ name }) => name === "leaves_sprays");

/**
 * Whether a plant is a cactus or the like, without wood and twigs: wrapped as a crown, its columns would look like a
 * paddle.
 */
const isFleshy = ({ parts }: WorldModel): boolean =>
  parts.every(({ name }) => name === "leaves" || name === "leaves_bluete");

/**
 * Whether a tree has its leaves in balls at the ends of bare limbs, as Joshua trees do: one crown around them all would
 * look like an umbrella.
 */
const isForked = ({ name }: PlantModelEntry): boolean => name.startsWith("nb_josuabaum");

/** Share of the plants that plain machines draw. */
export const lowModeDensity: Readonly<Partial<Record<string, number>>> = {
  broadleaf: 0.8,
  pine: 0.85,
  poplar: 0.8,
  bush: 0.55,
  rock: 0.6,
  dune: 0.6,
};

/** Lightens very dark leaves, or they would be black holes in a wood. */
export function liftDarkColour(colour: Color): Color {
  const light = luminance([colour.r, colour.g, colour.b]);
  if (light <= 0 || light >= 0.1) return colour;
  const { h, s, l } = colour.multiplyScalar(0.1 / light).getHSL({} as HSL);
  return colour.setHSL(h, Math.min(1, 1.15 * s), l);
}

/** Gives a plain form the colours of a model, with snow on top of it. */
export function recolourFarGeometry(g: BufferGeometry, leaf: Color, wood: Color, snow?: Color): BufferGeometry {
  const { position, color, aLeaf } = g.attributes;
  g.computeBoundingBox();
  const top = Math.max(0.01, g.boundingBox!.max.y);
  for (let i = 0; i < position.count; i++) {
    const isLeaf = aLeaf.getX(i) > 0.5;
    const { r, g: green, b } = snow && position.getY(i) > 0.3 * top ? snow : isLeaf ? leaf : wood;
    const light = isLeaf ? 0.75 + (0.3 * position.getY(i)) / top : 1;
    color.setXYZ(i, r * light, green * light, b * light);
  }
  return g;
}

/** Stretches a form into the box of another one, so that nobody sees the change between them. */
export function fitToBox(g: BufferGeometry, target: BufferGeometry): BufferGeometry {
  g.computeBoundingBox();
  target.computeBoundingBox();
  const [own, wanted] = [g.boundingBox!, target.boundingBox!];
  if (own.isEmpty() || wanted.isEmpty()) return g;
  const [size, room, foot, place] = [
    own.getSize(new Vector3()),
    wanted.getSize(new Vector3()),
    own.getCenter(new Vector3()),
    wanted.getCenter(new Vector3()),
  ];
  const least = 0.001;
  g.translate(-foot.x, -own.min.y, -foot.z)
    .scale(room.x / Math.max(least, size.x), room.y / Math.max(least, size.y), room.z / Math.max(least, size.z))
    .translate(place.x, wanted.min.y, place.z);
  g.computeBoundingBox();
  return g;
}

/**
 * How much trees of one model differ: most of all cypresses, which are all of one model and stand in rows, then small
 * trees, which stand in rows along roads.
 */
function varietyOf({ isScaly, h }: PlantModelEntry, kind: PlantKind): Variety | undefined {
  if (isScaly) return { height: 0.7, girth: 0.5, lean: 0.12 };
  const share = kind === "broadleaf" && h < plantedM ? 0.32 : 0.2;
  return isTree(kind) ? { height: share, girth: share, lean: 0.09 } : undefined;
}

export interface ModelLayersOptions {
  form: PlantForm;
  /** Only those whose models have been loaded. */
  entries: readonly PlantModelEntry[];
  models: WorldModels;
  theme: ThemePreset;
  profile: VegetationProfile;
  /** Material of trees with scales in place of leaves, such as cypresses. */
  scaly: Material;
}

function radiusOf({ h }: PlantModelEntry, { size: { x, y, z } }: WorldModel): number {
  return y > 0 ? ((Math.max(x, z) / 2) * h) / y : 0;
}

/**
 * Shares plants out among models, the same on every machine. Where a plant's own model isn't drawn, a similar one takes
 * its place, scaled so that it is no higher or wider.
 */
export function modelShares(
  entries: readonly PlantModelEntry[],
  drawn: readonly PlantModelEntry[],
  models: WorldModels,
): ModelShare[] {
  const radii = new Map(entries.map((entry) => [entry, radiusOf(entry, models.get(entry.name)!)]));
  return standIns(entries, drawn).map((list, i) => {
    const [own, other] = [entries[i], drawn[list]];
    const shrunk = Math.min(own.h / other.h, radii.get(own)! / Math.max(0.01, radii.get(other)!));
    return {
      radius: radii.get(own)! / Math.max(0.01, shrunk),
      weight: own.w ?? 1,
      woodWeight: own.wood ?? own.w ?? 1,
      size: (own.s ?? 1) * shrunk,
      list,
    };
  });
}

/** A layer with the radius of its model at scale 1. */
export interface ModelLayer {
  layer: VegetationLayer;
  radiusM: number;
}

/** One layer for each model of a kind. */
export function* modelLayers({
  form,
  entries,
  models,
  theme,
  profile,
  scaly,
}: ModelLayersOptions): Steps<ModelLayer[]> {
  const { kind, material, shadow, nearF, farF, budget } = form;
  const isRock = kind === "rock";
  const isBush = kind === "bush";
  const isDry = themeClimate(theme.id) === "dry";
  const isRimed = themeClimate(theme.id) === "frost";
  const hasFar = form.far !== undefined;
  // Plain far form. Trees have none: they keep the outline of their own model.
  const simple = isRock || isBush || kind === "reed" ? form.far?.() : undefined;
  const capacity = (most: number, rest: number) => Math.round((most * budget) / entries.length) + rest;
  const { treeNear, treeFar, modelNear } = profile;

  const ownPalette = kind === "poplar" ? columnPalette : !isBush ? modelPalette : isRimed ? rimePalette : bushPalette;
  const palette = isTurning(theme.id, kind) ? autumnPalette : isDry && !isRock ? dryPalette : ownPalette;

  const made: ModelLayer[] = [];
  for (const entry of entries) {
    yield;
    const model = models.get(entry.name)!;
    const options: ModelGeometryOptions = {
      height: entry.h,
      windFrom: kind === "pine" ? 0.25 : 0.35,
      tint: (colour, part) => {
        if (isLeafy(part)) {
          liftDarkColour(colour);
          // Beside meadows, needles without any red would look blue.
          if (kind === "pine" && colour.g > colour.b) colour.r += 0.22 * (colour.g - colour.r);
        } else if (isRock && isDry) {
          colour.multiplyScalar(canyonRock);
        }
      },
    };
    // A light form takes its colours from the full one, as the means of its own parts differ: otherwise a tree would
    // turn greener while one looks at it.
    const tint: ModelGeometryOptions["tint"] = (colour, part) => {
      const full = model.parts.find(({ name }) => name === part.name) ?? part;
      options.tint?.(colour.copy(full.color), full);
    };
    const shapeOf = (of: WorldModel) => {
      const shape = modelGeometry(of, { ...options, tint });
      return isRock ? softStone(shape, isDry ? undefined : bluntEdge).translate(0, -sunkShare * entry.h, 0) : shape;
    };
    const near = shapeOf(model);
    const light = hasFar && entry.low ? models.get(entry.low) : undefined;
    const mid = light && shapeOf(light);
    const isOwnFar = !mid && !simple && modelTriangles(model) <= lightTriangles;
    if (hasSprays(model)) markSprays(near, false);
    if (light && mid && hasSprays(light)) markSprays(mid, true);
    // Marks fronds and dagger-shaped leaves as closed. They look up, so that from the road all of them would otherwise
    // count as the torn outline of a crown.
    if (!hasSprays(model)) for (const shape of [near, ...(mid ? [mid] : [])]) markClosed(shape);
    markSnow(near, model.parts);
    if (light && mid) markSnow(mid, light.parts);
    const farShape = () => {
      if (isOwnFar) return near;
      // Rocks keep their light form: there are few of them, and one that changed its outline would be seen to melt.
      if (mid && isRock) return mid;
      if (mid && isFleshy(light!)) return mid.clone().translate(0, -sunkFarShare * entry.h, 0);
      if (isBush && hasSprays(model))
        return fitToBox(fewerSprays(near, mid ? farBushSprays.afterLight : farBushSprays.afterFull), near).translate(
          0,
          -sunkFarShare * entry.h,
          0,
        );
      if (!simple && isForked(entry)) return farForkedGeometry(mid ?? near);
      if (!simple) return farTreeGeometry(mid ?? near, profile.shadowR > 0, isRimed && kind !== "pine");
      return kind === "reed" ? fitToBox(simple.clone(), near) : farLump(simple, model, near, isRock, isDry);
    };
    const far = hasFar ? farShape() : undefined;
    const isHeavy =
      !mid && far !== undefined && !isOwnFar && modelTriangles(model) > (isBush ? lightTriangles : heavyTriangles);

    const usualR = Math.min(treeNear, modelNear) * nearF;
    const nearR = mid
      ? fullModelRadius(profile) * nearF
      : isHeavy
        ? Math.min(usualR, heavyModelRadius(profile, nearF))
        : usualR;
    const layer = new VegetationLayer({
      near,
      far,
      material: entry.isScaly ? scaly : material,
      shadow,
      palette: entry.isScaly ? scalyPalette : palette,
      nearR,
      nearF,
      fromModel: true,
      farR: Math.max(mid ? usualR : nearR, treeFar * farF),
      nearCapacity: capacity(mid ? 2000 : 4000, 200),
      farCapacity: Math.round(16_000 * budget),
      mid: mid && { geometry: mid, endR: midStageRadius(profile, nearF), capacity: capacity(8000, 400) },
      variety: varietyOf(entry, kind),
    });
    layer.heavy = isHeavy;
    // Large rocks keep their full form for longer: one as high as a house would otherwise fill a quarter of the picture
    // while it changes.
    if (isRock) layer.bulk = Math.max(1, entry.h / 1.5);
    layer.group.name = entry.name;
    const radiusM = radiusOf(entry, model);
    // Cacti are nearly as wide on the ground as above it.
    const footShare = isRock ? 1 : isDry && isFleshy(model) ? 0.9 : isBush || isFleshy(model) ? 0.5 : trunkShare;
    // Low stones have no dark disc around their foot: only their tips look out of the ground.
    if (kind !== "reed" && !(isRock && entry.h < sunkM)) layer.footM = footShare * radiusM;
    if (isTree(kind) && !isLowVegetation(profile)) layer.crown = { heightM: entry.h, girth: radiusM / entry.h };
    made.push({ layer, radiusM });
  }
  simple?.dispose();
  return made;
}

/** Makes the far form of rocks and bushes: a plain shape of the model's size and colour. */
function farLump(
  simple: BufferGeometry,
  model: WorldModel,
  like: BufferGeometry,
  isRock: boolean,
  isDry: boolean,
): BufferGeometry {
  const { leaf, wood } = leafWoodColors(model);
  if (isRock && isDry) wood.multiplyScalar(canyonRock);
  const snow = model.parts.find(({ name }) => name === "schnee")?.color;
  return fitToBox(
    recolourFarGeometry(simple.clone(), isRock ? wood : liftDarkColour(leaf).multiplyScalar(1.2), wood, snow),
    like,
  );
}
