import { DataTexture, MeshStandardMaterial, type Texture, Vector2 } from "three";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyTunnelLight } from "../../shaders/tunnelLight";
import type { RoadDetail } from "./roadMaterial";

/** Metres of road in one repeat of the asphalt's fine structure. */
const detailM = 3;

const addPaint = materialPatch<Pick<RoadDetail, "map" | "mean">>("road paint", {
  key: "tw-paint",
  edit(shader, { map, mean }) {
    const { vertex, fragment, uniforms } = shader;
    uniforms.tGrain = { value: map };
    uniforms.uGrainRep = { value: new Vector2((2 * roadHalfWidthM) / detailM, 24) };
    uniforms.uGrainMean = { value: mean };
    vertex.declare("attribute vec2 aGrain;\nvarying vec2 vGrain;");
    vertex.after("#include <uv_vertex>", "vGrain = aGrain;");
    fragment.declare(
      "varying vec2 vGrain;\nuniform sampler2D tGrain;\nuniform vec2 uGrainRep;\nuniform float uGrainMean;",
    );
    // The road's grain shows through the paint.
    fragment.after(
      "#include <map_fragment>",
      "diffuseColor.rgb *= mix( vec3( 1.0 ), texture2D( tGrain, vGrain * uGrainRep ).rgb / uGrainMean, 0.45 );",
    );
  },
  samples: () => [
    markingMaterial(new DataTexture(new Uint8Array(4)), { map: new DataTexture(new Uint8Array(4)), mean: 0.2 }),
  ],
});

/** Paint for the meshes of `buildMarkings`. */
export function markingMaterial(mask: Texture, detail: Pick<RoadDetail, "map" | "mean">): MeshStandardMaterial {
  return applyTunnelLight(
    addPaint(
      new MeshStandardMaterial({
        map: mask,
        vertexColors: true,
        transparent: true,
        depthWrite: false,
        roughness: 0.62,
        polygonOffset: true,
        polygonOffsetFactor: -4,
        polygonOffsetUnits: -8,
      }),
      detail,
    ),
  );
}
