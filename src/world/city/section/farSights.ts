import { Group, type Object3D } from "three";
import { optional, type Steps } from "../../../core/steps";
import type { HeightAt, SectionPiece } from "../../landscape/buildSite";
import { sectionIndexAt } from "../../landscape/worldSections";
import type { CitySiteKind, WorldLayout } from "../../records";
import { cathedralLevel } from "../churches/cathedral/buildCathedral";
import { buildColoniusTower } from "../landmarks/coloniusTower";
import { buildTriangleTower } from "../landmarks/triangleTower";
import type { CityDisposable } from "../records";
import { plazaLevel } from "../sites/plaza";
import { place } from "./sites";

const towers: Readonly<Partial<Record<CitySiteKind, () => Steps<Group>>>> = {
  dom: () => cathedralLevel("low"),
  colonius: () => buildColoniusTower("low"),
  triangle: () => buildTriangleTower("low", { sockel: false }),
};

/** The highest towers stand on the horizon while their sections aren't built: otherwise they would appear at once, in the middle of the picture. */
export class FarSights {
  readonly group = Object.assign(new Group(), { name: "city-fernsicht" });
  readonly #disposables: CityDisposable[] = [];
  readonly #sights: { model: Object3D; section: number }[] = [];
  /** What was built, by section. */
  readonly #sections = new Map<number, Object3D>();

  constructor() { this.group.userData.sight = null; }

  *build(world: WorldLayout, heightAt: HeightAt): Steps {
    const ground = { group: this.group, disposables: this.#disposables, heightAt };
    const sights = this.#sights;
    for (const { kind, x, z, angle, at } of world.scenery.citySites()) {
      const build = towers[kind];
      if (!build) continue;
      yield* optional(`Nobody sees ${kind} from afar`, function* () {
        const model = yield* build();
        model.traverse((part) => { part.castShadow = false; });
        place(ground, model, { x, z, yaw: -angle, y: kind === "dom" ? plazaLevel(world) : undefined, sinkM: 0.2 });
        sights.push({ model, section: sectionIndexAt(world, at) });
      });
    }
  }

  /** The same piece of a section. Its own sights take over while it is in the scene. */
  follow(section: number, piece: SectionPiece): SectionPiece {
    this.#sections.set(section, piece.group);
    const dispose = () => {
      this.#sections.delete(section);
      piece.dispose();
    };
    return { ...piece, dispose };
  }

  update(): void {
    for (const { model, section } of this.#sights) model.visible = !this.#sections.get(section)?.parent;
  }

  dispose(): void { for (const one of this.#disposables) one.dispose(); }
}
