import { Mesh, MeshBasicMaterial, OrthographicCamera, PlaneGeometry, WebGLRenderer, WebGLRenderTarget } from "three";
import { expect, it } from "vitest";
import { clonePatched, materialPatch, shaderPatches } from "../../../shaders/shaderPatch";
import { cutSoftly, declareSoftCut, softenEdges } from "./softEdges";

it("smooths an edge where pixels have several samples, and elsewhere lets nothing grow", () => {
  const addEdge = materialPatch("test edge", {
    key: "-test",
    edit(shader) {
      declareSoftCut(shader);
      shader.fragment.after("#include <color_fragment>", cutSoftly("2.4 - gl_FragCoord.x", "1.0"));
    },
  });
  shaderPatches.pop();
  const base = addEdge(new MeshBasicMaterial());
  softenEdges(base);
  // Each level of detail has such a copy.
  const material = clonePatched(base);
  const plane = new PlaneGeometry(2, 2);
  const renderer = new WebGLRenderer();
  const row = (samples: number) => {
    const target = new WebGLRenderTarget(4, 1, { samples });
    renderer.setRenderTarget(target);
    renderer.render(new Mesh(plane, material), new OrthographicCamera(-1, 1, 1, -1, -1, 1));
    const pixels = new Uint8Array(16);
    renderer.readRenderTargetPixels(target, 0, 0, 4, 1, pixels);
    target.dispose();
    return [0, 1, 2, 3].map((x) => pixels[4 * x] / 255);
  };
  const [, , edge] = row(4);
  expect(edge).toBeGreaterThan(0.1);
  expect(edge).toBeLessThan(0.9);
  expect(row(0)).toEqual([1, 1, 0, 0]);
  expect(row(4)).toEqual([1, 1, edge, 0]);
  for (const thing of [base, material, plane, renderer]) thing.dispose();
  renderer.forceContextLoss();
});
