import { BufferAttribute, BufferGeometry, Color, DynamicDrawUsage, type Group, InstancedBufferAttribute, InstancedMesh, Sphere, Vector3 } from "three";
import type { SightData } from "../../landscape/buildSite";
import type { BakedStyle } from "./bake/bakeStyle";
import { crowdMaterials } from "./crowdMaterial";
import { NearFigure } from "./nearFigure";
import { parkedBelowM } from "./peopleBudget";
import type { Person } from "./person";
import type { Tints } from "./memberLook";
import { type TintSlot, tintSlots } from "./styles";

export interface CrowdDetail {
  /** The simple form takes over there. */
  simpleM?: number;
  isTwoSided: boolean;
  /** People of each style who get a body of their own near the camera. */
  nearFigures: number;
  castsShadows: boolean;
  isPooled: boolean;
}

const nearM = 14;
const colour = new Color();

/** Everybody of one style in a crowd, drawn at once. */
export class StyleMesh {
  readonly #mesh: InstancedMesh;
  readonly #anim: InstancedBufferAttribute;
  readonly #tints: Record<"aTop" | "aCoat" | "aSkin" | "aHair", InstancedBufferAttribute>;
  readonly #figures: NearFigure[] = [];
  readonly #chosen: Person[] = [];
  readonly #bounds = new Sphere();

  constructor(private readonly baked: BakedStyle, private readonly people: readonly Person[], private readonly group: Group, private readonly detail: CrowdDetail) {
    const { length } = people;
    const perPerson = (size: number) => new InstancedBufferAttribute(new Float32Array(size * length), size);
    this.#anim = perPerson(3).setUsage(DynamicDrawUsage);
    this.#tints = { aTop: perPerson(4), aCoat: perPerson(4), aSkin: perPerson(4), aHair: perPerson(3) };
    const geometry = ownCopy(baked.geometry).setAttribute("aAnim", this.#anim);
    for (const [name, attribute] of Object.entries(this.#tints)) geometry.setAttribute(name, attribute);

    const { material, shadow } = crowdMaterials(baked, detail.simpleM, detail.isTwoSided);
    const mesh = this.#mesh = new InstancedMesh(geometry, material, length);
    mesh.name = `passanten-${baked.style.id}`;
    mesh.customDepthMaterial = shadow;
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    mesh.castShadow = detail.castsShadows;
    mesh.receiveShadow = true;
    mesh.frustumCulled = detail.isPooled;
    mesh.boundingSphere = this.#bounds;
    (mesh.userData as SightData).sight = null;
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
    if (this.detail.isPooled) this.#seatShown();
    this.#bound();
    if (eye && this.#figures.length > 0) this.#giveFigures(eye);
    for (let i = 0; i < people.length; i++) if (people[i].slot >= 0) this.#move(people[i], elapsedS);
    this.#anim.needsUpdate = true;
    this.#mesh.instanceMatrix.needsUpdate = true;
  }

  dispose(): void {
    for (const figure of this.#figures) figure.dispose();
    this.#mesh.geometry.dispose();
    this.#mesh.dispose();
  }

  /** Those who are shown stand one after another. */
  #seatShown(): void {
    let count = 0;
    for (const person of this.people) {
      if (!person.isShown) person.slot = -1;
      else if (person.slot === count++) continue;
      else this.#seat(person, count - 1);
    }
    this.#mesh.count = count;
    this.#mesh.visible = count > 0;
  }

  #seat(person: Person, slot: number): void {
    person.slot = slot;
    const { tints } = person;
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
    for (const attribute of [aTop, aCoat, aSkin, aHair]) attribute.needsUpdate = true;
  }

  /** The mesh stands among its people: far out in a world, numbers on the graphics card are too coarse for steps. */
  #bound(): void {
    low.setScalar(Infinity);
    high.setScalar(-Infinity);
    for (const { slot, x, y, z } of this.people) {
      if (slot < 0 || y < parkedBelowM) continue;
      low.set(Math.min(low.x, x), Math.min(low.y, y), Math.min(low.z, z));
      high.set(Math.max(high.x, x), Math.max(high.y, y), Math.max(high.z, z));
    }
    if (low.x > high.x) return;
    const { heightM } = this.baked.style;
    this.#mesh.position.addVectors(low, high).multiplyScalar(0.5);
    this.#bounds.center.set(0, heightM / 2, 0);
    this.#bounds.radius = low.distanceTo(high) / 2 + 1.2 * heightM;
  }

  /** Those nearest the eye get the bodies; who keeps one isn't dressed anew. */
  #giveFigures(eye: Vector3): void {
    const chosen = this.#chosen;
    chosen.length = 0;
    this.group.worldToLocal(near.copy(eye));
    for (const person of this.people) {
      if (person.slot < 0 || awayFrom(near, person) > nearM) continue;
      let place = chosen.length;
      while (place > 0 && awayFrom(near, chosen[place - 1]) > awayFrom(near, person)) place--;
      if (place >= this.#figures.length) continue;
      if (chosen.length < this.#figures.length) chosen.push(person);
      for (let i = chosen.length - 1; i > place; i--) chosen[i] = chosen[i - 1];
      chosen[place] = person;
    }
    for (const figure of this.#figures) if (figure.person && !chosen.includes(figure.person)) figure.release();
    for (const person of chosen) if (!person.figure) this.#freeFigure()?.take(person);
  }

  #freeFigure(): NearFigure | undefined {
    for (const figure of this.#figures) if (!figure.person) return figure;
    return undefined;
  }

  #move(person: Person, elapsedS: number): void {
    const { clips, cycleWalkM, cycleRunM } = this.baked;
    const clip = clips[person.clip] ?? clips.Idle ?? clips.Walk;
    if (!clip) return;
    person.advance(elapsedS, person.clip === "Run" ? cycleRunM : cycleWalkM, clip.durS);
    const { slot, x, y, z, dirRad, phase } = person;
    this.#anim.setXYZ(slot, clip.start, clip.frames, phase);
    person.figure?.pose(person);
    const scale = person.figure ? 0 : person.scale;
    const [cos, sin] = [Math.cos(dirRad) * scale, Math.sin(dirRad) * scale];
    const { position } = this.#mesh;
    const matrix = this.#mesh.instanceMatrix.array;
    const at = 16 * slot;
    matrix[at] = matrix[at + 10] = cos;
    matrix[at + 2] = -sin;
    matrix[at + 8] = sin;
    matrix[at + 5] = scale;
    matrix[at + 12] = x - position.x;
    matrix[at + 13] = y - position.y;
    matrix[at + 14] = z - position.z;
    matrix[at + 15] = 1;
  }
}

const [low, high, near] = [new Vector3(), new Vector3(), new Vector3()];

const awayFrom = (eye: Vector3, { x, z }: Person) => Math.hypot(x - eye.x, z - eye.z);

/** Fills `colour`; below 0, a part keeps the model's. */
function linearTint(hex: number | undefined): void {
  if (hex === undefined) colour.setRGB(-1, -1, -1);
  else colour.setHex(hex);
}

function writeTint(tints: Tints, slot: TintSlot, attribute: InstancedBufferAttribute, at: number): void {
  linearTint(tints[slot]);
  attribute.setXYZ(at, colour.r, colour.g, colour.b);
}

/** Lists are shared, buffers on the graphics card are not: each crowd frees its own. */
function ownCopy(shared: BufferGeometry): BufferGeometry {
  const geometry = new BufferGeometry();
  for (const [name, { array, itemSize }] of Object.entries(shared.attributes)) geometry.setAttribute(name, new BufferAttribute(array, itemSize));
  return geometry.setIndex(new BufferAttribute(shared.index!.array, 1));
}
