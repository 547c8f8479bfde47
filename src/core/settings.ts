import { scopedKey } from "./accountStorage";
import { defaultDrivetrain, defaultTrainerModel } from "./gearing";
import { parseJson } from "./json";
import { storageGet, storageSet } from "./storage";
import { flag, number, oneOf, record, type Field } from "./storedFields";

export const themes = ["system", "light", "dark"] as const;
export const languages = ["system", "de", "en"] as const;
export const shiftMethods = ["sim", "erg"] as const;
export const riderFigures = ["w", "m"] as const;
export const bikeTypes = ["road", "aero", "gravel", "stadtrad", "mamachari", "cruiser", "beach"] as const;
/** The hours and weathers that a world can have. */
export const realTimes = ["morning", "noon", "evening", "dusk", "night"] as const;
export const realWeathers = ["sun", "cloudy", "rain", "snow", "fog"] as const;
/** What riders can choose. `auto` stands for the landscape's usual time of day, and for sunny weather. */
export const worldTimes = ["auto", "random", ...realTimes] as const;
export const worldWeathers = ["auto", "random", ...realWeathers] as const;
export const graphicsModes = ["auto", "low", "medium", "high", "ultra"] as const;
export const riderNameModes = ["off", "near", "always"] as const;

export type RiderFigure = (typeof riderFigures)[number];
export type BikeType = (typeof bikeTypes)[number];
export type WorldTime = (typeof worldTimes)[number];
export type WorldWeather = (typeof worldWeathers)[number];
export type GraphicsMode = (typeof graphicsModes)[number];

/** Limits for what the program asks of the trainer. */
export interface TrainerLimits {
  maxWatt: number;
  maxGradePct: number;
  minGradePct: number;
  /** The fastest change of the grade, % per second. */
  gradeRatePctS: number;
  /** The fastest change of the watts, W per second. */
  wattRateWS: number;
  /** Least watts that the trainer is ever told to hold. After a stop, watts rise from here. */
  minErgWatt: number;
}

export interface AppSettings {
  theme: (typeof themes)[number];
  lang: (typeof languages)[number];
  limits: TrainerLimits;
  riderKg: number;
  bikeKg: number;
  ftpW: number;
  /** Teeth on the trainer's real chainring and cog. */
  chainring: number;
  cog: number;
  /** Mass in kg with which the trainer is assumed to simulate a grade. */
  trainerMassKg: number;
  /** Whether virtual gears work through a simulated grade (`sim`) or through watts (`erg`). */
  shiftMethod: (typeof shiftMethods)[number];
  playField6IsShift: boolean;
  /** Whether the rider and others on the same route see each other. */
  online: boolean;
  riderName: string;
  menuNav: boolean;
  introSound: boolean;
  music: boolean;
  musicVolume: number;
  riderFigure: RiderFigure;
  bikeType: BikeType;
  calmCamera: boolean;
  steerAssist: boolean;
  worldTime: WorldTime;
  worldWeather: WorldWeather;
  fxVolume: number;
  graphics: GraphicsMode;
  miniMap: boolean;
  riderNames: (typeof riderNameModes)[number];
  devOverlay: boolean;
}

/** Least and greatest values, for stored settings as well as for what riders type. */
export const settingBounds = {
  riderKg: { min: 30, max: 200 },
  bikeKg: { min: 3, max: 30 },
  ftpW: { min: 50, max: 600 },
  chainring: { min: 20, max: 60 },
  cog: { min: 9, max: 36 },
  trainerMassKg: { min: 40, max: 150 },
  maxWatt: { min: 50, max: 1500 },
  maxGradePct: { min: 0, max: 20 },
  minGradePct: { min: -15, max: 0 },
  gradeRatePctS: { min: 0.5, max: 20 },
  wattRateWS: { min: 10, max: 1000 },
  minErgWatt: { min: 0, max: 150 },
} as const;

function bounded(name: keyof typeof settingBounds, normal: number): Field<number> {
  const { min, max } = settingBounds[name];
  return number(normal, min, max);
}

export const normaliseLimits: Field<TrainerLimits> = record({
  maxWatt: bounded("maxWatt", 400),
  maxGradePct: bounded("maxGradePct", 12),
  minGradePct: bounded("minGradePct", -8),
  gradeRatePctS: bounded("gradeRatePctS", 4),
  wattRateWS: bounded("wattRateWS", 150),
  minErgWatt: bounded("minErgWatt", 40),
});

/**
 * Makes complete and valid settings of anything that was stored, be it by an old version, by another device, or broken.
 */
export const normaliseSettings: Field<AppSettings> = record({
  theme: oneOf(themes, "system"),
  lang: oneOf(languages, "system"),
  limits: normaliseLimits,
  riderKg: bounded("riderKg", 75),
  bikeKg: bounded("bikeKg", 8),
  ftpW: bounded("ftpW", 200),
  chainring: bounded("chainring", defaultDrivetrain.chainring),
  cog: bounded("cog", defaultDrivetrain.cog),
  trainerMassKg: bounded("trainerMassKg", defaultTrainerModel.massKg),
  shiftMethod: oneOf(shiftMethods, "sim"),
  playField6IsShift: flag(true),
  online: flag(true),
  riderName: (stored) => (typeof stored === "string" ? stored.slice(0, 20) : ""),
  menuNav: flag(true),
  introSound: flag(true),
  music: flag(true),
  musicVolume: number(0.2, 0, 1),
  riderFigure: oneOf(riderFigures, "m"),
  bikeType: oneOf(bikeTypes, "road"),
  calmCamera: flag(false),
  steerAssist: flag(true),
  worldTime: oneOf(worldTimes, "auto"),
  worldWeather: oneOf(worldWeathers, "auto"),
  fxVolume: number(0.7, 0, 1),
  graphics: oneOf(graphicsModes, "auto"),
  miniMap: flag(true),
  riderNames: oneOf(riderNameModes, "always"),
  devOverlay: flag(false),
});

export const defaultSettings: Readonly<AppSettings> = normaliseSettings();

/**
 * Settings that are synced between the rider's devices, as two documents. Name, graphics and developer overlay stay on
 * each device.
 */
export const syncedSettingsKeys = [
  "theme",
  "lang",
  "limits",
  "riderKg",
  "bikeKg",
  "ftpW",
  "chainring",
  "cog",
  "trainerMassKg",
  "shiftMethod",
  "playField6IsShift",
  "online",
  "menuNav",
  "introSound",
  "music",
  "musicVolume",
  "calmCamera",
  "steerAssist",
  "worldTime",
  "worldWeather",
  "fxVolume",
  "miniMap",
  "riderNames",
] as const satisfies readonly (keyof AppSettings)[];
export const syncedRiderKeys = ["riderFigure", "bikeType"] as const satisfies readonly (keyof AppSettings)[];

const settingsKey = "quenmark.settings.v1";

/** Settings of the current account. What can't be read becomes the default; never throws. */
export const loadSettings = (): AppSettings => parseSettings(storageGet(scopedKey(settingsKey)));

/** Only the trainer hub calls this, when it adopts new settings. */
export const saveSettings = (settings: AppSettings): void =>
  storageSet(scopedKey(settingsKey), JSON.stringify(settings));

export const parseSettings = (text: string | null): AppSettings => normaliseSettings(parseJson(text));
