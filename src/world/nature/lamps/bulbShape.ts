import { InstancedMesh, MeshBasicMaterial, SphereGeometry, type Vector3Tuple } from "three";
import { materialPatch } from "../../shaders/shaderPatch";

/** Half the size of a bulb, unless its lamp says how large the glass is. */
export const bulbHalfM: Readonly<Vector3Tuple> = [0.221, 0.1275, 0.221];

/** Shader lines for bulbs that are stretched upwards. They are the glass of a lantern: a drum, narrower at its foot. */
const shapeStep = /* glsl */ `
vGlass = vec2( 0.0 );
if ( length( instanceMatrix[ 1 ].xyz ) > 1.2 ) {
  const vec3 halfM = vec3( ${bulbHalfM.join(", ")} );
  vec3 at = transformed / halfM;
  at.y = clamp( 2.0 * at.y, -1.0, 1.0 );
  at.xz *= mix( 0.68, 1.0, 0.5 + 0.5 * at.y ) / max( length( at.xz ), 0.86 );
  transformed = at * halfM;
  vGlass = vec2( 1.0, at.y );
}`;

/**
 * Shader lines for the light of a lantern. Frosted glass spreads the light of its bulb, and is brightest around it: as
 * bright as that all over, it would be a white hole in the night.
 */
const spreadStep = /* glsl */ `
if ( vGlass.x > 0.5 ) outgoingLight = min( outgoingLight, vec3( 1.0, 0.6, 0.2 ) * mix( 2.0, 0.6, smoothstep( 0.0, 1.0, abs( vGlass.y + 0.1 ) ) ) );`;

export const fillLanterns = materialPatch("glass of lanterns", {
  key: "lamp-glass",
  edit({ vertex, fragment }) {
    vertex.declare("varying vec2 vGlass;");
    vertex.after("#include <begin_vertex>", shapeStep);
    fragment.declare("varying vec2 vGlass;");
    fragment.before("#include <opaque_fragment>", spreadStep);
  },
  samples: (apply) => [new InstancedMesh(new SphereGeometry(), apply(new MeshBasicMaterial(), undefined), 1)],
});
