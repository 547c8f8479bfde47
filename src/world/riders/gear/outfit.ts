import {
  type Bone,
  BufferAttribute,
  type BufferGeometry,
  type Material,
  type MeshStandardMaterial,
  Vector3,
} from "three";
import type { RiderFigure } from "../../../core/settings";
import { linearColour } from "../../../core/colour";
import { Disposer } from "../../../core/disposer";
import { bikeModelFiles } from "../bikes/models/bikeModelFiles";
import { mapCanonical } from "../body/canonical";
import { kitCut } from "../body/kitCut";
import type { RiderBodyModel } from "../body/riderBodyModel";
import { applyRiderFill } from "../figure/riderFill";
import { riderMaterial } from "../figure/riderMaterial";
import type { KitColors } from "../kitColors";
import type { RiderRig } from "../rig/riderRig";
import { buildGear } from "./buildGear";
import { lensMaterial } from "./buildGlasses";
import { buildShoe } from "./buildShoe";
import { headFits } from "./headFits";
import { buildKitTrims } from "./kitTrims";

export interface OutfitOptions {
  figure: RiderFigure;
  /** Whether this is one's own rider, who is seen from near by for hours. */
  isOwn?: boolean;
  ghost?: Material | undefined;
  hasGlasses?: boolean;
  hair?: string | undefined;
}

/** Factor on the height of shoes: the models' feet are a little flatter than shoes are built. */
const shoeHeight = 0.86;
const femaleHead = new Vector3(0.94, 0.98, 0.97);
const mirroredSky = [0.1, 0.17, 0.26] as const;

/**
 * Everything that hangs on a rider's body: one mesh, and for one's own rider the glass and the trims of the jersey
 * beside it.
 */
export class Outfit {
  /** Material of glass that reflects the sky, on one's own rider only. */
  readonly lens: MeshStandardMaterial | undefined;
  /** Bone of a ponytail, which swings. */
  readonly tail: Bone | undefined;
  readonly #owned = new Disposer();

  constructor(
    rig: RiderRig,
    model: RiderBodyModel,
    kit: KitColors,
    { figure, isOwn = false, ghost, hasGlasses = true, hair }: OutfitOptions,
  ) {
    const { frame, back } = model;
    const material = ghost ?? this.#owned.own(riderMaterial());
    const helmet = bikeModelFiles.helmetFromModel(
      isOwn ? "full" : "lod1",
      kit.helmet,
      frame.head,
      frame.female ? femaleHead : undefined,
    );
    const fits = headFits[frame.female ? "w" : "m"];
    const gear = buildGear(kit, {
      figure,
      isHigh: isOwn,
      anchors: { head: frame.head, headBack: back, helmetFit: fits.helmet, glassesFit: fits.glasses },
      headgear: !helmet,
      glasses: hasGlasses,
      hair,
    });
    const hang = (geometry: BufferGeometry, of = material) => {
      if (geometry.attributes.position.count > 0) rig.attachPivot("Head", geometry, of);
    };
    if (isOwn) applyRiderFill((this.lens = this.#owned.own(lensMaterial(kit))));
    const hangLens = (geometry: BufferGeometry) =>
      hang(ghost || this.lens ? geometry : mirroring(geometry, kit.lens), this.lens);

    if (helmet && frame.female) scaleAbout(gear.head, frame.head, femaleHead);
    hang(gear.head);
    hangLens(gear.lens);
    if (helmet) hang(glossy(helmet.shell, kit.helmet));
    if (helmet && hasGlasses) hangLens(glossy(helmet.visor));
    for (const side of ["l", "r"] as const)
      rig.attachPivot(`foot_${side}`, shoeOf(rig, kit, figure, side, isOwn), material);
    if (gear.hair) {
      const { geo, pivot, swing } = gear.hair;
      const node = rig.attachPivot("Head", geo, material, swing ? pivot : undefined);
      if (swing) this.tail = node;
    }
    rig.wear();
    if (isOwn) addTrims(rig, model, kit, figure, material);
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

function shoeOf(
  { bones }: RiderRig,
  kit: KitColors,
  figure: RiderFigure,
  side: "l" | "r",
  isHigh: boolean,
): BufferGeometry {
  return buildShoe(kit, bones.info(`foot_${side}`).rest, bones.info(`ball_${side}`).rest, kitCut[figure], isHigh).scale(
    1,
    shoeHeight,
    1,
  );
}

/** Lowest point of shoes that stand on the ground, in metres. Only one's own have cleats, which reach below it. */
export const soleOf = (isHigh: boolean): number => (isHigh ? -0.009 * shoeHeight : 0);

function addTrims(
  rig: RiderRig,
  {
    frame,
    hd: {
      canon,
      geos: [geometry],
    },
  }: RiderBodyModel,
  kit: KitColors,
  figure: RiderFigure,
  material: Material,
): void {
  const {
    index,
    attributes: { skinIndex, skinWeight },
  } = geometry;
  const trims = buildKitTrims(
    { positions: canon, index: index?.array, skinIndex, skinWeight },
    kit,
    kitCut[figure],
    true,
  );
  if (trims) rig.wearOnSkin(trims, mapCanonical(frame, trims.attributes.position.array, false), material);
}

function scaleAbout(geometry: BufferGeometry, { x, y, z }: Vector3, scale: Vector3): void {
  geometry.translate(-x, -y, -z).scale(scale.x, scale.y, scale.z).translate(x, y, z);
}

/**
 * Gives the colours of a model's part their fourth value, the gloss. Foam and straps have another colour than the
 * lacquer, and are dull.
 */
function glossy(geometry: BufferGeometry, lacquer?: number): BufferGeometry {
  const { color } = geometry.attributes;
  const [red, green, blue] = linearColour(lacquer ?? 0).map(Math.fround);
  const colours = new Float32Array(4 * color.count);
  for (let i = 0; i < color.count; i++) {
    const own = [color.getX(i), color.getY(i), color.getZ(i)];
    const isDull = lacquer !== undefined && (own[0] !== red || own[1] !== green || own[2] !== blue);
    colours.set([...own, isDull ? 0 : 1], 4 * i);
  }
  return geometry.setAttribute("color", new BufferAttribute(colours, 4));
}

/** Colours the glass as a material of its own would: with its tint, and at the top with the sky. */
function mirroring(geometry: BufferGeometry, colour: number): BufferGeometry {
  const { color, position } = geometry.attributes;
  const light = linearColour(colour);
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox!;
  for (let i = 0; i < color.count; i++) {
    // The arms, which reach back to the ears, don't mirror the sky.
    const isGlass = position.getZ(i) > (min.z + max.z) / 2;
    const sky = isGlass ? ((position.getY(i) - min.y) / Math.max(1e-4, max.y - min.y)) ** 2 : 0;
    for (const [k, channel] of light.entries())
      color.setComponent(i, k, channel * color.getComponent(i, k) + sky * mirroredSky[k]);
  }
  return geometry;
}
