import { DataTexture, MeshStandardMaterial } from "three";
import { declareSurfaceSmear } from "../../../shaders/motionSmear";
import { materialPatch } from "../../../shaders/shaderPatch";

/** Lets some of the padlocks on a fence flash, each for a moment as one passes close by. */
export const addFenceShine = materialPatch("lock fence", {
  key: "-schloesser",
  edit(shader) {
    declareSurfaceSmear(shader);
    const { fragment } = shader;
    fragment.replace("#include <map_fragment>", "diffuseColor *= smearSurf( map, vMapUv );");
    // From afar, wire is thinner than a pixel and covers only a share of it. Cut off at one opacity, the mesh would
    // break into dots. It becomes one even tone instead, as light as the wire, not as what lies behind it.
    fragment.replace(
      "#include <alphatest_fragment>",
      /* glsl */ `
{
  vec2 diamonds = fwidth( vMapUv ) * vec2( 64.0, 32.0 );
  float blur = smoothstep( 0.15, 0.3, max( diamonds.x, diamonds.y ) );
  diffuseColor.a = mix( diffuseColor.a, max( diffuseColor.a, texture2D( map, vMapUv, 2.0 ).a ), blur );
  if ( diffuseColor.a < mix( 0.36, 0.1, blur ) ) discard;
  diffuseColor.rgb += 0.1 * ( 1.0 - diffuseColor.a );
  diffuseColor.a = min( 1.0, diffuseColor.a * mix( 1.1, 1.6, blur ) );
}`,
    );
    fragment.after(
      "#include <emissivemap_fragment>",
      /* glsl */ `
{
  vec2 lock = floor( vMapUv * vec2( 96.0, 48.0 ) );
  float chance = fract( sin( dot( lock, vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
  float turn = 9.0 * dot( normalize( vViewPosition ), vec3( 0.57, 0.31, 0.76 ) ) + 40.0 * chance;
  float near = 1.0 - smoothstep( 0.0015, 0.004, length( fwidth( vMapUv ) ) );
  totalEmissiveRadiance += diffuseColor.rgb * ( pow( max( 0.0, sin( turn ) ), 24.0 ) * step( 0.55, chance ) * near * 0.9 );
}`,
    );
  },
  samples: (apply) => [
    apply(new MeshStandardMaterial({ map: new DataTexture(new Uint8Array(4)), alphaTest: 0.5 }), undefined),
  ],
});
