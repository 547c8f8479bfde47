import { Group } from "three";
import { Disposer } from "../../core/disposer";
import { settleWithin } from "../../core/settleWithin";
import { optional, settled, type Steps } from "../../core/steps";
import type { BuildSite, SectionBuilder } from "../landscape/buildSite";
import { buildCitySection } from "./buildCitySection";
import { CityCrowdPool } from "./crowd/cityCrowdPool";
import { loadNearShapes, type NearShapes } from "./crowd/nearShapes";
import { CityKit, prepareCityKit } from "./kit";
import type { Roaming } from "./records";
import { ShipTraffic } from "./river/ships/shipTraffic";
import { FarSights } from "./section/farSights";
import { nearGround } from "./sites/nearGround";
import { shirtColors } from "./street/props/people";

/**
 * Milliseconds that the town waits for the models of its people. On a slow line they come later or not at all: if the
 * town waited longer, it would be given up as a whole.
 */
const peopleMs = 12_000;

/** A town along the route. Its sections share one kit, one crowd and the ships that pass it. */
export function* createCity(site: BuildSite): Steps<SectionBuilder> {
  const { layout, camera } = site;
  const owned = new Disposer();
  let isDone = false;
  try {
    let shapes: Partial<NearShapes> | undefined;
    const loading = settleWithin(loadNearShapes(site.preset.tier), peopleMs).then((loaded) => {
      shapes = loaded;
    });
    yield* prepareCityKit();
    yield* settled(loading);
    const kit = owned.own(new CityKit(site, new CityCrowdPool(shirtColors), shapes ?? {}));
    const group = Object.assign(new Group(), { name: "city-weit" }).add(kit.samples(), kit.near.group);
    if (shapes) yield* settled(settleWithin(kit.menge.prepare(group), peopleMs));
    const roaming: Roaming = { group, movers: new Set() };
    const ships = owned.own(new ShipTraffic());
    yield* optional("The city does without ships", () => ships.build(layout, kit.rhein, kit.night, kit.isPlain));
    const far = owned.own(new FarSights());
    const heightAt = nearGround(site);
    yield* far.build(layout, heightAt, kit.rhein);
    group.add(ships.group, far.group);
    isDone = true;
    return {
      group,
      *section(section) {
        return far.follow(section.i, yield* buildCitySection(layout, section, { kit, heightAt, roaming }));
      },
      update(timeS) {
        kit.cam.copy(camera.position);
        kit.time.value = timeS;
        kit.updateLight(null);
        kit.streetGlow.follow(camera.position);
        kit.menge.update(timeS, group, camera);
        kit.near.update(timeS, camera);
        ships.update(timeS, camera.position);
        for (const mover of roaming.movers) mover.update(timeS);
        far.update(camera.position);
      },
      dispose: () => owned.dispose(),
    };
  } finally {
    if (!isDone) owned.dispose();
  }
}
