import {
  Color,
  DataTexture,
  DataUtils,
  EquirectangularReflectionMapping,
  HalfFloatType,
  Mesh,
  MeshStandardMaterial,
  OrthographicCamera,
  PlaneGeometry,
  RGBAFormat,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { expect, it } from "vitest";
import type { LinearColour } from "../../core/colour";
import { SceneEnvironment } from "./sceneEnvironment";

const grey = 0.1;
const sources = {
  "a photo"(renderer: WebGLRenderer, environment: SceneEnvironment, land: LinearColour) {
    const texels = new Uint16Array(4 * 128 * 64).fill(DataUtils.toHalfFloat(grey));
    const photo = new DataTexture(texels, 128, 64, RGBAFormat, HalfFloatType, EquirectangularReflectionMapping);
    photo.flipY = true;
    photo.needsUpdate = true;
    environment.renewFromPhoto(renderer, photo, land);
    expect(texels.every((texel) => texel === texels[0])).toBe(true);
  },
  "a painted sky"(renderer: WebGLRenderer, environment: SceneEnvironment, land: LinearColour) {
    const sky = new Scene();
    sky.background = new Color(grey, grey, grey);
    environment.renewFromScene(renderer, sky, land, { farM: 1000 });
    expect(sky.children).toEqual([]);
  },
};

it.each(Object.keys(sources) as (keyof typeof sources)[])(
  "lets land below %s light walls and what hangs, but not the land itself",
  (source) => {
    const renderer = new WebGLRenderer();
    renderer.setSize(1, 1, false);
    const scene = new Scene();
    const environment = new SceneEnvironment(scene);
    const board = new Mesh(new PlaneGeometry(4, 4), new MeshStandardMaterial({ color: 0xffffff, roughness: 1 }));
    scene.add(board);
    const camera = new OrthographicCamera(-1, 1, 1, -1, 0.1, 10);
    const pixel = new Uint8Array(4);
    const lightOn = (facing: Vector3) => {
      board.lookAt(facing);
      camera.position.copy(facing);
      camera.lookAt(0, 0, 0);
      renderer.render(scene, camera);
      const { RGBA, UNSIGNED_BYTE } = WebGL2RenderingContext;
      renderer.getContext().readPixels(0, 0, 1, 1, RGBA, UNSIGNED_BYTE, pixel);
      return pixel[0];
    };
    const sides = () => [new Vector3(0.01, 1, 0), new Vector3(1, 0, 0), new Vector3(0.01, -1, 0)].map(lightOn);

    sources[source](renderer, environment, [0, 0, 0]);
    const [up, wall, down] = sides();
    sources[source](renderer, environment, [0.2, 0.2, 0.2]);
    const [litUp, litWall, litDown] = sides();
    expect(litUp - up).toBeLessThan(4);
    expect(litWall).toBeGreaterThan(1.2 * wall);
    expect(litDown).toBeGreaterThan(1.5 * down);
    environment.dispose();
    board.geometry.dispose();
    board.material.dispose();
    renderer.dispose();
    renderer.forceContextLoss();
  },
);
