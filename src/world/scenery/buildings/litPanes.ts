import { Color, type IUniform, MeshStandardMaterial } from "three";
import { hash3 } from "../../../core/random";
import type { ModelGeometryOptions } from "../../files/models/modelGeometry";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * Light from a lit room. At night our tone mapping takes colour away, as eyes do: warm light has to be stronger than it
 * looks.
 */
export const paneLight = new Color(1, 0.37, 0.02).multiplyScalar(0.3);

/** Glow of street lamps above which lit rooms begin to show: lamps already glow while the sun is up. */
const firstGlow = 0.15;
export const paneGlow = (lampGlow: number): number => Math.max(0, (lampGlow - firstGlow) / (1 - firstGlow));

const home = /^(house|cabin|cottage|shop|beach_shack|nb_chalet|church|hs_(?!scheune|stall))/;
const share = 0.45;
/** Small houses that always have light: they have one room, and whoever lives so far out is at home. */
const hut = /^(cabin|hs_(almhuette|chalet))/;
const storeyM = 2.7;

/** Tells which panes of a model have light behind them at night; undefined for a model that isn't a home. */
export function litPanesOf(model: string): ModelGeometryOptions["isLit"] {
  if (!home.test(model)) return undefined;
  // Heights count by storeys: both halves of a window stand above each other, and have to agree.
  return ({ name }, x, y, z) =>
    name === "fenster_glas" &&
    (hut.test(model) || hash3(Math.round(4 * x), Math.floor(y / storeyM), Math.round(4 * z)) < share);
}

/** Lets the panes that `litPanesOf` chose shine as street lamps do. */
export const lightPanes = materialPatch<{ lampGlow: IUniform<number> }>("lit panes", {
  key: "-panes",
  edit({ vertex, fragment, uniforms }, { lampGlow }) {
    uniforms.uLampGlow = lampGlow;
    uniforms.uPaneLight = { value: paneLight };
    vertex.declare("attribute float aSurf;");
    vertex.declare("varying float vLit;");
    vertex.after("#include <uv_vertex>", `vLit = step( ${surfaceKinds.light - 0.5}, aSurf );`);
    fragment.declare("varying float vLit;\nuniform float uLampGlow;\nuniform vec3 uPaneLight;");
    fragment.after(
      "#include <emissivemap_fragment>",
      `totalEmissiveRadiance += uPaneLight * ( max( 0.0, ( uLampGlow - ${firstGlow} ) / ${1 - firstGlow} ) * vLit );`,
    );
  },
  samples: (apply) => [apply(new MeshStandardMaterial(), { lampGlow: { value: 1 } })],
});
