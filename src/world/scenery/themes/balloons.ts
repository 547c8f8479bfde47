import type { Steps } from "../../../core/steps";
import type { ThemeSite } from "./themeSite";

const apartM = 260;
const driftM = 9;
/** How much balloons roll, where a rowboat has 1: what hangs on ropes below so much air hardly does. */
const roll = 0.2;

/** Balloons that hang over the fields, once in each world, each higher than the one before. */
export function* placeBalloons(site: ThemeSite): Steps {
  const {
    placer,
    draw,
    placer: {
      isLow,
      section: { a, b },
    },
  } = site;
  const names = site.usable("nb_ballon_bunt", "nb_ballon_streifen");
  const [middleM] = yield* site.featurePlaces(1);
  if (names.length === 0 || middleM === undefined) return;
  for (let k = 0; k < (isLow ? 1 : 3); k++) {
    const atM = Math.min(b, Math.max(a, middleM + (k - 1) * apartM + 60 * (draw() - 0.5)));
    const [x, z] = placer.ground.side(atM, (k % 2 === 0 ? 1 : -1) * (60 + 90 * draw()));
    const yaw = 2 * Math.PI * draw();
    placer.afloat.push({
      name: names[k % names.length],
      x,
      y: placer.groundAt(x, z) + 30 + 22 * k + 12 * draw(),
      z,
      yaw,
      scale: 1,
      driftM,
      roll,
    });
  }
}
