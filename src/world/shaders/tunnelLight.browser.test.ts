import {
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  OrthographicCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderer,
} from "three";
import { expect, it } from "vitest";
import { applyTunnelLight, lightTunnel, tunnelLamps } from "./tunnelLight";

const lengthM = 100;
const [x, y, z] = [3000, 700, -1200];

it("leaves the day at the portals and lays a pool of warm light below each lamp", () => {
  const renderer = new WebGLRenderer();
  const road = new Mesh(
    new PlaneGeometry(2 * lengthM, 4).rotateX(-Math.PI / 2),
    applyTunnelLight(new MeshStandardMaterial({ color: 0x888888 })),
  );
  road.position.set(x + lengthM / 2, y, z);
  const sun = new DirectionalLight(0xffffff, 1);
  const scene = new Scene().add(road, sun, new HemisphereLight(0x4060ff, 0x4060ff, 2)) as Scene;
  const camera = new OrthographicCamera(-lengthM, lengthM, 1, -1, 1, 50);
  camera.position.set(x + lengthM / 2, y + 20, z);
  camera.rotation.x = -Math.PI / 2;
  // A pixel for each half metre.
  renderer.setSize(4 * lengthM, 1, false);
  const pixels = new Uint8Array(16 * lengthM);
  const draw = () => {
    renderer.render(scene, camera);
    const { RGBA, UNSIGNED_BYTE } = WebGL2RenderingContext;
    renderer.getContext().readPixels(0, 0, 4 * lengthM, 1, RGBA, UNSIGNED_BYTE, pixels);
    return (alongM: number) => {
      const at = 4 * Math.floor(2 * (alongM + lengthM / 2));
      return { red: pixels[at], blue: pixels[at + 2] };
    };
  };

  lightTunnel({ start: { x, y, z }, end: { x: x + lengthM, y, z } });
  const inTunnel = draw();
  const [outside, inside] = [
    inTunnel(-10),
    [0, 5].map((aheadM) => inTunnel(tunnelLamps.firstM + 4 * tunnelLamps.everyM + aheadM)),
  ];
  expect(inTunnel(lengthM + 10)).toEqual(outside);
  expect(outside.blue).toBeGreaterThan(outside.red);
  for (const { red, blue } of inside) expect(red).toBeGreaterThan(blue);
  expect(inside[0].red).toBeGreaterThan(1.15 * inside[1].red);

  // From so far away that a pixel covers most of the way between two lamps, these form no pattern.
  const everyM = 7;
  renderer.setSize(Math.round((2 * lengthM) / everyM), 1, false);
  draw();
  const reds = [32, 39, 46, 53, 60, 67].map((alongM) => pixels[4 * Math.floor((alongM + lengthM / 2) / everyM)]);
  expect(Math.max(...reds)).toBeLessThan(1.03 * Math.min(...reds));
  renderer.setSize(4 * lengthM, 1, false);

  lightTunnel(undefined);
  expect(draw()(50)).toEqual(outside);
  road.geometry.dispose();
  road.material.dispose();
  renderer.dispose();
  renderer.forceContextLoss();
});
