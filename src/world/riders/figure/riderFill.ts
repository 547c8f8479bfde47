import { type Material, MeshStandardMaterial, Vector4 } from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyTunnelLight } from "../../shaders/tunnelLight";
import { applySeeThrough } from "./seeThrough";

/** Red, green, blue and strength of the light that keeps riders visible at night. All of them share it. */
export const riderFillUniform = { value: new Vector4(0.62, 0.72, 1, 0) };

const patch = materialPatch("rider fill", {
  key: "|rider-fill",
  edit({ fragment, uniforms }) {
    uniforms.uRiderFill = riderFillUniform;
    fragment.declare("uniform vec4 uRiderFill;");
    // Cloth glows in its own colour, and only its edge in that of the night, so that a jersey is known in the dark.
    // Black stays black.
    fragment.after(
      "#include <emissivemap_fragment>",
      /* glsl */ `{
  float rim = pow( 1.0 - clamp( dot( normal, normalize( vViewPosition ) ), 0.0, 1.0 ), 2.5 );
  float bright = smoothstep( 0.03, 0.3, max( diffuseColor.r, max( diffuseColor.g, diffuseColor.b ) ) );
  // Most light comes from above, as from the sky: from all sides, it would make legs and backs look flat.
  float fromSky = 0.35 + 0.9 * smoothstep( -1.0, 1.0, dot( normal, viewMatrix[ 1 ].xyz ) );
  // No extra light at dusk, which still lights riders as it does the road: with more, they would glow.
  float dark = uRiderFill.a * smoothstep( 0.32, 0.36, uRiderFill.a );
  totalEmissiveRadiance += dark * fromSky
    * ( 0.3 * diffuseColor.rgb * ( 1.0 + 1.2 * rim ) * ( 0.2 + 0.8 * bright ) + uRiderFill.rgb * ( 0.01 * bright + 0.12 * rim ) );
}`,
    );
  },
});

const filled = new WeakSet<Material>();

/**
 * Lights a rider's standard material at night and in tunnels, and lets it fade where it hides the rider whom the camera
 * follows. Other materials are left alone.
 */
export function applyRiderFill(material: Material): void {
  if (!(material instanceof MeshStandardMaterial) || filled.has(material)) return;
  filled.add(material);
  patch(material);
  applyTunnelLight(material);
  applySeeThrough(material);
}
