import { bench } from "../tests/tools/bench";
import { countingRenderer } from "../tests/tools/countingRenderer";
import { SmallWorld } from "../tests/tools/smallWorld";
import { textureUnits } from "../tests/tools/textureUnits";

bench("small world", ({ count, time }) => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const world = new SmallWorld();
  const draw = () => renderer.render(world.scene, world.camera);
  draw();
  count("draw calls", renderer.info.render.calls, 24);
  count("triangles", renderer.info.render.triangles);
  count("shader programs", renderer.info.programs!.length, 8);
  count("texture units of one program", textureUnits(renderer)[0].units, 16);
  time("frame without graphics card", draw);
  world.dispose();
});
