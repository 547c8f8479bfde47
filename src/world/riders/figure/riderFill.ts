import { type Material, MeshStandardMaterial, Vector4 } from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyTunnelLight } from "../../shaders/tunnelLight";

/** Red, green, blue and strength of the light that keeps riders visible at night. All of them share it. */
export const riderFillUniform = { value: new Vector4(0.62, 0.72, 1, 0) };

const patch = materialPatch("rider fill", {
  key: "|rider-fill",
  edit({ fragment, uniforms }) {
    uniforms.uRiderFill = riderFillUniform;
    fragment.declare("uniform vec4 uRiderFill;");
    // Dark cloth stays dark and gets a light edge, light cloth is lifted as a whole.
    fragment.after("#include <emissivemap_fragment>", /* glsl */`{
  float rim = pow( 1.0 - clamp( dot( normal, normalize( vViewPosition ) ), 0.0, 1.0 ), 2.5 );
  float dark = 1.0 - smoothstep( 0.03, 0.3, dot( diffuseColor.rgb, vec3( 0.2126, 0.7152, 0.0722 ) ) );
  totalEmissiveRadiance += uRiderFill.rgb * uRiderFill.a
    * ( ( 0.15 * diffuseColor.rgb + 0.16 ) * ( 1.0 + 1.8 * rim ) * ( 1.0 - 0.8 * dark ) + 0.1 * dark * rim );
}`);
  },
});

const filled = new WeakSet<Material>();

/** Lights a standard material at night; others are left alone. */
export function applyRiderFill(material: Material): void {
  if (!(material instanceof MeshStandardMaterial) || filled.has(material)) return;
  filled.add(material);
  patch(material);
  applyTunnelLight(material);
}
