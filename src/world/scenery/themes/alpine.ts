import type { Steps } from "../../../core/steps";
import { southGroupDensities } from "../catalog/sceneryDensities";
import { standHouse } from "../decor/standHouse";
import { troddenEarth } from "../decor/troddenEarth";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import { isFarFromVillages } from "../placement/spots";
import { putWithBelongings } from "./belongings";
import { summitDistance } from "./themeFeature";
import type { ThemeScene, ThemeSite } from "./themeSite";

const chalet = "nb_chalet";
const chaletTries = 80;
const chaletLateralsM = [30, 39, 48, 57];
const chaletSlope = 0.15;
const barnSlope = 0.22;
const summitLateralsM = [10, 14, 18, 24];
/** Metres from the road from which the summit cross is larger: there, it stands behind the ground that a race takes. */
const behindRaceM = 18;

const benchOf = (site: ThemeSite): string | undefined => site.usable("nb_bank_lehne", "nb_bank_einfach").at(0);
const woodpileOf = (site: ThemeSite): string | undefined => site.usable("nb_holzstoss").at(0);

/** A chalet, once in each world, with wood for the winter and a bench before the door. */
function* placeChalet(site: ThemeSite): Steps {
  const {
    placer,
    sink,
    placer: {
      world: { grid },
    },
  } = site;
  if (site.usable(chalet).length === 0) return;
  const distances = yield* site.featurePlaces(chaletTries / 2);
  for (let k = 0; k < 2 * distances.length; k++) {
    const [x, z] = placer.ground.side(
      distances[Math.floor(k / 2)],
      (k % 2 === 0 ? 1 : -1) * chaletLateralsM[Math.floor(k / 4) % chaletLateralsM.length],
    );
    yield;
    if (!placer.ground.isFree(x, z, 9, 24) || grid.slopeAt(x, z) > chaletSlope) continue;
    const yaw = placer.ground.faceRoad(x, z);
    const front = { x, z, yaw };
    putWithBelongings(
      placer,
      front,
      [
        { name: benchOf(site), right: 3, ahead: 9.5, yaw, roomM: 0.8, roadM: 12, aboveM: -0.03 },
        { name: woodpileOf(site), right: -9.5, ahead: 0, yaw: yaw + Math.PI / 2, roomM: 1.2, roadM: 12 },
      ],
      () => standHouse(placer, sink, chalet, x, z, yaw),
    );
    placer.ground.mark(x, z, 11);
    sink.decal.push(
      troddenEarth(
        placer,
        [placeBeside(front, 0, 4), placeBeside(front, 0.4, 7), placeBeside(front, 3, 10.2)],
        1.1,
        sink.group.position,
      ),
    );
    return;
  }
}

/** Hay barns on their meadows, some with a woodpile at their wall. */
function* placeHayBarns(site: ThemeSite): Steps {
  const {
    placer,
    sink,
    draw,
    placer: {
      shelf,
      world: { grid },
    },
  } = site;
  const barns = site.usable("nb_heustadel", "nb_heustadel", "nb_huetten", "nb_unterstand");
  if (barns.length === 0) return;
  yield* site.search(southGroupDensities.stadel, [18, 108], ({ atM, x, z }) => {
    if (!isFarFromVillages(placer, atM, 160) || !placer.ground.isFree(x, z, 4.5, 14) || grid.slopeAt(x, z) > barnSlope)
      return false;
    const name = site.pick(barns);
    const yaw = placer.ground.faceRoad(x, z) + 0.8 * (draw() - 0.5);
    const scale = 0.9 + 0.2 * draw();
    const woodpile = draw() < 0.5 ? woodpileOf(site) : undefined;
    const right = Math.max(3.8, (shelf.size(name)!.x * scale) / 2 + 1.4);
    putWithBelongings(placer, { x, z, yaw }, [{ name: woodpile, right, ahead: 0, yaw, roomM: 1, roadM: 12 }], () =>
      standHouse(placer, sink, name, x, z, yaw, scale),
    );
    placer.ground.mark(x, z, 5);
    return true;
  });
}

/** Troughs with water for cattle and riders. */
function* placeTroughs(site: ThemeSite): Steps {
  const { placer } = site;
  const [name] = site.usable("nb_brunnentrog");
  if (!name) return;
  yield* site.search(
    southGroupDensities.trog,
    [7.9, 10.9],
    ({ x, z }) =>
      placer.ground.isFree(x, z, 1.4, 6.9) && layFlat(placer, name, x, z, placer.ground.faceRoad(x, z), 1, -0.08),
  );
}

function* placeNeedles(site: ThemeSite): Steps {
  const {
    placer,
    draw,
    placer: { shelf },
  } = site;
  const needles = site.usable("nb_felsnadel", "nb_felsspitzen");
  if (needles.length === 0) return;
  yield* site.search(southGroupDensities.nadel, [50, 220], ({ x, z }) => {
    if (!placer.ground.isFree(x, z, 5, 40)) return false;
    const scale = 0.6 + 0.8 * draw();
    const name = site.pick(needles);
    const size = shelf.size(name)!;
    placer.put(
      name,
      x,
      z,
      2 * Math.PI * draw(),
      scale,
      -0.6 * scale,
      placer.lowGround(x, z, (Math.max(size.x, size.z) / 2) * scale),
    );
    placer.ground.mark(x, z, 5 * scale);
    return true;
  });
}

/** Stones that came down the slope together. */
function* placeScree(site: ThemeSite): Steps {
  const {
    placer,
    draw,
    placer: { isLow },
  } = site;
  const names = site.usable("nb_geroell");
  if (names.length === 0) return;
  yield* site.search(
    southGroupDensities.geroell,
    [8.7, 33.7],
    ({ x, z }) =>
      placer.ground.isFree(x, z, 1.5, 7.7) &&
      site.cluster([x, z], {
        names,
        count: isLow ? 1 : 2 + Math.floor(2 * draw()),
        radiusM: 3,
        roadM: 7.7,
        aboveM: -0.04,
      }) > 0,
  );
}

/** A cross where the road is highest, and a bench for those who made it. */
function* placeSummitCross(site: ThemeSite): Steps {
  const {
    placer,
    placer: {
      world: { route, grid },
      section: { a, b },
    },
  } = site;
  const [name] = site.usable("nb_gipfelkreuz");
  const summitM = summitDistance(route);
  if (!name || summitM < a || summitM >= b) return;
  for (const lateralM of summitLateralsM) {
    const [left, right] = [placer.ground.side(summitM, -lateralM), placer.ground.side(summitM, lateralM)];
    const [x, z] = grid.heightAt(...left) > grid.heightAt(...right) ? left : right;
    yield;
    if (!placer.ground.isFree(x, z, 1.5, 9.7)) continue;
    const yaw = placer.ground.faceRoad(x, z);
    putWithBelongings(
      placer,
      { x, z, yaw },
      [{ name: benchOf(site), right: 2.4, ahead: 0, yaw, roomM: 0.8, roadM: 7.7, aboveM: -0.03 }],
      () => placer.put(name, x, z, yaw, lateralM < behindRaceM ? 1 : 1.6, -0.2),
    );
    placer.ground.mark(x, z, 2);
    return;
  }
}

export const alpineScenes: readonly ThemeScene[] = [
  placeChalet,
  placeHayBarns,
  placeTroughs,
  placeNeedles,
  placeScree,
  placeSummitCross,
];
