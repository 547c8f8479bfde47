import type { Steps } from "../../../core/steps";
import { type NatureSite, vergeM } from "./natureSite";

const polesM = { every: 30, everyLow: 60, beside: vergeM + 0.7 };

/** Poles on both sides show ploughs where the road is. */
export function* placeSnowPoles(site: NatureSite): Steps {
  const {
    placer,
    placer: {
      section: { a, b },
      isLow,
    },
  } = site;
  const [pole] = site.of("stange");
  if (!pole) return;
  const everyM = isLow ? polesM.everyLow : polesM.every;
  for (let atM = Math.ceil(a / everyM) * everyM; atM < b; atM += everyM) {
    for (const side of [-1, 1]) {
      const [x, z] = placer.ground.side(atM, side * polesM.beside);
      if (placer.isRoadsideFree(atM, x, z, 0.1)) placer.put(pole.name, x, z, placer.ground.roadYaw(atM), 1, -0.25);
    }
    yield;
  }
}

/** Heaps of snow that ploughs have left beside the road. */
export function* placeSnowHeaps(site: NatureSite): Steps {
  const { placer, random } = site;
  yield* site.search(
    "schneewall",
    [1.6, 2.8],
    ({ atM, x, z }, entry) =>
      placer.ground.isFree(x, z, 1.2, vergeM + 1) &&
      site.lie(
        entry,
        [x, z],
        placer.ground.roadYaw(atM) + Math.PI / 2 + site.jitter(0.25),
        -0.12,
        0.8 + 0.6 * random(),
      ),
  );
}
