import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { buildQuillStem, buildSweptBar } from "./bars";
import { wickerBasket } from "./baskets";
import { buildCarrier } from "./carriers";
import { chainCase } from "./chainCase";
import { colours } from "./colours";
import { buildBlockPedal, buildCrank } from "./drive";
import { buildBell, buildLamp, buildMudguard, buildRearLamp, type MudguardForm } from "./fittings";
import { buildFork, buildHead, buildRearEnds, sides } from "./forks";
import type { Measures } from "./layout";
import { buildCollar, buildPost, buildSaddle } from "./saddles";
import { across, arc, lug, pipe, white, wire } from "./tubes";
import { buildSpokeReflectors, buildWheel, hubs, type WheelForm } from "./wheels";
import type { Workbench } from "./workbench";

export const mamachariMeasures: Measures = {
  wheelRadius: 0.34,
  wheelbase: 1.12,
  headAngleDeg: 68,
  rake: 0.055,
  headTop: 0.83,
  headLength: 0.15,
};

const tubeEnd = 0.165;
const ringX = -0.043;

const wheel: WheelForm = {
  radius: 0.34,
  tyreWidth: 0.04,
  wall: colours.cream,
  rimDepth: 0.017,
  rimWidth: 0.03,
  rim: colours.chrome,
  spokes: 36,
  spoke: colours.chrome,
  hub: hubs.dynamo,
};
const guard: MudguardForm = {
  radius: 0.356,
  width: 0.056,
  fromDeg: 22,
  toDeg: 168,
  material: "paint",
  colour: white,
  stays: [150],
  half: 0.055,
  hasFlap: true,
};

/** Builds a bike for shopping in a skirt: a frame to step through, a basket, and a case around the chain. */
export function buildMamachari(bench: Workbench): void {
  const { frame, fork, frontWheel, rearWheel, crank, leftPedal, rightPedal, layout, detail } = bench;
  const { frontAxle, rearAxle, bottomBracket, onSteerer, grip } = layout;
  buildWheel(frontWheel, detail, wheel);
  buildWheel(rearWheel, detail, { ...wheel, hub: hubs.gears });
  for (const pieces of [frontWheel, rearWheel]) buildSpokeReflectors(pieces, detail, wheel.radius);
  buildFrame(bench);
  buildHead(bench, 0.0185, { cups: colours.chrome });
  buildFork(bench, { radius: 0.0125, endRadius: 0.0085, crownHalf: 0.036, endHalf: 0.055, isBent: true });
  buildMudguard(fork, detail, frontAxle, guard);
  buildMudguard(frame, detail, rearAxle, { ...guard, fromDeg: 12, toDeg: 190, stays: [128, 168], half: 0.068 });

  buildPost(bench, { radius: 0.0128, tubeEnd, inside: 0.25, colour: colours.chrome });
  buildSaddle(bench, {
    width: 0.235,
    length: 0.27,
    nose: 0.06,
    thickness: 0.042,
    colour: colours.brown,
    hasSprings: true,
    hasRivets: true,
    rails: colours.chrome,
  });

  // Middle of the handlebar. It runs ahead of the knees, which come up between the grips.
  const bar = onSteerer(0.15).add(at(0, 0.006, 0.042));
  buildQuillStem(bench, bar, { rise: 0.15, colour: colours.chrome });
  const beside = (x: number, y: number, z: number) => at(x, grip.y + y, grip.z + z);
  buildSweptBar(bench, {
    half: [
      bar,
      bar.clone().setX(0.05),
      beside(0.125, -0.012, 0.145),
      beside(0.168, 0, 0.118),
      beside(0.181, 0.003, 0.066),
      beside(0.199, -0.003, -0.066),
    ],
    colour: colours.chrome,
    grip: colours.brown,
    cablesTo: onSteerer(-0.05, 0.018),
    cableBow: 0.02,
  });
  buildBell(fork, detail, beside(-0.15, 0.004, 0.135));

  const foot = at(0, frontAxle.y + guard.radius + 0.052, frontAxle.z - 0.015);
  fork.add("rubber", wickerBasket(detail, { foot, height: 0.235, bottom: [0.145, 0.115], top: [0.19, 0.155] }));
  buildLamp(fork, detail, foot.clone().add(at(0, 0.012, 0.175)), at(0, -0.06, 1), {
    colour: colours.chrome,
    radius: 0.036,
  });
  if (detail.hi) {
    for (const side of sides) {
      fork.add(
        "metal",
        wire(
          detail,
          [at(side * 0.064, frontAxle.y, frontAxle.z), foot.clone().add(at(side * 0.09, -0.004, 0.06))],
          0.0035,
          colours.chrome,
        ),
      );
    }
    fork.add(
      "metal",
      wire(
        detail,
        [onSteerer(0.011, 0.01), foot.clone().add(at(0, -0.005, -0.07)), foot.clone().add(at(0, -0.005, 0.16))],
        0.0045,
        colours.chrome,
      ),
    );
  }

  buildCrank(bench, { teeth: 32, ringX, arm: colours.chrome, ring: colours.chrome, isRound: true, isCovered: true });
  frame.add(
    "paint",
    chainCase(detail, {
      front: [bottomBracket, 0.089],
      rear: [rearAxle, 0.056],
      outer: -0.0505,
      inner: -0.033,
      colour: 0xf4f4f4,
    }),
  );
  buildBlockPedal(leftPedal, detail, 1);
  buildBlockPedal(rightPedal, detail, -1);
  if (detail.hd) crank.add("metal", across(detail, at(0, 0, 0), -0.0535, -0.051, 0.03, colours.chrome));
}

function buildFrame(bench: Workbench): void {
  const {
    frame,
    layout: { bottomBracket, onSteerer, onPost, rearAxle, headLength },
    detail,
  } = bench;
  const segments = levelPick(detail, 3, 8, 20);
  const seat = (up: number) => onPost(onPost(0).distanceTo(bottomBracket) - up);
  const upper = [onSteerer(-0.04), onSteerer(-0.12, -0.09), at(0, 0.475, 0.105), at(0, 0.428, 0), seat(0.125)];
  const lower = [
    onSteerer(-headLength + 0.022),
    onSteerer(-headLength - 0.07, -0.058),
    at(0, 0.392, 0.115),
    at(0, 0.335, 0.01),
    bottomBracket,
  ];
  frame.add(
    "paint",
    pipe(detail, [bottomBracket, onPost(tubeEnd)], 0.0155, white, { caps: true }),
    pipe(detail, upper, 0.0145, white, { segments }),
    pipe(detail, lower, 0.0165, white, { segments }),
    across(detail, bottomBracket, -0.036, 0.036, 0.0215, white),
  );
  buildCollar(bench, tubeEnd, 0.0155, colours.chrome);
  for (const side of sides) {
    frame.add(
      "paint",
      pipe(
        detail,
        [
          onPost(tubeEnd + 0.028, -0.008, side * 0.013),
          onPost(tubeEnd + 0.05, -0.05, side * 0.036),
          at(side * 0.063, rearAxle.y + 0.02, rearAxle.z + 0.012),
        ],
        0.0075,
        white,
        { segments: levelPick(detail, 2, 4, 14) },
      ),
      // The chain stay: on the right it runs inside the chain case for most of its way.
      pipe(
        detail,
        [
          bottomBracket.clone().setX(side * 0.026),
          at(side * 0.031, bottomBracket.y + 0.008, bottomBracket.z - 0.12),
          at(side * (side > 0 ? 0.048 : 0.037), rearAxle.y - 0.006, rearAxle.z + 0.14),
          at(side * 0.063, rearAxle.y - 0.003, rearAxle.z + 0.02),
        ],
        0.0095,
        white,
        { segments: levelPick(detail, 2, 5, 10) },
      ),
    );
  }
  buildRearEnds(bench, 0.064, rearAxle.clone().add(at(0, 0.028, 0.014)));
  if (detail.hd) {
    frame.add(
      "paint",
      lug(detail, upper[0], upper[1], 0.055, 0.0148),
      lug(detail, lower[0], lower[1], 0.06, 0.0168),
      lug(detail, upper.at(-1)!, upper.at(-2)!, 0.045, 0.0148),
      lug(detail, onPost(tubeEnd), bottomBracket, 0.06, 0.0158),
    );
  }
  buildCarrier(bench, { height: 0.382, from: 0.075, to: -0.27, half: 0.066, colour: colours.chrome });
  buildRearLamp(frame, detail, rearAxle.clone().add(at(0, 0.347, -0.276)));
  buildStand(bench);
  if (!detail.hd) return;
  // Strings from the hub to the mudguard keep skirts out of the spokes.
  for (const side of sides) {
    const hub = rearAxle.clone().add(at(side * 0.058, 0.012, 0));
    for (const top of arc(rearAxle, guard.radius - 0.006, 32, 122, 12))
      frame.add("rubber", wire({ ...detail, lvl: 0 }, [hub, top.setX(side * 0.0285)], 0.0009, colours.cream));
  }
}

/** Builds a stand with two legs, folded up behind the wheel. */
function buildStand({ frame, layout: { rearAxle }, detail }: Workbench): void {
  if (!detail.hi) return;
  const from = (x: number, y: number, z: number) => at(x, y, z).add(rearAxle);
  const bow = [
    from(0.071, 0, 0),
    from(0.078, 0.008, -0.2),
    from(0.074, 0.016, -0.37),
    from(0.045, 0.018, -0.392),
    from(-0.045, 0.018, -0.392),
    from(-0.074, 0.016, -0.37),
    from(-0.078, 0.008, -0.2),
    from(-0.071, 0, 0),
  ];
  frame.add(
    "metal",
    pipe(detail, bow, 0.0055, colours.steel, {
      side: at(0, 1, 0),
      segments: levelPick(detail, 0, 14, 32),
      radial: levelPick(detail, 3, 4, 7),
      caps: true,
    }),
  );
  for (const side of sides) {
    const foot = from(side * 0.06, 0.018, -0.392);
    frame.add("metal", tubeBetween(foot, moved(foot, [0.02, at(0, 0.3, -1)]), 0.007, 0.007, detail.cyl, colours.black));
  }
}
