import type { BufferGeometry } from "three";
import { clamp } from "../../../../core/numbers";
import { hexColour, linearColour, type LinearColour, mixColours, scaleColour } from "../../../../core/colour";
import { modelGeometry } from "../../../files/models/modelGeometry";
import type { WorldModels } from "../../../landscape/buildSite";
import type { ThemePreset } from "../../../records";
import { catalogByCategory } from "../../../scenery/catalog/themeCatalog";
import { cropColours } from "../../../terrain/surface/cropUniforms";
import { standingCrops } from "../../../terrain/standingCrops";
import { brokenStoneGeometry, stoneGeometry } from "../shapes/rocks";
import { standGeometry } from "../shapes/stand";
import { grassTuftGeometry, petalColours, type TuftColours, type TuftOptions, type TuftProfile } from "../shapes/tufts";
import { type GrassClimate, themeClimate } from "../themeClimate";

export const tuftProfiles: Readonly<Record<GrassClimate, TuftProfile>> = {
  meadow: { blades: 9, h: 0.52, w: 0.08, spread: 0.3, lean: 0.3, curl: 0.32 },
  dry: { blades: 9, h: 0.42, w: 0.034, spread: 0.11, lean: 0.5, curl: 0.3 },
  dune: { blades: 9, h: 0.7, w: 0.08, spread: 0.26, lean: 0.4, curl: 0.4 },
  frost: { blades: 7, h: 0.42, w: 0.055, spread: 0.22, lean: 0.28, curl: 0.16 },
  alpine: { blades: 9, h: 0.3, w: 0.07, spread: 0.3, lean: 0.38, curl: 0.28 },
};

/** Many fine blades over the whole square that a tuft stands in: a few broad ones look like lone agaves on a lawn. */
const lawn = ({ blades, h, w, spread, lean, curl }: TuftProfile): TuftProfile => ({
  blades: Math.round(3.6 * blades),
  h,
  w: 0.4 * w,
  spread: 2.3 * spread,
  lean,
  curl,
});

/** Under rime, what looks out of the snow hangs over in low arcs: upright blades would stand there like nails. */
const tussock = ({ blades, h, w, spread, lean, curl }: TuftProfile): TuftProfile => ({
  blades: Math.round(4 * blades),
  h: 0.7 * h,
  w: 0.4 * w,
  spread: 0.8 * spread,
  lean: 2.6 * lean,
  curl: 3.2 * curl,
});

/** Colours of petals for each of the three flowering tufts. */
export const flowerPalettes = [[0xffd23a, 0xffe14a, 0xfff1a0], [0xffffff, 0xfff6e0, 0xffffff], petalColours] as const;

const frostTuftColours: TuftColours = { base: 0x6f6552, tip: 0xeef2f5, alt: 0xcfc4a6 };
const mostModels = 8;
const mostFlowerModels = 4;
/** Height to which taller flower models are scaled down: those belong in gardens and fields. */
const highestFlowerM = 0.45;

export interface CoverForm {
  geometry: BufferGeometry;
  capacity: number;
}

/** What lies and grows beside the road of one theme. Numbers are places in `forms`. */
export interface CoverForms {
  forms: readonly CoverForm[];
  /** The plain tuft, the tall one and the flowering one. */
  tuftAt: readonly number[];
  flowerAt: readonly number[];
  stoneAt: readonly number[];
  modelGrassAt: readonly number[];
  modelFlowerAt: readonly number[];
  /** A piece of a field with a standing crop, −1 without fields. */
  standAt: number;
  /** For each crop of the theme: its picture, and the colour that its field has from afar. */
  stands: readonly ({ picture: number; rgb: LinearColour } | undefined)[];
  /** Place of each form's simpler version, −1 without one. */
  midOf: readonly number[];
  /** Amounts of tufts, flowers and stones, 0 to 1. */
  dens: number;
  flowers: number;
  stones: number;
  /** Height of a plain tuft's blades. */
  tuftM: number;
  /** Colour of the ground for which the tufts' colours are made: elsewhere the ground's own colour tints them. */
  soil: Readonly<LinearColour>;
}

/** Builds the forms of a theme. Without `hasStands`, fields stay as the ground is painted. */
export function coverForms(theme: ThemePreset, models: WorldModels, hasStands: boolean): CoverForms {
  const { ground, scatter } = theme;
  const climate = themeClimate(theme.id);
  const isRimed = climate === "frost";
  const profile = (isRimed ? tussock : lawn)(tuftProfiles[climate]);
  const dens = isRimed ? 0.3 : Math.min(1, scatter.grass / 0.4);
  const flowers = dens > 0 ? Math.min(1, 7 * scatter.flowers) : 0;
  const stones = ground.snowLine < 0 ? 0 : Math.min(1, 0.45 + 12 * scatter.rocks);
  const { colours, soil } = tuftColours(theme, climate);

  const forms: CoverForm[] = [];
  const midOf: number[] = [];
  const add = (capacity: number, near: BufferGeometry, mid?: BufferGeometry) => {
    const at = forms.push({ geometry: near, capacity }) - 1;
    midOf.push(mid ? at + 1 : -1);
    if (mid) {
      forms.push({ geometry: mid, capacity });
      midOf.push(-1);
    }
    return at;
  };
  const addTuft = (capacity: number, shape: TuftProfile, seed: number, options: TuftOptions) =>
    add(
      capacity,
      grassTuftGeometry(shape, shape.blades, 3, seed, colours, { ...options, isRimed, widthF: 1.4 }),
      grassTuftGeometry(shape, Math.max(3, Math.round(0.55 * shape.blades)), 2, seed, colours, {
        ...options,
        isRimed,
        widthF: 2.2,
      }),
    );

  const fewer = { ...profile, blades: Math.round(0.8 * profile.blades) };
  const tuftAt =
    dens > 0
      ? [
          addTuft(8000, profile, 1, { altShare: 0.15 }),
          addTuft(8000, { ...fewer, h: 1.35 * profile.h, curl: 1.15 * profile.curl }, 2, {
            altShare: isRimed ? 0.35 : 0.8,
          }),
          addTuft(8000, fewer, 3, { flowers: scatter.flowers > 0.05 ? 4 : 0 }),
        ]
      : [];
  const low = { ...profile, h: Math.min(profile.h, 0.34), blades: Math.round(0.55 * profile.blades) };
  const flowerAt =
    flowers > 0
      ? flowerPalettes.map((petals, i) => addTuft(3000, low, 11 + i, { flowers: 9, petals, bloom: 0.1, flowerH: 0.32 }))
      : [];
  const stone = climate === "dry" || climate === "alpine" ? brokenStoneGeometry : stoneGeometry;
  const stoneAt =
    stones > 0
      ? stoneColours(theme, climate).map((colour, i) => add(1500, stone(21 + i, colour), stone(21 + i, colour, 1)))
      : [];

  const stands = (theme.fields?.crops ?? []).map((crop) => {
    const standing = standingCrops[crop.kind];
    const [soilLight, rowLight] = cropColours(crop);
    return standing && { picture: standing.picture, rgb: soilLight.lerp(rowLight, 0.45).toArray() as LinearColour };
  });
  // Enough for fields all around at the finest quality: each square of them holds a piece.
  const standAt = hasStands && stands.some(Boolean) ? add(14_700, standGeometry(41)) : -1;

  const entries =
    dens > 0
      ? catalogByCategory(theme.id, "grass", "flower").filter(
          ({ name }) => !/reed|schilf/i.test(name) && models.has(name),
        )
      : [];
  const blooming = entries.filter(({ category }) => category === "flower").slice(0, mostFlowerModels);
  const modelsAt = [...blooming, ...entries.filter(({ category }) => category === "grass")]
    .slice(0, mostModels)
    .map(({ name, category, heightM }) => ({
      category,
      at: add(
        260,
        modelGeometry(models.get(name)!, {
          height: category === "flower" ? Math.min(heightM, highestFlowerM) : heightM,
          windFrom: 0.1,
          leaf: () => false,
        }),
      ),
    }));
  const ofCategory = (wanted: string) => modelsAt.filter(({ category }) => category === wanted).map(({ at }) => at);
  return {
    forms,
    tuftAt,
    flowerAt,
    stoneAt,
    modelGrassAt: ofCategory("grass"),
    modelFlowerAt: ofCategory("flower"),
    standAt,
    stands,
    midOf,
    dens,
    flowers,
    stones,
    tuftM: profile.h,
    soil,
  };
}

function tuftColours(
  { ground, tufts }: ThemePreset,
  climate: GrassClimate,
): { colours: TuftColours; soil: LinearColour } {
  if (climate === "frost") return { colours: frostTuftColours, soil: linearColour(ground.snow) };
  const [grass, meadow, dry] = [ground.grass, ground.meadow, ground.dry].map(linearColour);
  const base = tufts ? linearColour(tufts.base) : scaleColour(grass, 0.92);
  const tip = tufts ? linearColour(tufts.tip) : scaleColour(meadow, 1.3);
  const alt = tufts ? linearColour(tufts.dry) : scaleColour(dry, 1.2);
  const soil = scaleColour(mixColours(grass, meadow, 0.5), 0.72);
  const isDry = climate === "dry";
  const towards = (colour: LinearColour, share: number) =>
    hexColour(mixColours(colour, soil, share).map((channel) => clamp(channel, 0, 1)) as LinearColour);
  return {
    soil,
    colours: {
      base: towards(isDry ? scaleColour(mixColours(base, alt, 0.45), 0.85) : scaleColour(base, 0.78), 0.45),
      tip: towards(isDry ? scaleColour(tip, 0.66) : mixColours(tip, base, 0.35), 0.55),
      alt: towards(isDry ? scaleColour(alt, 0.66) : mixColours(alt, base, 0.15), 0.55),
    },
  };
}

/**
 * Brightness of a desert's stones. Beside a road, grit and shade between stones make the ground far darker than its
 * sand: stones in the sand's own light would glow.
 */
const desertStone = 0.8;

/**
 * Colour that mountain stones are mixed with: beside green slopes, the warm grey of far rock faces would look like
 * clay.
 */
const alpineStone = linearColour(0x9aa1aa);

function stoneColours({ ground }: ThemePreset, climate: GrassClimate): number[] {
  const [rock, rock2, sand] = [ground.rock, ground.rock2, ground.sand].map(linearColour);
  const toned = (colour: LinearColour): LinearColour =>
    climate === "dry"
      ? scaleColour(mixColours(colour, sand, 0.35), desertStone)
      : climate === "alpine"
        ? mixColours(colour, alpineStone, 0.6)
        : colour;
  return [rock, rock2, scaleColour(rock, 0.8)].map((colour) => hexColour(toned(colour)));
}
