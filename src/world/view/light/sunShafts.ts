import { type PerspectiveCamera, Vector3 } from "three";
import { smoothStep } from "../../../core/easing";
import type { WeatherLighting } from "../../nature/weather/records";

const ahead = new Vector3();

/** Writes the sun's place on the screen, −1 to 1, and gives how strong its rays are there. */
export function sunShafts(
  camera: PerspectiveCamera,
  sunDir: Vector3,
  daylight: number,
  { precip, weather }: Pick<WeatherLighting, "precip" | "weather">,
  screen: Vector3,
): number {
  screen.copy(camera.position).addScaledVector(sunDir, 1000).project(camera);
  if (sunDir.y <= 0.02 || camera.getWorldDirection(ahead).dot(sunDir) <= 0.1) return 0;
  const facing = 1 - smoothStep(1, 1.6, Math.max(Math.abs(screen.x), Math.abs(screen.y)));
  const low = 1 - smoothStep(0.12, 0.6, sunDir.y);
  const clear = precip === "none" || weather === "fog" ? 1 : 0.4;
  return facing * smoothStep(0.35, 0.8, daylight) * (0.12 + 0.43 * low) * clear;
}
