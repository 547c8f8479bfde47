import {
  BufferAttribute,
  BufferGeometry,
  Color,
  DynamicDrawUsage,
  type Group,
  InstancedBufferAttribute,
  InstancedMesh,
  Sphere,
  Vector3,
} from "three";
import type { SightData } from "../../landscape/buildSite";
import type { BakedStyle } from "./bake/bakeStyle";
import { unmirroredLayer } from "../../shaders/mirrors";
import { crowdMaterials } from "./crowdMaterial";
import { NearFigure } from "./nearFigure";
import { parkedBelowM, peopleBudget } from "./peopleBudget";
import { type Person, writeStand } from "./person";
import type { Tints } from "./memberLook";
import { type TintSlot, tintSlots } from "./styles";

export interface CrowdDetail {
  /** Metres from the camera at which the simple form takes over. */
  simpleM?: number;
  isTwoSided: boolean;
  /** Number of people of each style who get a body of their own near the camera. */
  nearFigures: number;
  castsShadows: boolean;
  isPooled: boolean;
}

const nearM = 14;
/**
 * Metres added to the distance within which people have full forms. The shader decides for itself who is close enough,
 * and may need one more than was counted. Whom the camera can't see needs none.
 */
const marginM = 1;
const colour = new Color();

/**
 * Everybody of one style in a crowd, drawn at once. Where only some of many are near, they alone are drawn in their
 * full form. Shadows are always of the simple one.
 */
export class StyleMesh {
  readonly #mesh: InstancedMesh;
  readonly #close: InstancedMesh | undefined;
  #shownCount = 0;
  /** Whether all are close, so that nobody's simple form is seen. */
  #areAllClose = false;
  readonly #anim: InstancedBufferAttribute;
  readonly #tints: Record<"aTop" | "aCoat" | "aSkin" | "aHair", InstancedBufferAttribute>;
  readonly #figures: NearFigure[] = [];
  readonly #chosen: Person[] = [];
  /** Squared distances of those in `#chosen`. */
  readonly #aways: Float64Array;
  readonly #bounds: Sphere;
  readonly #elapsed = new Float64Array(1);

  constructor(
    private readonly baked: BakedStyle,
    private readonly people: readonly Person[],
    private readonly group: Group,
    private readonly detail: CrowdDetail,
  ) {
    const { length } = people;
    this.#aways = new Float64Array(detail.nearFigures);
    const perPerson = (size: number) => new InstancedBufferAttribute(new Float32Array(size * length), size);
    this.#anim = perPerson(3).setUsage(DynamicDrawUsage);
    this.#tints = { aTop: perPerson(4), aCoat: perPerson(4), aSkin: perPerson(4), aHair: perPerson(4) };
    const geometry = ownCopy(baked.geometry).setAttribute("aAnim", this.#anim);
    for (const [name, attribute] of Object.entries(this.#tints)) geometry.setAttribute(name, attribute);

    const { material, shadow } = crowdMaterials(baked, detail.simpleM, detail.isTwoSided);
    const mesh = (this.#mesh = new InstancedMesh(geometry, material, length));
    mesh.name = `passanten-${baked.style.id}`;
    mesh.customDepthMaterial = shadow;
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    mesh.castShadow = detail.castsShadows;
    mesh.receiveShadow = true;
    mesh.frustumCulled = detail.isPooled;
    // `#bound` writes the mesh's place straight into its matrix: setting `position` would leave garbage.
    mesh.matrixAutoUpdate = false;
    mesh.boundingSphere = this.#bounds = new Sphere(new Vector3(0, baked.style.heightM / 2, 0), 0);
    (mesh.userData as SightData).sight = null;
    // Beside a road, the verge hides people from all water, so mirrors leave them out.
    if (detail.isPooled) mesh.layers.set(unmirroredLayer);
    if (detail.isPooled && baked.lod) this.#close = this.#splitForms();
    group.add(mesh);

    for (let i = 0; i < Math.min(detail.nearFigures, length); i++) {
      const figure = new NearFigure(baked, detail.castsShadows);
      this.#figures.push(figure);
      group.add(figure.mesh);
    }
    if (!detail.isPooled) for (const [slot, person] of people.entries()) this.#seat(person, slot);
  }

  update(elapsedS: number, eye: Vector3 | undefined): void {
    const { people } = this;
    this.#elapsed[0] = elapsedS;
    if (this.detail.isPooled) this.#seatShown();
    this.#bound();
    if (eye && this.#figures.length > 0) this.#giveFigures(eye);
    for (let i = 0; i < people.length; i++) if (people[i].slot >= 0) this.#move(people[i]);
    this.#anim.needsUpdate = true;
    this.#mesh.instanceMatrix.needsUpdate = true;
  }

  dispose(): void {
    for (const figure of this.#figures) figure.dispose();
    this.#mesh.geometry.dispose();
    this.#mesh.dispose();
    this.#close?.dispose();
  }

  /**
   * Lets the mesh draw simple forms from now on. Returns a second one, which draws the full forms of the same people.
   */
  #splitForms(): InstancedMesh {
    const {
      baked: {
        mesh: { full, index },
      },
    } = this;
    const { geometry, material, instanceMatrix, boundingSphere } = this.#mesh;
    const close = new InstancedMesh(geometry, material, 0);
    const drawSimple = () => {
      geometry.setDrawRange(full.index, index.length - full.index);
    };
    drawSimple();
    close.onBeforeRender = () => {
      geometry.setDrawRange(0, full.index);
    };
    close.onAfterRender = drawSimple;
    // Shadows always need the simple forms. So the mesh stays visible, and only the picture leaves them out.
    this.#mesh.onBeforeRender = () => {
      if (this.#areAllClose) this.#mesh.count = 0;
    };
    this.#mesh.onAfterRender = () => {
      this.#mesh.count = this.#shownCount;
    };
    Object.assign(close, {
      name: "passanten-close",
      instanceMatrix,
      boundingSphere,
      receiveShadow: true,
      matrixAutoUpdate: false,
      visible: false,
    });
    close.layers.mask = this.#mesh.layers.mask;
    (close.userData as SightData).sight = null;
    this.#mesh.add(close);
    return close;
  }

  /** Gives all who are shown their slots, one after another. Those close by come first. */
  #seatShown(): void {
    for (const person of this.people) if (!person.isShown) person.slot = -1;
    const close = this.#close ? this.#seatThose(true, 0) : 0;
    const count = this.#seatThose(false, close);
    if (this.#close) {
      this.#close.count = close;
      this.#close.visible = close > 0;
      this.#areAllClose = this.#seesNoneFar();
    }
    this.#mesh.count = this.#shownCount = count;
    this.#mesh.visible = count > 0;
  }

  #seatThose(areClose: boolean, from: number): number {
    let count = from;
    for (const person of this.people) {
      if (!person.isShown || (this.#close !== undefined && this.#isClose(person, marginM)) !== areClose) continue;
      if (person.slot !== count) this.#seat(person, count);
      count++;
    }
    return count;
  }

  #seesNoneFar(): boolean {
    for (const person of this.people) if (person.isShown && !this.#isClose(person, -marginM)) return false;
    return true;
  }

  #isClose({ numbers }: Person, moreM: number): boolean {
    const { elements: e } = this.group.matrixWorld;
    const x = e[0] * numbers[0] + e[4] * numbers[1] + e[8] * numbers[2] + e[12];
    const y = e[1] * numbers[0] + e[5] * numbers[1] + e[9] * numbers[2] + e[13];
    const z = e[2] * numbers[0] + e[6] * numbers[1] + e[10] * numbers[2] + e[14];
    return peopleBudget.seesWithin(x, y, z, (this.detail.simpleM ?? Infinity) + moreM);
  }

  #seat(person: Person, slot: number): void {
    person.slot = slot;
    const { tints, cut } = person;
    const { aTop, aCoat, aSkin, aHair } = this.#tints;
    writeTint(tints, tintSlots.top, aTop, slot);
    writeTint(tints, tintSlots.coat, aCoat, slot);
    writeTint(tints, tintSlots.skin, aSkin, slot);
    writeTint(tints, tintSlots.hair, aHair, slot);
    // The lower half's colour fills what the others leave free.
    linearTint(tints[tintSlots.bottom]);
    aTop.setW(slot, colour.r);
    aCoat.setW(slot, colour.g);
    aSkin.setW(slot, colour.b);
    aHair.setW(slot, cut);
    for (const attribute of [aTop, aCoat, aSkin, aHair]) attribute.needsUpdate = true;
  }

  /**
   * Moves the mesh to the middle of its people, and fits its bounds around them. Far out in a world, numbers on the
   * graphics card are too coarse for steps.
   */
  #bound(): void {
    let minX = Infinity;
    let minY = Infinity;
    let minZ = Infinity;
    let maxX = -Infinity;
    let maxY = -Infinity;
    let maxZ = -Infinity;
    for (const { slot, x, y, z } of this.people) {
      if (slot < 0 || y < parkedBelowM) continue;
      minX = Math.min(minX, x);
      minY = Math.min(minY, y);
      minZ = Math.min(minZ, z);
      maxX = Math.max(maxX, x);
      maxY = Math.max(maxY, y);
      maxZ = Math.max(maxZ, z);
    }
    if (minX > maxX) return;
    const { matrix } = this.#mesh;
    matrix.elements[12] = (minX + maxX) / 2;
    matrix.elements[13] = (minY + maxY) / 2;
    matrix.elements[14] = (minZ + maxZ) / 2;
    this.#mesh.matrixWorldNeedsUpdate = true;
    this.#bounds.radius =
      Math.sqrt((maxX - minX) ** 2 + (maxY - minY) ** 2 + (maxZ - minZ) ** 2) / 2 + 1.2 * this.baked.style.heightM;
  }

  /** Gives bodies of their own to those nearest the eye. Whoever keeps one isn't dressed anew. */
  #giveFigures(eye: Vector3): void {
    const chosen = this.#chosen;
    const { length } = this.#figures;
    const aways = this.#aways;
    const { elements: e } = this.group.matrixWorld;
    let count = 0;
    for (const person of this.people) {
      if (person.slot < 0) continue;
      const { numbers } = person;
      const dx = e[0] * numbers[0] + e[4] * numbers[1] + e[8] * numbers[2] + e[12] - eye.x;
      const dz = e[2] * numbers[0] + e[6] * numbers[1] + e[10] * numbers[2] + e[14] - eye.z;
      const away = dx * dx + dz * dz;
      if (away > nearM * nearM) continue;
      let place = count;
      while (place > 0 && aways[place - 1] > away) place--;
      if (place >= length) continue;
      if (count < length) count++;
      for (let i = count - 1; i > place; i--) {
        chosen[i] = chosen[i - 1];
        aways[i] = aways[i - 1];
      }
      chosen[place] = person;
      aways[place] = away;
    }
    if (chosen.length > count) chosen.length = count;
    for (const figure of this.#figures) if (figure.person && !chosen.includes(figure.person)) figure.release();
    for (const person of chosen) if (!person.figure) this.#freeFigure()?.take(person);
  }

  #freeFigure(): NearFigure | undefined {
    for (const figure of this.#figures) if (!figure.person) return figure;
    return undefined;
  }

  #move(person: Person): void {
    const { clips } = this.baked;
    const clip = clips[person.clip] ?? clips.Idle ?? clips.Walk;
    if (!clip) return;
    person.advance(this.#elapsed, clip, this.baked);
    const { slot } = person;
    this.#anim.set(person.shown, 3 * slot);
    person.figure?.pose(person);
    const { array } = this.#mesh.instanceMatrix;
    const { elements: origin } = this.#mesh.matrix;
    writeStand(array, 16 * slot, person, person.figure ? 0 : person.scale, origin);
  }
}

/** Fills `colour` with a tint, or with −1 for parts that keep the model's own colour. */
function linearTint(hex: number | undefined): void {
  if (hex === undefined) colour.setRGB(-1, -1, -1);
  else colour.setHex(hex);
}

function writeTint(tints: Tints, slot: TintSlot, attribute: InstancedBufferAttribute, at: number): void {
  linearTint(tints[slot]);
  attribute.setXYZ(at, colour.r, colour.g, colour.b);
}

/** Copies a geometry. Lists are shared, buffers on the graphics card are not: each crowd frees its own. */
function ownCopy(shared: BufferGeometry): BufferGeometry {
  const geometry = new BufferGeometry();
  for (const [name, { array, itemSize }] of Object.entries(shared.attributes))
    geometry.setAttribute(name, new BufferAttribute(array, itemSize));
  return geometry.setIndex(new BufferAttribute(shared.index!.array, 1));
}
