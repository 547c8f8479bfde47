import type { Steps } from "../../../core/steps";
import { forwardDistance } from "../../routes/loopDistance";
import { hash3 } from "../../space/random";
import { southGroupDensities } from "../catalog/sceneryDensities";
import { beforeWater, type Shore } from "../placement/shoreline";
import { Beach, facingWater, type OnSand } from "./beach";
import { visibleM } from "./themeFeature";
import type { ThemeScene, ThemeSite } from "./themeSite";

const quarter = Math.PI / 2;
const aloneM = 100;
const keelM = 1.5;

/** A ship that a storm has thrown ashore, far from all villages. */
function* placeWreck(site: ThemeSite): Steps {
  const {
    placer,
    placer: {
      groundAt,
      world: { grid, coast },
    },
  } = site;
  const [wreck] = site.usable("nb_wrack");
  const beach = wreck && coast ? yield* Beach.of(site) : undefined;
  if (!beach) return;
  const halfM = placer.shelf.size(wreck)!.z / 2;
  const places = yield* site.featurePlaces(40);
  // All places are tried twice, first for one where riders see the wreck's keel in the sand, over the edge of the land.
  for (const [k, atM] of [...places, ...places].entries()) {
    yield;
    const shore = beach.shoreline.at(atM, coast!.side);
    const backM = 5 + 2 * ((k % places.length) % 3);
    if (
      !shore ||
      (k < places.length && !beach.isInSight(shore, backM, keelM)) ||
      shore.roadM > visibleM ||
      !beach.isOpenSand(shore, backM, 7)
    )
      continue;
    const [x, z] = beforeWater(shore, backM);
    const yaw = facingWater(shore) + quarter + 0.35;
    const ends = [-halfM, halfM].map((m) => [x + Math.sin(yaw) * m, z + Math.cos(yaw) * m] as const);
    const heights = ends.map((end) => groundAt(...end));
    if (Math.min(...heights) < shore.levelM + 0.1 || Math.abs(heights[0] - heights[1]) > 1.2) continue;
    if (ends.some((end) => grid.dRoadAt(...end) < 10.6 || placer.ground.isTaken(...end, 3))) continue;
    placer.put(wreck, x, z, yaw, 1, -0.7);
    placer.ground.mark(x, z, halfM + 2);
    yield* placeDune(site, beach, shore);
    // Keeps everything else away from the wreck.
    placer.ground.mark(x, z, aloneM);
    return;
  }
}

/**
 * Where the people of a village bathe, in metres along the road from its middle, and how far from there they look for
 * the best sand.
 */
const bathingM = [-220, 0, 160] as const;
const aroundM = 200;
const bathersApartM = 120;
/** Largest distance from the road to the water at which a village bathes: further away, umbrellas are dots. */
const bathingRoadM = 110;

/** Umbrellas in a row where a village goes bathing, with all that belongs to them. */
function* placeBathingBeaches(site: ThemeSite): Steps {
  const {
    world: {
      def: { villages },
      route,
    },
    section: { a, b },
  } = site.placer;
  const beach = yield* Beach.of(site);
  if (!beach) return;
  const taken: number[] = [];
  for (const { at } of villages) {
    for (const awayM of bathingM) {
      const backM = 6 + 4 * site.draw();
      let best: Shore | undefined;
      for (let onM = -aroundM; onM <= aroundM; onM += 20) {
        const atM = route.wrap(at * route.length + awayM + onM);
        if (atM < a || atM >= b || taken.some((other) => Math.abs(other - atM) < bathersApartM)) continue;
        for (const side of [-1, 1] as const) {
          const shore = beach.shoreline.at(atM, side);
          if (
            shore &&
            shore.roadM < (best?.roadM ?? bathingRoadM) &&
            beach.isInSight(shore) &&
            beach.isOpenSand(shore, backM)
          )
            best = shore;
        }
        yield;
      }
      if (!best) continue;
      furnishBathingBeach(site, beach, best, backM);
      taken.push(best.atM);
      yield;
    }
  }
}

const umbrellaM = 5;

function furnishBathingBeach(site: ThemeSite, beach: Beach, middle: Shore, backM: number): void {
  const {
    draw,
    placer: { isLow },
  } = site;
  const umbrellas = site.usable("nb_schirm_rot", "nb_schirm_blau", "nb_schirm_liegen");
  if (umbrellas.length === 0) return;
  const [lounger] = site.usable("nb_liege");
  const count = isLow ? 2 : 3 + Math.floor(4 * draw());
  const things = Array.from({ length: count }, (_, k): OnSand[] => {
    const alongM = (k - (count - 1) / 2) * umbrellaM + draw() - 0.5;
    const ownM = backM + 3 * (draw() - 0.5);
    const name = site.pick(umbrellas);
    const hasLounger = draw() < 0.6 && !name.endsWith("liegen");
    return [
      { name, shore: beach.along(middle, alongM), backM: ownM, turn: 0.5 * (draw() - 0.5) },
      ...(hasLounger
        ? [{ name: lounger, shore: beach.along(middle, alongM + 1.3), backM: ownM - 1, aboveM: -0.02 }]
        : []),
    ];
  });
  const [pavilion] = site.usable("nb_strandpavillon");
  const [castle] = site.usable("nb_sandburg");
  beach.put(
    ...things.flat(),
    {
      name: pavilion,
      shore: beach.along(middle, ((count + 1) / 2) * umbrellaM),
      backM: backM + 3,
      dryM: 0.3,
      aboveM: -0.08,
    },
    ...(draw() < 0.7
      ? [
          {
            name: castle,
            shore: beach.along(middle, (Math.floor(count * draw()) - count / 2) * umbrellaM),
            backM: backM - 3.5,
            turn: 2 * Math.PI * draw(),
            scale: 0.8 + 0.4 * draw(),
          },
        ]
      : []),
  );
  site.placer.ground.mark(...beforeWater(middle, backM), (umbrellaM * count) / 2);
}

/**
 * A fishers' hut, with boats on the sand before it and their gear around it. Where there is none, somebody has left a
 * canoe along the shore.
 */
function* placeFishersBeach(site: ThemeSite): Steps {
  const {
    placer,
    placer: {
      world: { scenery },
      section: { landmarks },
    },
    draw,
  } = site;
  const beach = yield* Beach.of(site);
  if (!beach) return;
  const [hut] = site.usable("nb_fischerhuette");
  const boats = site.usable("nb_kanu", "nb_kajak");
  const gear = site.usable("nb_fischeimer", "nb_tau");
  const stores = site.usable("nb_kiste", "nb_fass");
  const boat = (shore: Shore, alongM: number): OnSand[] => {
    const backM = 3 + 3 * draw();
    const there = beach.along(shore, alongM);
    return [
      {
        name: boats.length > 0 ? site.pick(boats) : undefined,
        shore: there,
        backM,
        turn: quarter + 0.4 * (draw() - 0.5),
      },
      ...(gear.length > 0 && draw() < 0.6
        ? [{ name: site.pick(gear), shore: there, backM: backM + 1.6, dryM: 0.3, turn: 6 * draw(), aboveM: -0.02 }]
        : []),
    ];
  };
  // A pier has its fishers, whose hut stands beside it.
  const pier = landmarks.map((i) => scenery.landmarks()[i]).find(({ kind }) => kind === "pier");
  const nearPier = pier && beach.shoreline.at(pier.at + 22, pier.lat < 0 ? -1 : 1);
  const home =
    hut &&
    (yield* beach.gather(
      nearPier ? 1 : site.wanted(southGroupDensities.huette),
      30,
      (shore) => {
        const backM = 9 + 5 * draw();
        if (!beach.isOpenSand(shore, backM, 4) || (!nearPier && !beach.isInSight(shore, backM, 1.5))) return false;
        const [x, z] = beforeWater(shore, backM);
        beach.put(
          ...stores.map((name, k): OnSand => ({
            name,
            shore: beach.along(shore, 2.8 + 1.1 * k),
            backM: backM - 0.8 + draw(),
            turn: 6 * draw(),
            aboveM: -0.03,
          })),
          ...boat(shore, -3),
          ...boat(shore, 5),
        );
        placer.put(hut, x, z, facingWater(shore), 1, -0.1, placer.lowGround(x, z, 2.5));
        placer.ground.mark(x, z, 4);
        return true;
      },
      nearPier,
    ));
  if (!home)
    yield* beach.gather(
      site.wanted(southGroupDensities.boot),
      9,
      (shore) => beach.isOpenSand(shore, 4.5) && beach.put(...boat(shore, 0)) > 0,
    );
}

/** Dunes where nobody bathes. */
function* placeDunes(site: ThemeSite): Steps {
  const beach = yield* Beach.of(site);
  if (beach) yield* placeDune(site, beach);
}

/** Grass on the sand, and what the sea has left before it. */
function* placeDune(site: ThemeSite, beach: Beach, near?: Shore): Steps {
  const {
    placer: { isLow },
    draw,
  } = site;
  const grass = site.usable("nb_duenengras_a", "nb_duenengras_b");
  const middle = yield* beach.gather(
    site.wanted(southGroupDensities.duene),
    35,
    (shore) => {
      const backM = 7 + 12 * draw();
      return (
        beach.isOpenSand(shore, backM) &&
        (near !== undefined || beach.isInSight(shore, backM, 0.9)) &&
        site.cluster(beforeWater(shore, backM), {
          names: grass,
          count: (isLow ? 3 : 6) + Math.floor(6 * draw()),
          radiusM: 4,
          roadM: 7.6,
        }) > 0
      );
    },
    near,
  );
  const flotsam = site.usable(
    "nb_treibholz_a",
    "nb_treibholz_a",
    "nb_treibholz_b",
    "nb_treibholz_b",
    "nb_aeste",
    "nb_kiste",
    "nb_fass",
  );
  if (flotsam.length === 0) return;
  yield* beach.gather(
    site.wanted(southGroupDensities.strandgut),
    30,
    (shore) => {
      const backM = 3 + 5 * draw();
      if (!beach.isOpenSand(shore, backM)) return false;
      const count = 1 + Math.floor(3 * draw());
      const apartM = 2.8 + 1.2 * draw();
      return (
        beach.put(
          ...Array.from({ length: count }, (_, k): OnSand => ({
            name: site.pick(flotsam),
            shore: beach.along(shore, (k - (count - 1) / 2) * apartM),
            backM,
            turn: 2 * Math.PI * draw(),
            scale: 0.8 + 0.4 * draw(),
            aboveM: -0.12,
          })),
        ) > 0
      );
    },
    middle ?? near,
  );
}

/** An old anchor beside the road tells of a village's ships. */
function* placeAnchors(site: ThemeSite): Steps {
  const {
    placer,
    placer: {
      world: {
        def: { villages, seed },
        route,
      },
      section: { a, b },
    },
  } = site;
  const [anchor] = site.usable("nb_anker");
  if (!anchor) return;
  for (const { at } of villages) {
    const [key, salt] = [Math.round(1000 * at), 7 * seed + 4242];
    const atM = forwardDistance(0, at * route.length + (hash3(key, 3, salt) - 0.5) * 80, route.length);
    if (atM < a || atM >= b || hash3(key, 4, salt) > 0.6) continue;
    const place = [8.7, -8.7]
      .map((lateralM) => placer.ground.side(atM, lateralM))
      .find(([x, z]) => placer.ground.isFree(x, z, 1, 7.7));
    if (place) placer.put(anchor, ...place, placer.ground.faceRoad(...place) + quarter, 1, -0.1);
    yield;
  }
}

const formation = "nb_felsformation";
/** Number of rock formations on a coast, as a share of those in a canyon. */
const formationShare = 0.4;

/** Rocks that stand alone in the land behind the shore. */
function* placeFormations(site: ThemeSite): Steps {
  const { placer, draw } = site;
  if (site.usable(formation).length === 0) return;
  yield* site.search(formationShare * southGroupDensities.formation, [60, 210], ({ x, z }) => {
    if (!placer.ground.isFree(x, z, 7, 50)) return false;
    const scale = 0.6 + 0.6 * draw();
    placer.put(formation, x, z, 2 * Math.PI * draw(), scale, -1.2 * scale, placer.lowGround(x, z, 5 * scale));
    placer.ground.mark(x, z, 7 * scale);
    return true;
  });
}

export const coastScenes: readonly ThemeScene[] = [
  placeWreck,
  placeBathingBeaches,
  placeFishersBeach,
  placeDunes,
  placeAnchors,
  placeFormations,
];
