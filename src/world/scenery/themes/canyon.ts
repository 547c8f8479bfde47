import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { southGroupDensities } from "../catalog/sceneryDensities";
import { putFence } from "../placement/fence";
import { layFlat } from "../placement/layFlat";
import { isFarFromVillages, type Spot } from "../placement/spots";
import { putWithBelongings } from "./belongings";
import { placeRailway } from "./railway";
import type { ThemeScene, ThemeSite } from "./themeSite";

/** Small things that the desert has brought together. */
function* placeGardens(site: ThemeSite): Steps {
  const {
    placer,
    draw,
    placer: { isLow },
  } = site;
  const names = site.usable(
    "nb_kugelkaktus",
    "nb_opuntie_b",
    "nb_kaktus_bluete",
    "nb_aloe",
    "nb_sukkulente",
    "nb_sukkulente",
    "nb_fels_rot_gruppe",
    "nb_wuestenbrocken",
    "nb_wuestenstein",
    "nb_wuestenstein",
    "nb_aeste",
    "nb_steppenroller",
    "nb_rinderschaedel",
  );
  if (names.length === 0) return;
  yield* site.search(
    southGroupDensities.garten,
    [9.7, 47.7],
    ({ x, z }) =>
      placer.ground.isFree(x, z, 2, 8.7) &&
      site.cluster([x, z], { names, count: (isLow ? 2 : 3) + Math.floor(4 * draw()), radiusM: 5, roadM: 7.7 }) > 0,
  );
}

function* placeCacti(site: ThemeSite): Steps {
  const {
    placer,
    draw,
    placer: { isLow },
  } = site;
  const names = site.usable(
    "nb_saguaro",
    "nb_saguaro",
    "nb_kaktus_saeule",
    "nb_kaktus_arm",
    "nb_orgelkaktus",
    "nb_josuabaum_a",
    "nb_josuabaum_b",
    "nb_yucca",
    "nb_yucca_b",
  );
  if (names.length === 0) return;
  yield* site.search(
    southGroupDensities.kakteen,
    [11.7, 71.7],
    ({ x, z }) =>
      placer.ground.isFree(x, z, 2.5, 10.7) &&
      site.cluster([x, z], {
        names,
        count: (isLow ? 1 : 2) + Math.floor(3 * draw()),
        radiusM: 9,
        roadM: 10.7,
        aboveM: -0.1,
      }) > 0,
  );
}

/** Pumps and water towers for cattle, each with the trough that it fills. */
function* placePumps(site: ThemeSite): Steps {
  const {
    placer,
    draw,
    placer: {
      world: { grid },
    },
  } = site;
  const pumps = site.usable("nb_windpumpe", "nb_windpumpe", "nb_wasserturm");
  if (pumps.length === 0) return;
  yield* site.search(southGroupDensities.pumpe, [28, 98], ({ x, z }) => {
    if (!placer.ground.isFree(x, z, 6, 22) || grid.slopeAt(x, z) > 0.15) return false;
    const [name, yaw] = [site.pick(pumps), 2 * Math.PI * draw()];
    const barrel = draw() < 0.6 ? site.usable("nb_fass").at(0) : undefined;
    putWithBelongings(
      placer,
      { x, z, yaw },
      [
        { name: site.usable("nb_brunnentrog").at(0), right: 5, ahead: 0, yaw, roomM: 1.4, roadM: 18, aboveM: -0.08 },
        { name: barrel, right: 7, ahead: 1, yaw: 2 * Math.PI * draw(), roomM: 0.6, roadM: 18, aboveM: -0.03 },
      ],
      () => placer.put(name, x, z, yaw, 1, -0.2, placer.lowGround(x, z, 2)),
    );
    placer.ground.mark(x, z, 5);
    return true;
  });
}

/** Cars and carts that went no further. */
function* placeWrecks(site: ThemeSite): Steps {
  const { placer, draw } = site;
  const wrecks = site.usable("nb_pickup_alt", "nb_pickup", "nb_karren_kaputt", "nb_handkarren", "nb_leiterwagen_b");
  if (wrecks.length === 0) return;
  yield* site.search(
    southGroupDensities.wrack,
    [12.7, 42.7],
    ({ x, z }) =>
      placer.ground.isFree(x, z, 3, 11.7) && layFlat(placer, site.pick(wrecks), x, z, 2 * Math.PI * draw(), 1, -0.08),
  );
}

function* placeFormations(site: ThemeSite): Steps {
  const { placer, draw } = site;
  const rocks = site.usable("nb_felsformation", "nb_fels_ueberhang", "nb_fels_ueberhang", "nb_klippe_rot");
  if (rocks.length === 0) return;
  yield* site.search(southGroupDensities.formation, [35, 205], ({ x, z }) => {
    if (!placer.ground.isFree(x, z, 6, 30)) return false;
    const name = site.pick(rocks);
    const scale = name === "nb_fels_ueberhang" ? 0.8 + 0.8 * draw() : 0.6 + 0.7 * draw();
    placer.put(name, x, z, 2 * Math.PI * draw(), scale, -0.8 * scale, placer.lowGround(x, z, 4 * scale));
    placer.ground.mark(x, z, 6 * scale);
    return true;
  });
}

const cornerPieces = 3;
const leastPieces = 6;

/** What is left of a ranch: a fence along the road that turns away from it at both ends. */
function* placeRanches(site: ThemeSite): Steps {
  const { placer, draw } = site;
  const [name] = site.usable("nb_zaun_ranch");
  if (!name) return;
  const lengthM = placer.shelf.span(name)!.len;
  yield* site.search(southGroupDensities.ranch, [11.7, 17.7], (spot) => {
    if (!isFarFromVillages(placer, spot.atM, 120)) return false;
    const pieces = longestRun(fencePieces(site, spot, lengthM, 30 + 60 * draw()), ({ x, z }) =>
      placer.ground.isFree(x, z, 0.4, 9.7),
    );
    if (pieces.length < leastPieces) return false;
    for (const { x, z, yaw, pieceM } of pieces) putFence(placer, name, x, z, yaw, pieceM, -0.05);
    return true;
  });
}

interface FencePiece {
  x: number;
  z: number;
  yaw: number;
  pieceM: number;
}

function fencePieces(
  {
    placer,
    placer: {
      section: { b },
    },
  }: ThemeSite,
  { atM, side, x, z }: Spot,
  lengthM: number,
  runM: number,
): FencePiece[] {
  const road = placer.world.route.pointAt(atM);
  const lateralM = Math.hypot(x - road.x, z - road.z);
  const count = Math.floor(Math.min(runM, b - atM) / lengthM);
  const corner = (m: number) =>
    Array.from({ length: cornerPieces }, (_, k) => placer.ground.side(m, side * (lateralM + (k + 1) * lengthM)));
  const posts: Place[] = [
    ...corner(atM).toReversed(),
    ...Array.from({ length: count + 1 }, (_, k) => placer.ground.side(atM + k * lengthM, side * lateralM)),
    ...corner(atM + count * lengthM),
  ];
  return posts.slice(1).map(([toX, toZ], k): FencePiece => {
    const [fromX, fromZ] = posts[k];
    return {
      x: (fromX + toX) / 2,
      z: (fromZ + toZ) / 2,
      yaw: Math.atan2(fromZ - toZ, toX - fromX),
      pieceM: Math.hypot(toX - fromX, toZ - fromZ),
    };
  });
}

function longestRun<T>(list: readonly T[], fits: (item: T) => boolean): T[] {
  let [longest, run]: T[][] = [[], []];
  for (const item of list) {
    run = fits(item) ? [...run, item] : [];
    if (run.length > longest.length) longest = run;
  }
  return longest;
}

export const canyonScenes: readonly ThemeScene[] = [
  placeRailway,
  placeGardens,
  placeCacti,
  placePumps,
  placeWrecks,
  placeFormations,
  placeRanches,
];
