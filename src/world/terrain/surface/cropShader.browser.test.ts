import {
  FloatType,
  Mesh,
  NearestFilter,
  OrthographicCamera,
  PlaneGeometry,
  Scene,
  ShaderMaterial,
  Vector2,
  Vector4,
  WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { expect, it } from "vitest";
import { hash3 } from "../../space/random";
import { themePresets } from "../../routes/themes";
import { CropLattice, cropPlotAt } from "../cropLattice";
import { cropShader } from "./cropShader";

it("draws crops on the very plots on which they are planted, also far out", () => {
  const fields = themePresets.farmland.fields!;
  const seed = -1234;
  const lattice = new CropLattice(fields, seed);
  const origin = new Vector2(29_952, -17_408);
  const places = Array.from({ length: 128 }, (_, i) => new Vector2(512 * hash3(i, 1, 5), 512 * hash3(i, 2, 5)));

  const renderer = new WebGLRenderer();
  const target = new WebGLRenderTarget(places.length, 1, {
    type: FloatType,
    minFilter: NearestFilter,
    magFilter: NearestFilter,
  });
  const material = new ShaderMaterial({
    uniforms: {
      uPlaces: { value: places },
      uOrigin: { value: origin },
      uSeed: { value: lattice.so },
      uField: { value: new Vector4(lattice.W, lattice.L, lattice.ca, lattice.sa) },
    },
    vertexShader: "void main() { gl_Position = vec4( position.xy, 0.0, 1.0 ); }",
    fragmentShader: `uniform vec2 uPlaces[ ${places.length} ]; uniform vec2 uOrigin; uniform vec4 uField; uniform float uSeed; ${cropShader}
      void main() {
        Plot plot = plotAt( uPlaces[ int( gl_FragCoord.x ) ], uOrigin, uField, uSeed );
        vec2 toBorder = min( plot.at, uField.xy - plot.at );
        gl_FragColor = vec4( min( toBorder.x, toBorder.y ), plot.pick, plot.alongV ? 1.0 : 0.0, 1.0 );
      }`,
  });
  renderer.setRenderTarget(target);
  renderer.render(new Scene().add(new Mesh(new PlaneGeometry(2, 2), material)) as Scene, new OrthographicCamera());
  const drawn = new Float32Array(4 * places.length);
  renderer.readRenderTargetPixels(target, 0, 0, places.length, 1, drawn);
  renderer.dispose();
  renderer.forceContextLoss();

  const wrong = places.filter((place, i) => {
    const { crop, edge, alongV } = cropPlotAt(fields, seed, place.x + origin.x, place.y + origin.y);
    const [drawnEdge, pick, drawnAlongV] = drawn.subarray(4 * i);
    return Math.abs(edge - drawnEdge) > 0.02 || crop !== lattice.cropOf(pick) || alongV !== (drawnAlongV === 1);
  });
  expect(wrong).toEqual([]);
});
