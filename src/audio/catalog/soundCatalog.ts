export type SoundKind = "loop" | "shot" | "music";

export interface SoundAsset {
  /** Name of the file in `assets/audio/`. */
  file: string;
  /** Length in seconds. */
  dur: number;
  loop: boolean;
  kind: SoundKind;
}

/**
 * Recordings by the beginning of their ids, with their lengths in seconds. In a list of lengths, the ids end in 01, 02
 * and so on.
 */
const families: readonly (readonly [
  prefix: string,
  kind: SoundKind,
  lengths: Readonly<Record<string, number>> | readonly number[],
])[] = [
  [
    "so_amb_",
    "loop",
    {
      bells: 28,
      cicadas: 24,
      city: 32,
      desert: 32,
      forest: 32,
      lake: 32,
      meadow: 32,
      mountain_wind: 30,
      night: 10.5,
      pub: 18,
      rain: 30,
      stream: 30,
      surf: 36,
      winter: 32,
    },
  ],
  ["so_bell_big_", "shot", [7, 8, 8]],
  ["so_bike_bell_", "shot", [1.13, 1.31]],
  ["so_bird_", "shot", [2.1, 2.18, 3.18, 1.73, 2.75]],
  ["so_brass_", "shot", [6]],
  ["so_cowbell_", "shot", [4, 4, 4]],
  ["so_crow_", "shot", [2.64, 1.6, 1.95, 0.54, 2.3]],
  ["so_crowd_applause_", "shot", [5, 5]],
  ["so_crowd_cheer_", "shot", [5, 5, 5]],
  ["so_cuckoo_", "shot", [3.5]],
  ["so_dog_", "shot", [1.97]],
  ["so_frog_", "shot", [1.09, 2.43, 1.45, 2.2]],
  ["so_glass_", "shot", [0.7, 0.61]],
  ["so_goat_", "shot", [0.96, 0.81, 1.38]],
  ["so_gull_", "shot", [0.7, 1.66, 1.9, 2.32, 2.49]],
  ["so_horse_", "shot", [1.34]],
  ["so_jingle_", "shot", { down_01: 0.79, up_01: 0.57, up_02: 0.8, win_01: 0.91, win_02: 0.8, win_03: 0.94 }],
  ["so_music_ride_", "music", [97.22, 144.36, 140.18]],
  ["so_music_street_", "loop", [20.72]],
  ["so_owl_", "shot", [1.07, 1.1, 1.17]],
  ["so_pigeons_", "shot", [1.6, 1.64]],
  ["so_raptor_", "shot", [2.17, 1.4, 0.99]],
  ["so_sheep_", "shot", [0.7, 0.76, 0.46, 0.68, 0.73]],
  ["so_thunder_", "shot", [11, 13, 13]],
  ["so_tram_bell_", "shot", [2.91]],
  ["so_tram_pass_", "shot", [11, 11]],
  [
    "so_ui_",
    "shot",
    {
      back_01: 0.06,
      click_01: 0.03,
      confirm_01: 0.29,
      confirm_02: 0.52,
      pop_01: 0.1,
      select_01: 0.04,
      tick_01: 0.03,
      toggle_01: 0.11,
    },
  ],
  ["so_woodpecker_", "shot", [2.2, 2.4]],
];

/** All recordings by id, except the music of the menus. Every other sound is synthesised. */
export const soundCatalog: ReadonlyMap<string, SoundAsset> = new Map(
  families.flatMap(([prefix, kind, lengths]) => {
    const named = Array.isArray(lengths)
      ? lengths.map((dur, i) => [String(i + 1).padStart(2, "0"), dur] as const)
      : Object.entries(lengths as Record<string, number>);
    return named.map(
      ([name, dur]) => [prefix + name, { file: `${prefix}${name}.ogg`, dur, loop: kind === "loop", kind }] as const,
    );
  }),
);

const ids = [...soundCatalog.keys()].sort();

export const soundIdsWithPrefix = (prefix: string): readonly string[] => ids.filter((id) => id.startsWith(prefix));
export const soundEntry = (id: string): SoundAsset | undefined => soundCatalog.get(id);
