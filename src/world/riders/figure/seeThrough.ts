import {
  BackSide,
  type Material,
  MeshDepthMaterial,
  MeshStandardMaterial,
  Vector2,
  type Vector3,
  Vector4,
} from "three";
import { smoothStep } from "../../../core/easing";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * Rider whom the camera follows: their place on the ground in x and y, the direction in which they look in z and w. All
 * riders' materials share it. Without a direction nobody is in the way.
 */
const watched = { value: new Vector4() };
/** Where the rider's camera is on the map. Shadows and mirrors have cameras of their own. */
const eye = { value: new Vector2() };
/** Metres behind the rider up to which others may hide them from the camera. */
const farthestM = 9;

const patch = materialPatch("riders in the way", {
  key: "-in-the-way",
  edit({ vertex, fragment, uniforms }) {
    uniforms.uWatched = watched;
    uniforms.uWatcher = eye;
    vertex.declare("uniform vec4 uWatched;\nuniform vec2 uWatcher;\nvarying float vInTheWay;");
    // The whole body fades alike: half a rider would be a strange sight.
    vertex.after(
      "#include <project_vertex>",
      /* glsl */ `{
  vec2 away = modelMatrix[ 3 ].xz - uWatched.xy;
  vec2 sight = normalize( uWatched.xy - uWatcher + 1e-4 );
  float beside = abs( away.x * sight.y - away.y * sight.x );
  vInTheWay = smoothstep( 0.7, 1.5, -dot( away, uWatched.zw ) ) * ( 1.0 - smoothstep( 0.45, 0.8, beside ) );
}`,
    );
    fragment.declare("varying float vInTheWay;");
    // Riders fade by losing pixels in a fixed pattern. Real transparency would have to be drawn in order, and with
    // shaders of its own.
    fragment.before(
      "#include <clipping_planes_fragment>",
      "if ( fract( 52.9829189 * fract( dot( gl_FragCoord.xy, vec2( 0.06711056, 0.00583715 ) ) ) ) < vInTheWay ) discard;",
    );
  },
  samples: (apply) => [apply(new MeshStandardMaterial()), apply(new MeshDepthMaterial())],
});

/** Lets whoever wears this material fade while they ride between the camera and the rider that it follows. */
export const applySeeThrough = (material: Material): void => void patch(material);

/** Material for the shadow of somebody who may fade: it fades with them. */
export function fadingShadow(): MeshDepthMaterial {
  return patch(new MeshDepthMaterial({ side: BackSide }));
}

/** How far somebody at a place has faded, 0 to 1, as the shader has it. */
export function fadedAt({ x, z }: Readonly<Vector3>): number {
  const { x: watchedX, y: watchedZ, z: aheadX, w: aheadZ } = watched.value;
  if (aheadX === 0 && aheadZ === 0) return 0;
  const behindM = (watchedX - x) * aheadX + (watchedZ - z) * aheadZ;
  if (behindM < 0.7 || behindM > farthestM) return 0;
  const sightX = watchedX - eye.value.x;
  const sightZ = watchedZ - eye.value.y;
  const besideM = Math.abs((x - watchedX) * sightZ - (z - watchedZ) * sightX) / Math.hypot(sightX, sightZ);
  return smoothStep(0.7, 1.5, behindM) * (1 - smoothStep(0.45, 0.8, besideM));
}

/**
 * Sets the rider whom the camera follows, or null for nobody. `yaw` is where they look: others fade only while the
 * camera is close behind that rider.
 */
export function watchRider(place: Readonly<Vector3> | null, yaw = 0, camera?: Readonly<Vector3>): void {
  const aheadX = Math.sin(yaw);
  const aheadZ = Math.cos(yaw);
  const behindM = place && camera ? (place.x - camera.x) * aheadX + (place.z - camera.z) * aheadZ : 0;
  if (camera) eye.value.set(camera.x, camera.z);
  if (place && behindM > 1.5 && behindM < farthestM) watched.value.set(place.x, place.z, aheadX, aheadZ);
  else watched.value.set(0, 0, 0, 0);
}
