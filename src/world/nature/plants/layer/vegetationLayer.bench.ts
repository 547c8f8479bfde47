import { Vector3 } from "three";
import { bench } from "../../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../../tests/tools/bytesPerCall";
import { thickestWoods } from "../../../../../tests/tools/thickestWoods";
import { whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { qualityPreset } from "../../../quality/preset";
import { routeEntryById } from "../../../routes/catalog";
import { VegetationSystem } from "../vegetationSystem";

bench("plants around a rider in the thickest wood of buchenhoehen", ({ count, time }) => {
  const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
  const { veg } = qualityPreset("high", false);
  const plants = whole(VegetationSystem.steps(world, (x, z) => world.grid.heightAt(x, z), veg, new Map()));
  const { x, z, dirX, dirZ } = world.route.pointAt(thickestWoods.buchenhoehen);
  plants.stream(x, z, Infinity);
  plants.setQuality(veg);
  plants.refreshAll(new Vector3(x, 0, z), dirX, dirZ);
  const [broadleaf] = plants.layers;
  time("all broadleaf trees written anew", () => broadleaf.refresh(x, z, dirX, dirZ));
  // Warms up: until the compiler has optimised the code for good, each number that it handles leaves garbage.
  for (let i = 0; i < 3000; i++) broadleaf.refresh(x, z, dirX, dirZ);
  count(
    "bytes that this leaves",
    bytesPerCall(() => broadleaf.refresh(x, z, dirX, dirZ)),
    400,
  );
  let tile = 0;
  time("a tile planted", () =>
    plants.loadTile(Math.floor(x / 128) + (tile % 40), Math.floor(z / 128) + Math.floor(tile++ / 40)),
  );
  let towards = 1;
  const at = new Vector3(x, 0, z);
  time("all plants after a cut to another view", () => plants.update(0, at, (towards *= -1), 0));
  plants.dispose();
});
