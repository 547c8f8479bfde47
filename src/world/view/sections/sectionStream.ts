import { Box3, type Object3D, type PerspectiveCamera } from "three";
import { Disposer } from "../../../core/disposer";
import { StepRunner } from "../../../core/steps";
import type { Box, RoutePath, WorldLayout, WorldSection } from "../../records";
import { boxDistance } from "../../space/cells";
import { lapOfRoute, lapPieces } from "../../routes/laps";
import { SpatialHash } from "../../space/spatialHash";
import { move } from "../move";
import { sectionJob, type SectionKits, type SectionPieces } from "./sectionJob";
import { type ShadowSun, ViewVolume } from "./viewVolume";

interface Slot {
  section: WorldSection;
  /** Box around all that stands in the section so far. */
  bounds: Box3;
  pieces: SectionPieces;
  job: StepRunner | null;
  shown: boolean;
  owned: Disposer;
}

const behindM = 300;
const wantedRadiusM = 950;
const recheckM = 20;
const keepBehindM = 600;
const keepAheadM = 1000;
const keepRadiusM = 1250;
const alwaysDrawnM = 120;
/**
 * Distance up to which rails and posts are drawn. Further away they are finer than a pixel, and would hang in the air
 * where the land has sunk below the horizon.
 */
const smallThingsM = 600;
/**
 * Distance from the camera within which the lowest ground tells how deep shadows fall. Further away, nobody sees where
 * a shadow ends.
 */
const shadowGroundM = 300;

/** Keeps the sections around the rider built, those ahead first, and hides what nobody sees. */
export class SectionStream {
  /** All sections: those of the main road, then those of the links. */
  readonly #all: readonly WorldSection[];
  readonly #grid = new SpatialHash(512);
  readonly #slots = new Map<number, Slot>();
  readonly #view: ViewVolume;
  #focus: RoutePath | null = null;
  #wanted: readonly number[] = [];
  #shownCount = 0;
  #checked = { x: 1e9, z: 1e9, d: -1e9 };

  constructor(
    private readonly world: WorldLayout,
    private readonly scene: Object3D,
    private readonly kits: SectionKits,
    sun: ShadowSun,
  ) {
    this.#view = new ViewVolume(sun);
    this.#all = [...world.sections, ...world.linkSections];
    for (const {
      i,
      featBox: { minX, maxX, minZ, maxZ },
    } of this.#all) {
      this.#grid.insert(i, (minX + maxX) / 2, (minZ + maxZ) / 2, Math.max(maxX - minX, maxZ - minZ) / 2);
    }
  }

  get count(): number {
    return this.#slots.size;
  }
  /** Whether all that is wanted stands. */
  get isComplete(): boolean {
    return this.#wanted.every((i) => this.#slots.get(i)?.job === null);
  }
  /** How many sections were in view when they were last culled. */
  get shownCount(): number {
    return this.#shownCount;
  }
  /** The lap that the rider is on, if it leaves the main road. */
  get focusRoute(): RoutePath | null {
    return this.#focus;
  }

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
    this.#alongPath(d - behindM, d + aheadM, ({ i }, start, end) =>
      want(i, start > d ? start - d : end < d ? 2 * (d - end) : 0),
    );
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
      if (performance.now() >= deadlineMs || !this.build(i, deadlineMs)) return;
    }
    this.kits.sight.work(deadlineMs);
  }

  /** Builds one section for a while. Returns whether it is done. */
  build(i: number, deadlineMs: number): boolean {
    const slot = this.#slots.get(i) ?? this.#start(i);
    try {
      if (slot.job && !slot.job.runUntil(deadlineMs)) return false;
    } catch (error) {
      console.error(`Section ${i} stays as far as it got`, error);
    }
    slot.job = null;
    return true;
  }

  cull(camera: PerspectiveCamera, limitM: number, lampsOn: boolean): void {
    const { x, z } = camera.position;
    this.#view.aim(camera);
    let groundY = Infinity;
    for (const { section, bounds } of this.#slots.values())
      if (isWithin(section.featBox, x, z, shadowGroundM)) groundY = Math.min(groundY, bounds.min.y);
    this.#shownCount = 0;
    for (const slot of this.#slots.values()) {
      const {
        section: { featBox },
        bounds,
        pieces: { road, buildings, decor, lamps },
      } = slot;
      const isInView = isWithin(featBox, x, z, alwaysDrawnM) || this.#view.sees(bounds, groundY);
      slot.shown = isInView && isWithin(featBox, x, z, limitM);
      if (isInView) this.#shownCount++;
      show(road, isInView);
      if (road?.small && isInView) {
        const isNear = isWithin(featBox, x, z, smallThingsM);
        for (const thing of road.small) thing.visible = isNear;
      }
      show(buildings, slot.shown);
      show(decor, slot.shown);
      show(lamps, slot.shown && lampsOn);
    }
  }

  update(time: number): void {
    for (const {
      pieces: { buildings, decor },
      shown,
    } of this.#slots.values()) {
      if (!shown) continue;
      move(buildings, time);
      move(decor, time);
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
      const below =
        link < 0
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
    const section = this.#all[i];
    const pieces: SectionPieces = { road: null, buildings: null, decor: null, lamps: null };
    const bounds = new Box3();
    const owned = new Disposer();
    const slot: Slot = { section, bounds, pieces, shown: true, job: null, owned };
    slot.job = owned.own(
      new StepRunner(
        sectionJob(this.world, section, this.kits, (part, piece, own) => {
          pieces[part] = piece;
          bounds.union(own);
          this.scene.add(piece.group);
          owned.defer(() => {
            this.scene.remove(piece.group);
            piece.dispose();
          });
        }),
      ),
    );
    this.#slots.set(i, slot);
    return slot;
  }

  #drop(i: number): void {
    const slot = this.#slots.get(i);
    if (!slot) return;
    this.#slots.delete(i);
    try {
      slot.owned.dispose();
    } catch (error) {
      console.error(`Section ${i} left something behind`, error);
    }
  }
}

/** Whether a place is at most `reachM` from a box on the map. */
function isWithin({ minX, maxX, minZ, maxZ }: Box, x: number, z: number, reachM: number): boolean {
  const dx = Math.max(minX - x, 0, x - maxX);
  const dz = Math.max(minZ - z, 0, z - maxZ);
  return dx * dx + dz * dz <= reachM * reachM;
}

function show(piece: SectionPieces["road"], visible: boolean): void {
  if (piece) piece.group.visible = visible;
}
