import { Group, type Vector3 } from "three";
import { Disposer } from "../../../../core/disposer";
import { oncePer } from "../../../../core/oncePer";
import type { Steps } from "../../../../core/steps";
import { sectionIndexAt } from "../../../landscape/worldSections";
import { currentQuality } from "../../../quality/preset";
import type { WorldLayout } from "../../../records";
import { buildExcursionShip } from "./buildExcursionShip";
import { buildFreightShip } from "./buildFreightShip";
import { buildMotorBoat } from "./buildMotorBoat";
import { floatShip } from "./floatingShip";
import { emptyPlace } from "./shipLane";
import type { BuildShip, ShipMaterials } from "./shipParts";
import { type ShipKind, type ShipVoyage, shipVoyages } from "./shipVoyages";

export const shipBuilders: Readonly<Record<ShipKind, BuildShip>> = { fracht: buildFreightShip, ausflug: buildExcursionShip, motor: buildMotorBoat };

/** Along x and along z. */
const visibleM = 1800;
/** Before the first picture, the camera is said to be far below the ground. */
const nowhereY = -10_000;

const nearRiverM = 260;

/** Sections from whose road one sees the river. */
export const riverSections = oncePer((world: WorldLayout): ReadonlySet<number> => {
  const { route, field } = world;
  const near = new Set<number>();
  for (let d = 0; d < route.length; d += 40) {
    const { x, z } = route.pointAt(d);
    if (field.riverClear(x, z) < nearRiverM) near.add(sectionIndexAt(world, d));
  }
  return near;
});

interface SailingShip { voyage: ShipVoyage; model: Group }

/** The ships that go past the town. They belong to no section, as one sees them from all of them. */
export class ShipTraffic {
  readonly group = new Group();
  readonly #ships: SailingShip[] = [];
  readonly #owned = new Disposer();
  readonly #place = emptyPlace();

  constructor() { this.group.name = "city-schiffe"; }

  *build(world: WorldLayout, mats: ShipMaterials): Steps {
    const isLow = currentQuality().tier === "low";
    for (const [i, voyage] of shipVoyages(world, isLow ? 2 : 4).entries()) {
      const { group: model } = this.#owned.own(shipBuilders[voyage.art]({ detail: isLow ? "low" : "high", mats, seed: world.def.seed + 700 + 13 * i }));
      model.name = "city-schiff";
      this.group.add(model);
      this.#ships.push({ voyage, model });
      yield;
    }
  }

  update(timeS: number, camera: Vector3): void {
    for (let i = 0; i < this.#ships.length; i++) {
      const { voyage, model } = this.#ships[i];
      const place = voyage.at(timeS, this.#place);
      model.visible = camera.y < nowhereY || Math.abs(place.x - camera.x) < visibleM && Math.abs(place.z - camera.z) < visibleM;
      if (model.visible) floatShip(model, place, timeS, 1.3 * i, voyage.art !== "motor");
    }
  }

  dispose(): void {
    this.group.removeFromParent();
    this.#owned.dispose();
  }
}
