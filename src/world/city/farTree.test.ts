import { afterEach, expect, it, vi } from "vitest";
import { readPerson as readModel } from "../../../tests/tools/people";
import { bakedModel } from "../files/models/bakedModel";
import { modelledTree } from "./farTree";

afterEach(() => vi.unstubAllGlobals());

it.each(["tl_linde", "tl_linde_low"])("%s: people walk below the smallest street tree's crown", async (name) => {
  vi.stubGlobal("ImageBitmap", class {});
  const {
    attributes: { position, aLeaf },
  } = modelledTree(bakedModel(name, (await readModel(name)).scene)!, false);
  const leavesM = Array.from({ length: position.count }, (_, i) => position.getY(i)).filter(
    (_, i) => aLeaf.getX(i) > 0,
  );
  expect(leavesM.length).toBeGreaterThan(100);
  expect(0.72 * Math.min(...leavesM)).toBeGreaterThan(2.2);
});
