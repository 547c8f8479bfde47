import { type Bone, BufferAttribute, type BufferGeometry, type Material, type MeshStandardMaterial, type SkinnedMesh, Vector3 } from "three";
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
  /** One's own rider, seen from near by for hours. */
  isOwn?: boolean;
  ghost?: Material | undefined;
  hasGlasses?: boolean;
  hair?: string | undefined;
}

/** Bodies are a little flatter than shoes are high. */
const shoeHeight = 0.86;
const femaleHead = new Vector3(0.94, 0.98, 0.97);

/** Everything that hangs on a rider's body: one mesh, and for one's own rider the glass and the trims of the jersey beside it. */
export class Outfit {
  /** Reflects the sky, on one's own rider only. */
  readonly lens: MeshStandardMaterial | undefined;
  /** Hair that swings. */
  readonly tail: Bone | undefined;
  readonly #owned = new Disposer();
  readonly #mesh: SkinnedMesh;
  /** How many corners of the mesh come first, and are only seen from near by; and how many come last, for those far away. */
  readonly #near: number;
  readonly #far: number;

  constructor(rig: RiderRig, model: RiderBodyModel, kit: KitColors, { figure, isOwn = false, ghost, hasGlasses = true, hair }: OutfitOptions) {
    const { frame, back } = model;
    const isHigh = isOwn || ghost !== undefined;
    const material = ghost ?? this.#owned.own(riderMaterial());
    const helmet = ghost ? undefined : bikeModelFiles.helmetFromModel(isOwn ? "full" : "lod1", kit.helmet, frame.head, frame.female ? femaleHead : undefined);
    const fits = headFits[frame.female ? "w" : "m"];
    const gear = buildGear(kit, {
      figure, isHigh, anchors: { head: frame.head, headBack: back, helmetFit: fits.helmet, glassesFit: fits.glasses }, headgear: !(isOwn && helmet), glasses: hasGlasses, hair,
    });
    const hang = (geometry: BufferGeometry, of = material) => {
      const { count } = geometry.index ?? geometry.attributes.position;
      if (count > 0) rig.attachPivot("Head", geometry, of);
      return count;
    };
    const glass = isOwn ? this.#owned.own(lensMaterial(kit, true)) : undefined;
    if (glass) applyRiderFill(glass);
    this.lens = glass;
    const hangLens = (geometry: BufferGeometry) => glass ? (hang(geometry, glass), 0) : hang(ghost ? geometry : tinted(geometry, kit.lens));

    this.#near = helmet ? hang(glossy(helmet.shell)) + (hasGlasses ? hangLens(glossy(helmet.visor)) : 0) : 0;
    for (const side of ["l", "r"] as const) rig.attachPivot(`foot_${side}`, shoeOf(rig, kit, figure, side, isHigh), material);
    if (gear.hair) {
      const { geo, pivot, swing } = gear.hair;
      const node = rig.attachPivot("Head", geo, material, swing ? pivot : undefined);
      if (swing) this.tail = node;
    }
    const wornHere = hang(gear.head);
    const lens = helmet && isOwn ? 0 : hangLens(gear.lens);
    this.#far = helmet && !isOwn ? wornHere + lens : 0;
    const [mesh] = rig.wear().filter((worn) => worn.material === material);
    this.#mesh = mesh;
    this.showNear(true);
    if (isOwn) addTrims(rig, model, kit, figure, material);
  }

  /** Others have a finer helmet when they are near. */
  showNear(isNear: boolean): void {
    if (this.#far === 0) return;
    const { geometry } = this.#mesh;
    const all = geometry.index!.count;
    if (isNear) geometry.setDrawRange(0, all - this.#far);
    else geometry.setDrawRange(this.#near, all - this.#near);
  }

  dispose(): void { this.#owned.dispose(); }
}

function shoeOf({ bones }: RiderRig, kit: KitColors, figure: RiderFigure, side: "l" | "r", isHigh: boolean): BufferGeometry {
  return buildShoe(kit, bones.info(`foot_${side}`).rest, bones.info(`ball_${side}`).rest, kitCut[figure], isHigh).scale(1, shoeHeight, 1);
}

/** How far below the ground the soles of such shoes reach: only one's own have cleats. */
export const soleOf = (isHigh: boolean): number => isHigh ? -0.009 * shoeHeight : 0;

function addTrims(rig: RiderRig, { frame, hd: { canon, geos: [geometry] } }: RiderBodyModel, kit: KitColors, figure: RiderFigure, material: Material): void {
  const { index, attributes: { skinIndex, skinWeight } } = geometry;
  const trims = buildKitTrims({ positions: canon, index: index?.array, skinIndex, skinWeight }, kit, kitCut[figure], true);
  if (trims) rig.wearOnSkin(trims, mapCanonical(frame, trims.attributes.position.array, false), material);
}

const lacquer = 1;

/** Gives the colours of a model's part their fourth value. */
function glossy(geometry: BufferGeometry): BufferGeometry {
  const { color } = geometry.attributes;
  const colours = Float32Array.from({ length: 4 * color.count }, (_, i) => i % 4 === 3 ? lacquer : color.getComponent(Math.floor(i / 4), i % 4));
  return geometry.setAttribute("color", new BufferAttribute(colours, 4));
}

/** What a material of its own would do to the glass. */
function tinted(geometry: BufferGeometry, colour: number): BufferGeometry {
  const { color } = geometry.attributes;
  const light = linearColour(colour);
  for (let i = 0; i < color.count; i++) for (const [k, channel] of light.entries()) color.setComponent(i, k, channel * color.getComponent(i, k));
  return geometry;
}
