import { Group, type IUniform, type Vector3 } from "three";
import { Disposer } from "../../../../core/disposer";
import type { Steps } from "../../../../core/steps";
import type { WorldLayout } from "../../../records";
import { buildExcursionShip } from "./buildExcursionShip";
import { buildFreightShip } from "./buildFreightShip";
import { buildMotorBoat } from "./buildMotorBoat";
import { floatShip } from "./floatingShip";
import { emptyPlace } from "./shipLane";
import type { BuildShip, ShipMaterials } from "./shipParts";
import { type ShipKind, type ShipVoyage, shipVoyages } from "./shipVoyages";
import { ShipWakes } from "./shipWakes";
import { wakingShips } from "./wakingShips";

export const shipBuilders: Readonly<Record<ShipKind, BuildShip>> = {
  fracht: buildFreightShip,
  ausflug: buildExcursionShip,
  motor: buildMotorBoat,
};

/** Distance from the camera, along x and along z, within which ships are drawn. */
const visibleM = 1800;

interface SailingShip {
  voyage: ShipVoyage;
  model: Group;
}

/** The ships that go past the town. They belong to no section, as riders see them from all sections. */
export class ShipTraffic {
  readonly group = new Group();
  readonly #ships: SailingShip[] = [];
  readonly #owned = new Disposer();
  readonly #place = emptyPlace();
  #wakes: ShipWakes | undefined;

  constructor() {
    this.group.name = "city-schiffe";
  }

  /** `night` runs from 0 by day to 1 at night. */
  *build(world: WorldLayout, mats: ShipMaterials, night: IUniform<number>, isLow: boolean): Steps {
    const voyages = shipVoyages(world, isLow ? 2 : 4);
    this.#wakes = this.#owned.own(new ShipWakes(wakingShips(world, voyages), night));
    this.group.add(this.#wakes.mesh);
    for (const [i, voyage] of voyages.entries()) {
      const { group: model } = this.#owned.own(
        shipBuilders[voyage.art]({ detail: isLow ? "low" : "high", mats, seed: world.def.seed + 700 + 13 * i }),
      );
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
      model.visible = Math.abs(place.x - camera.x) < visibleM && Math.abs(place.z - camera.z) < visibleM;
      if (model.visible) floatShip(model, place, timeS, 1.3 * i, voyage.art !== "motor");
    }
    this.#wakes?.update(timeS, camera);
  }

  dispose(): void {
    this.group.removeFromParent();
    this.#owned.dispose();
  }
}
