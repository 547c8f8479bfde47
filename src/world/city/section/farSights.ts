import { Box3, Group, type Object3D, type Vector3 } from "three";
import { optional, type Steps } from "../../../core/steps";
import type { HeightAt, SectionPiece } from "../../landscape/buildSite";
import { sectionIndexAt } from "../../landscape/worldSections";
import type { CitySite, CitySiteKind, WorldLayout } from "../../records";
import { churchMaterials } from "../../scenery/stone/churchMaterials";
import { cathedralLevel } from "../churches/cathedral/buildCathedral";
import { buildGrossStMartin } from "../churches/romanesque/buildChurch";
import { buildColoniusTower } from "../landmarks/coloniusTower";
import { buildMainStationHall } from "../landmarks/mainStationHall";
import { buildMusicalDome } from "../landmarks/musicalDome";
import { buildTriangleTower } from "../landmarks/triangleTower";
import type { BridgeMaterials } from "../materials/bridge/bridgeMaterials";
import type { CityDisposable } from "../records";
import { buildRiverBridge } from "../river/bridges/buildRiverBridge";
import { plazaLevel } from "../sites/plaza";
import { mainStationSite } from "../sites/stationSquare";
import { domeOptions, place, stationOptions } from "./sites";

/** Builds the simple model of each sight that is tall enough to be seen from afar; null for all others. */
const farModels: Readonly<Record<CitySiteKind, (() => Steps<Group>) | "bridge" | null>> = {
  dom: () => cathedralLevel("low"),
  *grossStMartin() {
    yield* churchMaterials();
    return buildGrossStMartin("low");
  },
  hbf: () => buildMainStationHall("low", stationOptions),
  colonius: () => buildColoniusTower("low"),
  triangle: () => buildTriangleTower("low", { sockel: false }),
  hohenzollern: "bridge",
  severin: "bridge",
  kranhaus: null,
  schoko: null,
  deutzerBruecke: null,
  seilbahn: null,
  ship: null,
};
/**
 * Distance up to which a sight is shown, in multiples of its height. Further away it is a few pixels high, and pale
 * with haze.
 */
const seenFromHeights = 100;

interface Sight {
  model: Object3D;
  section: number;
  seenFromM: number;
}

/**
 * Simple models of tall sights, shown while the section in which they stand isn't built. Otherwise the sights would pop
 * up in the middle of the picture.
 */
export class FarSights {
  readonly group = Object.assign(new Group(), { name: "city-fernsicht" });
  readonly #disposables: CityDisposable[] = [];
  readonly #sights: Sight[] = [];
  /** Groups of the sections that are built, by the section's number. */
  readonly #sections = new Map<number, Object3D>();

  constructor() {
    this.group.userData.sight = null;
  }

  *build(world: WorldLayout, heightAt: HeightAt, mats: BridgeMaterials): Steps {
    const ground = { group: this.group, disposables: this.#disposables, heightAt };
    for (const site of world.scenery.citySites()) {
      const { kind, x, z, angle } = site;
      const build = farModels[kind];
      if (build === "bridge")
        yield* this.#add(world, site, () => buildRiverBridge(site, { ...ground, world, mats, isFar: true }));
      else if (build) {
        yield* this.#add(world, site, function* () {
          place(ground, yield* build(), {
            x,
            z,
            yaw: -angle,
            y: kind === "dom" ? plazaLevel(world) : undefined,
            sinkM: 0.2,
          });
        });
      }
      const square = kind === "hbf" && mainStationSite(world, sectionIndexAt(world, site.at));
      if (square) {
        yield* this.#add(world, site, function* () {
          place(ground, yield* buildMusicalDome("low", domeOptions), {
            x: square.x,
            z: square.z,
            yaw: -square.angle,
            sinkM: 0.2,
          });
        });
      }
    }
  }

  /** Runs `build`, and notes that the models it adds to the group belong to the site's section. */
  *#add(world: WorldLayout, { kind, at }: CitySite, build: () => Steps): Steps {
    const { group } = this;
    const before = group.children.length;
    yield* optional(`Nobody sees ${kind} from afar`, build);
    for (const model of group.children.slice(before)) {
      model.traverse((part) => {
        part.castShadow = false;
      });
      const { min, max } = new Box3().setFromObject(model);
      this.#sights.push({ model, section: sectionIndexAt(world, at), seenFromM: seenFromHeights * (max.y - min.y) });
    }
  }

  /**
   * Hides the simple models of a section's sights while `piece` is in the scene. Returns the piece; disposing it ends
   * that.
   */
  follow(section: number, piece: SectionPiece): SectionPiece {
    this.#sections.set(section, piece.group);
    const dispose = () => {
      this.#sections.delete(section);
      piece.dispose();
    };
    return { ...piece, dispose };
  }

  update(eye: Readonly<Vector3>): void {
    for (const { model, section, seenFromM } of this.#sights) {
      model.visible = !this.#sections.get(section)?.parent && eye.distanceTo(model.position) < seenFromM;
    }
  }

  dispose(): void {
    for (const one of this.#disposables) one.dispose();
  }
}
