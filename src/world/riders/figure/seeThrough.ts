import { type Material, type Vector3, Vector4 } from "three";
import { materialPatch } from "../../shaders/shaderPatch";

/** Who is watched: their place on the ground, and where they look. All riders share it; without a direction nobody is in the way. */
const watched = { value: new Vector4() };
/** From further away nobody is hidden by others. */
const farthestM = 9;

const patch = materialPatch("riders in the way", {
  key: "-in-the-way",
  edit({ vertex, fragment, uniforms }) {
    uniforms.uWatched = watched;
    vertex.declare("uniform vec4 uWatched;\nvarying float vInTheWay;");
    // The same for a whole body: half a rider would be a strange sight.
    vertex.after("#include <project_vertex>", /* glsl */`{
  vec2 away = modelMatrix[ 3 ].xz - uWatched.xy;
  vec2 sight = normalize( uWatched.xy - cameraPosition.xz + 1e-4 );
  float beside = abs( away.x * sight.y - away.y * sight.x );
  vInTheWay = smoothstep( 0.7, 1.5, -dot( away, uWatched.zw ) ) * ( 1.0 - smoothstep( 0.45, 0.8, beside ) );
}`);
    fragment.declare("varying float vInTheWay;");
    // Dots instead of glass: those need no order, and no shaders of their own.
    fragment.before("#include <clipping_planes_fragment>", "if ( fract( 52.9829189 * fract( dot( gl_FragCoord.xy, vec2( 0.06711056, 0.00583715 ) ) ) ) < vInTheWay ) discard;");
  },
});

/** Whoever rides between the camera and the rider that it follows fades away. */
export const applySeeThrough = (material: Material): void => void patch(material);

/** `yaw` is where the rider looks; whoever is watched from the front or the side, or not at all, is in nobody's shade. */
export function watchRider(place: Readonly<Vector3> | null, yaw = 0, camera?: Readonly<Vector3>): void {
  const aheadX = Math.sin(yaw);
  const aheadZ = Math.cos(yaw);
  const behindM = place && camera ? (place.x - camera.x) * aheadX + (place.z - camera.z) * aheadZ : 0;
  if (place && behindM > 1.5 && behindM < farthestM) watched.value.set(place.x, place.z, aheadX, aheadZ);
  else watched.value.set(0, 0, 0, 0);
}
