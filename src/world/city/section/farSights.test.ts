import { Box3, Group, Scene } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { sectionIndexAt } from "../../landscape/worldSections";
import { routeEntryById } from "../../routes/catalog";
import { BridgeMaterials } from "../materials/bridge/bridgeMaterials";
import { FarSights } from "./farSights";

it("the cathedral stands on the horizon whenever its section doesn't", () => {
  const city = buildWorldLayout(routeEntryById("domrunde")!);
  const far = new FarSights();
  whole(far.build(city, (x, z) => city.grid.heightAt(x, z), new BridgeMaterials()));
  const dom = city.scenery.citySites().find(({ kind }) => kind === "dom")!;
  const model = far.group.children.find(({ position: { x, z } }) => x === dom.x && z === dom.z)!;
  expect(new Box3().setFromObject(model).max.y - dom.alt).toBeGreaterThan(150);
  // The station, the railway bridge beside it, and the musical dome.
  const around = far.group.children.filter(({ position: { x, z } }) => Math.hypot(x - dom.x, z - dom.z) < 500);
  expect(around.length).toBeGreaterThan(3);

  const isShown = () => {
    far.update(model.position);
    return model.visible;
  };

  const scene = new Scene();
  let isFreed = false;
  const own = new Group();
  const piece = far.follow(sectionIndexAt(city, dom.at), {
    group: own,
    dispose: () => {
      isFreed = true;
    },
  });
  const whileBuilt = isShown();
  scene.add(own);
  const whileInScene = isShown();
  scene.remove(own);
  piece.dispose();
  expect({ whileBuilt, whileInScene, after: isShown(), isFreed }).toEqual({
    whileBuilt: true,
    whileInScene: false,
    after: true,
    isFreed: true,
  });
  far.dispose();
});
