import type { ThemeId } from "../../world/records";
import { clamp01 } from "../mixer/curves";
import { ambienceThemeWeights } from "./ambienceBeds";
import { byTime, daylightOf, nightnessOf, proximity, risen, weatherDamp, type AmbienceScene } from "./ambienceScene";

interface CallStyle {
  prefix: string;
  gain: number;
  /** Largest distance from the middle of the stereo field, 0 to 1. */
  width: number;
  /** Least seconds between two calls of this kind. */
  minGapS: number;
}

const call = (prefix: string, gain: number, width: number, minGapS: number): CallStyle => ({
  prefix,
  gain,
  width,
  minGapS,
});

/** Sounds that come now and then, such as animals, thunder and bells. */
export const ambienceShotStyles = {
  bird: call("so_bird_", 0.3, 0.85, 6),
  owl: call("so_owl_", 0.28, 0.7, 40),
  crow: call("so_crow_", 0.26, 0.8, 15),
  gull: call("so_gull_", 0.26, 0.8, 10),
  raptor: call("so_raptor_", 0.22, 0.6, 45),
  cuckoo: call("so_cuckoo_", 0.24, 0.6, 90),
  woodpecker: call("so_woodpecker_", 0.24, 0.7, 45),
  duck: call("so_duck_", 0.26, 0.7, 15),
  frog: call("so_frog_", 0.22, 0.7, 12),
  cow: call("so_cow_", 0.24, 0.7, 30),
  sheep: call("so_sheep_", 0.22, 0.7, 25),
  cowbell: call("so_cowbell_", 0.24, 0.6, 20),
  horse: call("so_horse_", 0.2, 0.7, 45),
  goat: call("so_goat_", 0.2, 0.7, 35),
  dog: call("so_dog_", 0.14, 0.5, 60),
  thunder: call("so_thunder_", 0.5, 0.4, 25),
  bell: call("so_bell_big_", 0.42, 0.5, 150),
  tramBell: call("so_tram_bell_", 0.24, 0.6, 30),
  tramPass: call("so_tram_pass_", 0.3, 0.5, 40),
} as const satisfies Readonly<Record<string, CallStyle>>;

export type CallKind = keyof typeof ambienceShotStyles;
export const ambienceShotKinds = Object.keys(ambienceShotStyles) as readonly CallKind[];
/** Calls per minute. Kinds that are missing stay silent. */
export type CallRates = ReadonlyMap<CallKind, number>;

type Animals = Readonly<Partial<Record<CallKind, number>>>;

const ambienceThemeAnimals: Readonly<Record<ThemeId, Animals>> = {
  lake: {
    cow: 0.2,
    sheep: 0.1,
    horse: 0.1,
    dog: 0.08,
    cuckoo: 0.3,
    woodpecker: 0.25,
    raptor: 0.1,
    crow: 0.1,
    gull: 0.1,
  },
  hills: {
    cow: 0.35,
    sheep: 0.35,
    horse: 0.15,
    goat: 0.08,
    dog: 0.1,
    cuckoo: 0.3,
    woodpecker: 0.3,
    raptor: 0.15,
    crow: 0.2,
  },
  alpine: { cow: 0.35, sheep: 0.2, goat: 0.2, dog: 0.04, cowbell: 0.8, cuckoo: 0.2, woodpecker: 0.2, raptor: 0.4 },
  coast: { sheep: 0.35, horse: 0.1, dog: 0.05, raptor: 0.05, crow: 0.1, gull: 1.4 },
  vineyard: { horse: 0.12, goat: 0.2, dog: 0.12, woodpecker: 0.1, raptor: 0.1, crow: 0.15 },
  canyon: { goat: 0.25, dog: 0.03, raptor: 0.5, crow: 0.15 },
  winter: { dog: 0.06, woodpecker: 0.3, raptor: 0.08, crow: 1 },
  farmland: { cow: 0.5, sheep: 0.2, horse: 0.2, dog: 0.15, cuckoo: 0.25, woodpecker: 0.15, raptor: 0.12, crow: 0.4 },
};
const cityAnimals: Animals = { crow: 0.2 };

const livestockHours = byTime(1, 1, 1, 0.4, 0.1, 1);
const cuckooHours = byTime(1, 0.6, 0.5, 0.2, 0, 0.6);
const raptorHours = byTime(0.6, 1, 0.6, 0, 0, 1);
const waterHours = byTime(1, 1, 1, 0.5, 0.1, 1);
const frogHours = byTime(0.3, 0.15, 0.5, 1, 0.9, 0.15);
const frogLands: Partial<Record<ThemeId, number>> = { winter: 0, canyon: 0.3, alpine: 0.4 };

export function ambienceShotRates(scene: AmbienceScene): CallRates {
  const rates = new Map<CallKind, number>();
  const { theme, city, time, weather, precip, altM, water, tunnel } = scene;
  if (tunnel) return rates;
  const animals = city ? cityAnimals : ambienceThemeAnimals[theme];
  const usual = (kind: CallKind) => animals[kind] ?? 0;
  const [day, night, damp, forest] = [daylightOf(time), nightnessOf(time), weatherDamp(scene), clamp01(scene.forest)];
  const rains = precip === "rain";
  const inRain = (share: number) => (rains ? share : 1);
  const inCity = (share: number) => (city ? share : 1);
  const isAlpine = theme === "alpine";
  const livestock = inCity(0) * livestockHours(time) * inRain(0.4) * (1 - 0.5 * forest);
  const [river, lake] = [proximity(water.river, 40, 400), proximity(water.lake, 20, 260)];
  const tramHours = time === "night" ? 0.5 : 1;

  const all: Record<CallKind, number> = {
    bird:
      (1.6 + 2.4 * forest) *
      day *
      damp *
      (city ? 0.8 : ambienceThemeWeights[theme].birds) *
      (isAlpine ? 1 - 0.6 * risen(500, 1100, altM) : 1),
    owl: night >= 0.75 ? (0.25 + 0.35 * forest) * inRain(0.3) * inCity(0.4) : 0,
    crow: usual("crow") * (1 - night) * damp,
    gull:
      (usual("gull") * (0.35 + 0.65 * proximity(water.sea, 40, 600)) +
        (theme === "coast" ? 0 : 0.6) * proximity(water.sea, 40, 600) +
        0.8 * river) *
      waterHours(time) *
      inRain(0.6),
    raptor: (usual("raptor") + (isAlpine ? 0.3 * risen(0, 800, altM) : 0)) * raptorHours(time) * damp * inCity(0),
    cuckoo: usual("cuckoo") * cuckooHours(time) * (0.3 + 0.7 * forest) * damp,
    woodpecker: usual("woodpecker") * (day > 0 ? 1 : 0) * (0.3 + 0.7 * forest) * damp,
    duck: Math.max(lake, 0.5 * river) * 0.9 * waterHours(time) * (theme === "winter" ? 0 : 1) * inRain(0.7),
    frog:
      Math.max(lake, 0.6 * proximity(water.stream, 10, 150)) *
      frogHours(time) *
      (frogLands[theme] ?? 1) *
      inRain(1.3) *
      inCity(0.3),
    cow: usual("cow") * livestock,
    sheep: usual("sheep") * livestock,
    cowbell: usual("cowbell") * livestock * (1 - risen(900, 1300, altM)),
    horse: usual("horse") * livestock,
    goat: usual("goat") * livestock,
    dog: usual("dog") * inCity(0) * (time === "night" ? 0.5 : 1) * inRain(0.5),
    thunder: rains ? 0.5 : weather === "rain" && precip === "none" ? 0.25 : 0,
    bell: city ? 0.06 + 0.35 * clamp01(scene.dom) : 0,
    tramBell: city ? (0.08 + 0.5 * clamp01(scene.tram)) * tramHours : 0,
    tramPass: city ? (0.06 + 0.45 * clamp01(scene.tram)) * tramHours : 0,
  };
  for (const kind of ambienceShotKinds) if (all[kind] > 0.001) rates.set(kind, all[kind]);
  return rates;
}
