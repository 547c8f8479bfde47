import { Box3, Frustum, Matrix4, Vector3, type Object3D, type PerspectiveCamera } from "three";
import { StepRunner } from "../../../core/steps";
import type { RoutePath, WorldLayout, WorldSection } from "../../records";
import { boxDistance } from "../../space/cells";
import { lapOfRoute, lapPieces } from "../../routes/laps";
import { SpatialHash } from "../../space/spatialHash";
import { sectionJob, type SectionKits, type SectionPieces } from "./sectionJob";

interface Slot { bounds: Box3; pieces: SectionPieces; job: StepRunner | null; shown: boolean }

const behindM = 300;
const wantedRadiusM = 950;
const recheckM = 20;
const keepBehindM = 600;
const keepAheadM = 1000;
const keepRadiusM = 1250;
const alwaysDrawnM = 120;

/** Keeps the sections around the rider built, those ahead first, and hides what nobody sees. */
export class SectionStream {
  /** Of the main road, then of the links. */
  readonly #all: readonly WorldSection[];
  readonly #grid = new SpatialHash(512);
  readonly #slots = new Map<number, Slot>();
  readonly #frustum = new Frustum();
  readonly #matrix = new Matrix4();
  #focus: RoutePath | null = null;
  #wanted: readonly number[] = [];
  #shownCount = 0;
  #checked = { x: 1e9, z: 1e9, d: -1e9 };

  constructor(private readonly world: WorldLayout, private readonly scene: Object3D, private readonly kits: SectionKits) {
    this.#all = [...world.sections, ...world.linkSections];
    for (const { i, featBox: { minX, maxX, minZ, maxZ } } of this.#all) {
      this.#grid.insert(i, (minX + maxX) / 2, (minZ + maxZ) / 2, Math.max(maxX - minX, maxZ - minZ) / 2);
    }
  }

  get count(): number { return this.#slots.size; }
  /** How many of them were in view when they were last culled. */
  get shownCount(): number { return this.#shownCount; }
  /** The lap that the rider is on, where it leaves the main road. */
  get focusRoute(): RoutePath | null { return this.#focus; }

  focus(route: RoutePath | null): void {
    const known = route && lapOfRoute(this.world, route) ? route : null;
    if (known === this.#focus) return;
    this.#focus = known;
    this.#checked = { x: 1e9, z: 1e9, d: -1e9 };
  }

  /** Section numbers, the most urgent first. */
  wantedSections(d: number, x: number, z: number, aheadM: number, radiusM = wantedRadiusM): number[] {
    const urgency = new Map<number, number>();
    const want = (i: number, value: number) => urgency.set(i, Math.min(value, urgency.get(i) ?? Infinity));
    this.#alongPath(d - behindM, d + aheadM, ({ i }, start, end) => want(i, start > d ? start - d : end < d ? 2 * (d - end) : 0));
    for (const i of this.#grid.query({ minX: x - radiusM, maxX: x + radiusM, minZ: z - radiusM, maxZ: z + radiusM })) {
      const awayM = boxDistance(this.#all[i].featBox, x, z);
      if (awayM < radiusM) want(i, awayM);
    }
    return [...urgency].sort((a, b) => a[1] - b[1]).map(([i]) => i);
  }

  /** Builds for a while. No section begins before the more urgent ones are done. */
  stream(d: number, x: number, z: number, aheadM: number, deadlineMs: number): void {
    const checked = this.#checked;
    if (Math.hypot(x - checked.x, z - checked.z) > recheckM || Math.abs(d - checked.d) > recheckM) {
      this.#checked = { x, z, d };
      this.#wanted = this.wantedSections(d, x, z, aheadM);
      this.#dropFar(d, x, z, aheadM);
    }
    for (const i of this.#wanted) {
      if (performance.now() >= deadlineMs) return;
      const slot = this.#slots.get(i) ?? this.#start(i);
      if (slot.job && !this.#run(slot, deadlineMs)) return;
    }
  }

  /** Builds one section for a while, as while a world is being loaded. Returns whether it is done. */
  build(i: number, deadlineMs: number): boolean {
    return this.#run(this.#slots.get(i) ?? this.#start(i), deadlineMs);
  }

  cull(camera: PerspectiveCamera, limitM: number, lampsOn: boolean): void {
    camera.updateMatrixWorld();
    this.#frustum.setFromProjectionMatrix(this.#matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
    this.#shownCount = 0;
    for (const slot of this.#slots.values()) {
      const awayM = slot.bounds.distanceToPoint(camera.position);
      const isInView = awayM <= alwaysDrawnM || this.#frustum.intersectsBox(slot.bounds);
      slot.shown = isInView && awayM < limitM;
      if (isInView) this.#shownCount++;
      const { road, buildings, decor, lamps } = slot.pieces;
      show(road, isInView);
      show(buildings, slot.shown);
      show(decor, slot.shown);
      show(lamps, slot.shown && lampsOn);
    }
  }

  update(time: number): void {
    for (const { pieces: { buildings, decor }, shown } of this.#slots.values()) {
      if (!shown) continue;
      buildings?.update?.(time);
      decor?.update?.(time);
    }
  }

  dispose(): void {
    for (const i of this.#slots.keys()) this.#drop(i);
  }

  /** Visits the sections below a stretch of the rider's way, with its start and end along that way. */
  #alongPath(fromM: number, toM: number, visit: (section: WorldSection, start: number, end: number) => void): void {
    const { sections, linkSections, route } = this.world;
    const sectionM = route.length / sections.length;
    for (const { link, a, b, at } of lapPieces(this.world, this.#focus ?? undefined, fromM, toM)) {
      const offset = at - a;
      const below = link < 0
        ? sections.slice(Math.max(0, Math.floor(a / sectionM)), Math.ceil(b / sectionM))
        : linkSections.filter((section) => section.link === link && section.a < b && section.b > a);
      for (const section of below) visit(section, section.a + offset, section.b + offset);
    }
  }

  #dropFar(d: number, x: number, z: number, aheadM: number): void {
    const kept = new Set<number>();
    this.#alongPath(d - keepBehindM, d + aheadM + keepAheadM, ({ i }) => kept.add(i));
    for (const i of this.#slots.keys()) {
      if (!kept.has(i) && boxDistance(this.#all[i].featBox, x, z) > keepRadiusM) this.#drop(i);
    }
  }

  #start(i: number): Slot {
    const pieces: SectionPieces = { road: null, buildings: null, decor: null, lamps: null };
    const { minX, maxX, minZ, maxZ } = this.#all[i].featBox;
    const bounds = new Box3(new Vector3(minX, -1e5, minZ), new Vector3(maxX, 1e5, maxZ));
    const slot: Slot = { bounds, pieces, shown: true, job: null };
    slot.job = new StepRunner(sectionJob(this.world, this.#all[i], this.kits, (part, piece) => {
      pieces[part] = piece;
      this.scene.add(piece.group);
    }));
    this.#slots.set(i, slot);
    return slot;
  }

  /** Returns whether the section is done. One that fails stays as far as it got. */
  #run(slot: Slot, deadlineMs: number): boolean {
    try {
      if (!slot.job?.runUntil(deadlineMs)) return false;
    } catch (error) {
      console.error("Section", error);
    }
    slot.job = null;
    return true;
  }

  #drop(i: number): void {
    const slot = this.#slots.get(i);
    if (!slot) return;
    this.#slots.delete(i);
    slot.job?.dispose();
    for (const piece of Object.values(slot.pieces) as SectionPieces["road"][]) {
      if (!piece) continue;
      this.scene.remove(piece.group);
      piece.dispose();
    }
  }
}

function show(piece: SectionPieces["road"], visible: boolean): void {
  if (!piece) return;
  const { group } = piece;
  group.visible = visible;
  group.matrixWorldAutoUpdate = visible;
}
