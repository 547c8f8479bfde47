import { BoxGeometry, DataTexture, InstancedMesh, Mesh, MeshBasicMaterial, PerspectiveCamera, Scene } from "three";
import { expect, it } from "vitest";
import { countingRenderer } from "../../../tests/tools/countingRenderer";
import { leaveOutEmpty } from "./leaveOutEmpty";

it("prepares what has no instances once, and draws it when the first one comes", () => {
  const renderer = countingRenderer();
  leaveOutEmpty(renderer);
  const use = renderer.state.useProgram.bind(renderer.state);
  let prepared = 0;
  renderer.state.useProgram = (program) => {
    prepared++;
    return use(program);
  };
  const map = new DataTexture(new Uint8Array(4));
  map.needsUpdate = true;
  const plants = Object.assign(new InstancedMesh(new BoxGeometry(), new MeshBasicMaterial({ map }), 5), {
    count: 0,
    frustumCulled: false,
  });
  const scene = new Scene().add(new Mesh(new BoxGeometry(), new MeshBasicMaterial()), plants) as Scene;
  const frame = () => {
    prepared = 0;
    renderer.info.reset();
    renderer.render(scene, new PerspectiveCamera());
    return { prepared, calls: renderer.info.render.calls, textures: renderer.info.memory.textures };
  };
  const [loading, riding] = [frame(), frame()];
  plants.count = 3;
  expect([loading, riding, frame()]).toEqual([
    { prepared: 2, calls: 1, textures: 1 },
    { prepared: 1, calls: 1, textures: 1 },
    { prepared: 2, calls: 2, textures: 1 },
  ]);
});
