import type { Vector3Like } from "three";
import type { LinearColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import type { ThemePreset } from "../../records";
import { roadShade } from "../../shaders/footShadow";
import { leastShade } from "../../shaders/hiddenSky";
import { dryFloor, patchSunShadows, sunspots, wetFloor } from "../../shaders/sunShadowChunk";
import { patchVertexColours } from "../../shaders/vertexColours";
import type { WeatherLighting } from "../weather/records";
import { atmosphereFor, setAtmosphere } from "./atmosphere";
import { colorGradeFor } from "./colorGrade";
import { hazeInShadow } from "./earthShadow";
import { installFogChunks, restoreFogChunks } from "./fogChunks";
import { hazeOverLand } from "./hazeDepth";
import { sunsetShare } from "./lowSun";
import { shadowFill } from "./shadowFill";
import { installToneMapping, restoreToneMapping } from "./toneMapping";

export interface WorldTexts {
  theme: ThemePreset;
  lighting: WeatherLighting;
  sunDir: Vector3Like;
  /** Factor from the haze's colour to that of the clear sky above. */
  hazeRise?: Readonly<LinearColour>;
  /** The route's lowest altitude. */
  baseY: number;
  /** Whether the graphics card has time for air that colours what is far away. */
  isRich: boolean;
  city?: boolean;
}

/** How much of the sun's colour the haze has, 0 to 1. */
export const hazeGlow = ({ replaceSky, daylight }: Pick<WeatherLighting, "replaceSky" | "daylight">): number =>
  replaceSky ? clamp(daylight, 0, 1) : 1;

let newest: symbol | undefined;

/**
 * Writes a world's colours, shadows and air into the shader chunks that all materials share, and returns a function
 * that undoes it. A shader keeps the chunks that it was linked with, so this happens once for a world, before its first
 * material is prepared.
 */
export function installWorldTexts({ theme, lighting, sunDir, hazeRise, baseY, isRich, city }: WorldTexts): () => void {
  const own = (newest = Symbol(theme.id));
  const { weather, replaceSky } = lighting;
  const { fogBase, fogFalloff } = theme.atmosphere;
  const snow = theme.ground.snowLine < 0;
  installToneMapping(colorGradeFor(theme.id, lighting), shadowFill(lighting, { city, snow }));
  roadShade.value = snow ? 0.2 : 0;
  const isSharp = !replaceSky || (weather === "sun" && lighting.sunElev > 0);
  sunspots.value = isSharp ? 1 : 0;
  // In snow, tone mapping lightens the shade already.
  leastShade.value = isSharp && !snow ? 0.65 : 0;
  const restoreSunShadows = patchSunShadows({
    floor: weather === "rain" || weather === "snow" || weather === "fog" ? wetFloor : dryFloor,
    isSharp,
  });
  const restoreVertexColours = patchVertexColours();
  // Has to be set before the fog's shader chunk, which is made from it.
  const air = atmosphereFor(lighting, theme.id, isRich);
  // Warm air hides more of the land that it lies over.
  const lowSun = replaceSky ? sunsetShare(lighting) : 0;
  // A town's towers stand too near for the air before them to be as blue as the sky above it. With such air, dark stone
  // and slate would look violet.
  const skyTint = air.isEven || city ? undefined : hazeRise;
  setAtmosphere({
    ...air,
    shadowTint: replaceSky ? hazeInShadow(lighting) : undefined,
    depth: { land: hazeOverLand(theme, air.hazeBoost * (1 + lowSun)), sky: skyTint ?? [1, 1, 1] },
  });
  installFogChunks({
    baseY: baseY + fogBase,
    falloff: fogFalloff,
    edgeStart: 665,
    edgeEnd: 910,
    sunDir,
    sunGlow: hazeGlow(lighting),
  });
  return () => {
    restoreSunShadows();
    restoreVertexColours();
    // Skipped if a newer world has installed its own fog and tones.
    if (newest !== own) return;
    restoreFogChunks();
    restoreToneMapping();
  };
}
