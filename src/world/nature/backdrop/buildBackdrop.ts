import { type Color, Mesh, type MeshStandardMaterial, type Scene, Vector2, Vector3 } from "three";
import { lerp } from "../../../core/easing";
import type { ThemePreset } from "../../records";
import { currentAtmosphere } from "../air/atmosphere";
import type { SeaDirection } from "./coastBackdrop";
import { mountainSnow } from "./mountainColours";
import { mountainGeometry, mountainSteepness } from "./mountainGeometry";
import { mountainMaterial } from "./mountainMaterial";
import { isLowland, mountainRings } from "./mountainRings";

/**
 * Distant mountains all around, one mesh named "backdrop" that the world moves with the camera. Haze colour and sun
 * direction stay the caller's objects; geometry and material are the caller's to free.
 */
export function buildBackdrop(
  theme: ThemePreset,
  baseY: number,
  haze: Color,
  detail: 0 | 1,
  sunDir: Vector3,
  glow = 1,
  seaAt?: SeaDirection,
): Mesh {
  const sea = new Vector3();
  const { fogBase, fogFalloff } = theme.atmosphere;
  const material = mountainMaterial({
    haze,
    sunDir,
    sea,
    sinkY: baseY - 900,
    lowAir: new Vector2(baseY + fogBase, fogFalloff),
    glow,
    steepness: mountainSteepness(theme),
    isDetailed: detail === 1,
    isLowland: isLowland(theme),
    snow: mountainSnow(theme, baseY),
  });
  const mesh = new Mesh(mountainGeometry(theme, baseY, detail), material);
  mesh.name = "backdrop";
  mesh.frustumCulled = false;
  // The mountains are hidden in fog and thick snowfall: all that would show is a shade that no haze has.
  const { isEven, curtainM = Infinity } = currentAtmosphere();
  mesh.visible = !isEven && Math.exp(-mountainRings[0].r / curtainM) > 0.01;
  mesh.renderOrder = -1;
  const followSea = seaAt && seaFollower(seaAt, sea);
  mesh.onBeforeRender = (_, scene, camera) => {
    useEnvironment(material, scene);
    followSea?.(camera.position.x, camera.position.z);
  };
  return mesh;
}

/** Lights the mountains from the scene's sky, a little less than the land. */
function useEnvironment(material: MeshStandardMaterial, { environment, environmentIntensity }: Scene): void {
  if (material.envMap !== environment) {
    material.envMap = environment;
    material.needsUpdate = true;
  }
  material.envMapIntensity = 0.8 * environmentIntensity;
}

function seaFollower(seaAt: SeaDirection, sea: Vector3): (x: number, z: number) => void {
  const wanted = new Vector3();
  let isFirst = true;
  return (x, z) => {
    seaAt(x, z, wanted);
    const share = isFirst ? 1 : 0.04;
    isFirst = false;
    const [towardsX, towardsZ] = [lerp(sea.x, wanted.x, share), lerp(sea.y, wanted.y, share)];
    const length = Math.hypot(towardsX, towardsZ);
    if (length < 1e-6) sea.set(wanted.x, wanted.y, lerp(sea.z, wanted.z, share));
    else sea.set(towardsX / length, towardsZ / length, lerp(sea.z, wanted.z, share));
  };
}
