import { at, moved, pitchRadius } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { buildQuillStem, buildSweptBar } from "./bars";
import { buildChainGuard } from "./chainGuard";
import { colours } from "./colours";
import { buildBlockPedal, buildCrank, chain, sprocket } from "./drive";
import { buildLamp, buildMudguard, buildRearLamp, kickstand } from "./fittings";
import { buildFork, buildHead, buildRearEnds, sides } from "./forks";
import type { Measures } from "./layout";
import { buildCollar, buildPost, buildSaddle } from "./saddles";
import { across, pipe, white } from "./tubes";
import { buildWheel, hubs, type WheelForm } from "./wheels";
import type { Workbench } from "./workbench";

export const cruiserMeasures: Measures = {
  wheelRadius: 0.335,
  wheelbase: 1.17,
  headAngleDeg: 68,
  rake: 0.055,
  headTop: 0.815,
  headLength: 0.125,
};

/**
 * How far below the saddle the seat tube ends, in metres. Riders raise the saddle by up to 23 cm, so the post reaches
 * far into the tube.
 */
const tubeEnd = 0.15;
const ringX = -0.046;
const cream = 0xf1ead8;

const wheel: WheelForm = {
  radius: 0.335,
  tyreWidth: 0.055,
  wall: cream,
  rimDepth: 0.014,
  rimWidth: 0.034,
  rim: colours.chrome,
  spokes: 36,
  spoke: colours.silver,
  hub: hubs.plain,
};

/** Builds a cruiser, long and low, with a tank between its top tubes, whitewall tyres and much chrome. */
export function buildCruiser(bench: Workbench): void {
  const { frame, fork, frontWheel, rearWheel, leftPedal, rightPedal, layout, detail } = bench;
  const { rearAxle, frontAxle, bottomBracket, onSteerer, headLength } = layout;
  buildWheel(frontWheel, detail, wheel);
  buildWheel(rearWheel, detail, { ...wheel, hub: hubs.gears });
  rearWheel.add("metal", ...sprocket(detail, 18, ringX));
  buildFrame(bench);
  buildTank(bench);
  buildHead(bench, 0.0215, { cups: colours.chrome });
  buildFork(bench, { radius: 0.0135, endRadius: 0.0095, crownHalf: 0.045, endHalf: 0.055, isBent: true });
  buildMudguard(frame, detail, rearAxle, {
    radius: 0.357,
    width: 0.074,
    fromDeg: 22,
    toDeg: 200,
    material: "paint",
    colour: white,
    stays: [128, 186],
    half: 0.074,
  });
  buildMudguard(fork, detail, frontAxle, {
    radius: 0.357,
    width: 0.074,
    fromDeg: 62,
    toDeg: 196,
    material: "paint",
    colour: white,
    stays: [168],
    half: 0.066,
  });
  buildRearLamp(frame, detail, at(0, rearAxle.y + 0.226, rearAxle.z - 0.296), 0.04, 0.034);
  buildLamp(fork, detail, onSteerer(-headLength - 0.012, 0.148), at(0, -0.06, 1), {
    radius: 0.042,
    length: 0.1,
    colour: colours.chrome,
  });
  if (detail.hi)
    fork.add(
      "metal",
      pipe(detail, [onSteerer(-headLength - 0.016, 0.02), onSteerer(-headLength - 0.03, 0.1)], 0.006, colours.chrome),
    );
  buildPost(bench, { radius: 0.0132, tubeEnd, inside: 0.25, colour: colours.chrome });
  buildSaddle(bench, {
    width: 0.25,
    length: 0.29,
    nose: 0.062,
    thickness: 0.042,
    colour: cream,
    hasSprings: true,
    rails: colours.chrome,
  });
  buildCockpit(bench);
  buildCrank(bench, { teeth: 40, ringX, arm: colours.chrome, ring: colours.chrome, isRound: true });
  buildChainGuard(bench, { ringX, teeth: 40, material: "paint", colour: white });
  buildBlockPedal(leftPedal, detail, 1);
  buildBlockPedal(rightPedal, detail, -1);
  frame.add(
    "metal",
    ...chain(
      detail,
      [
        { z: rearAxle.z, y: rearAxle.y, radius: pitchRadius(18), direction: 1 },
        { z: bottomBracket.z, y: bottomBracket.y, radius: pitchRadius(40), direction: 1 },
      ],
      () => ringX,
    ),
    ...kickstand(
      detail,
      at(0.035, bottomBracket.y - 0.02, bottomBracket.z - 0.07),
      at(0.085, bottomBracket.y - 0.055, bottomBracket.z - 0.33),
      colours.chrome,
    ),
  );
}

function buildFrame(bench: Workbench): void {
  const {
    frame,
    layout: { bottomBracket, onSteerer, onPost, rearAxle, headLength },
    detail,
  } = bench;
  const curved = levelPick(detail, 3, 8, 22);
  const seatTop = onPost(tubeEnd + 0.02);
  frame.add(
    "paint",
    pipe(detail, [bottomBracket, onPost(tubeEnd)], 0.0158, white, { caps: true }),
    // The upper tube falls in a long bow to the seat tube; the lower one runs below it to the bottom bracket.
    pipe(
      detail,
      [onSteerer(-0.02), onSteerer(-0.018, -0.1), moved(seatTop, [0.14, at(0, 0.28, 1)]), seatTop],
      0.0145,
      white,
      { segments: curved },
    ),
    pipe(
      detail,
      [
        onSteerer(-headLength + 0.024),
        onSteerer(-headLength + 0.008, -0.1),
        moved(bottomBracket, [0.16, at(0, 0.86, 1)]),
        bottomBracket,
      ],
      0.0165,
      white,
      { segments: curved },
    ),
    across(detail, bottomBracket, -0.037, 0.037, 0.0265, white),
  );
  buildCollar(bench, tubeEnd, 0.0158, colours.chrome);
  for (const side of sides) {
    // A thin tube on each side, from the head past the seat tube to the rear axle in one bow.
    const long = [
      onSteerer(-headLength + 0.052, -0.006, side * 0.012),
      onPost(tubeEnd + 0.125, 0.16, side * 0.021),
      onPost(tubeEnd + 0.115, 0, side * 0.026),
      at(side * 0.052, rearAxle.y + 0.13, rearAxle.z + 0.16),
      at(side * 0.066, rearAxle.y + 0.016, rearAxle.z + 0.018),
    ];
    const chainStay = [
      at(side * 0.028, bottomBracket.y, bottomBracket.z - 0.016),
      at(side * 0.046, bottomBracket.y - 0.004, bottomBracket.z - 0.12),
      at(side * 0.06, rearAxle.y - 0.006, rearAxle.z + 0.14),
      at(side * 0.066, rearAxle.y - 0.003, rearAxle.z + 0.022),
    ];
    const seatStay = [
      seatTop.clone().add(at(side * 0.016, -0.008, -0.01)),
      at(side * 0.05, rearAxle.y + 0.24, rearAxle.z + 0.2),
      at(side * 0.066, rearAxle.y + 0.02, rearAxle.z + 0.012),
    ];
    frame.add(
      "paint",
      pipe(detail, long, (t) => 0.0098 - 0.001 * t, white, { segments: curved }),
      pipe(detail, chainStay, 0.0102, white, { segments: levelPick(detail, 2, 4, 10) }),
      pipe(detail, seatStay, 0.0082, white, { segments: levelPick(detail, 2, 4, 10) }),
    );
  }
  buildRearEnds(bench, 0.067, rearAxle.clone().add(at(0, 0.03, 0.016)), colours.chrome);
}

/** Builds a tank of sheet metal like a motorbike's, with a cream flash on each side. */
function buildTank({ frame, layout: { onSteerer, onPost }, detail }: Workbench): void {
  const [front, rear] = [onSteerer(-0.055, -0.022), onPost(tubeEnd + 0.068, 0.04)];
  const middle = front
    .clone()
    .lerp(rear, 0.45)
    .add(at(0, 0.011, 0));
  frame.add(
    "paint",
    pipe(detail, [front, middle, rear], (t) => 0.0275 * Math.sqrt(Math.max(0.06, 1 - (2 * t - 0.95) ** 6)), white, {
      n: 3.4,
      d: (t) => 0.046 * (1 - 0.42 * t) * Math.sqrt(Math.max(0.05, 1 - (2 * t - 1) ** 8)),
      segments: levelPick(detail, 3, 8, 20),
      radial: levelPick(detail, 6, 10, 18),
      caps: true,
    }),
  );
  if (!detail.hi) return;
  for (const side of sides) {
    const flash = [0.12, 0.4, 0.72].map((share, i) =>
      front
        .clone()
        .lerp(rear, share)
        .add(at(side * [0.0255, 0.0272, 0.0245][i], 0.006 - 0.004 * i, 0)),
    );
    frame.add(
      "carbon",
      pipe(detail, flash, 0.003, cream, {
        n: 2.4,
        d: (t) => 0.014 * (1 - t) ** 0.6 + 0.001,
        segments: levelPick(detail, 1, 5, 14),
        caps: true,
      }),
    );
  }
}

function buildCockpit(bench: Workbench): void {
  const {
    layout: { onSteerer, grip },
  } = bench;
  const clamp = onSteerer(0.075).add(at(0, 0, 0.035));
  const [y, z] = [grip.y, grip.z];
  buildQuillStem(bench, clamp, { rise: 0.07, colour: colours.chrome });
  buildSweptBar(bench, {
    colour: colours.chrome,
    grip: cream,
    lever: 0,
    half: [
      clamp,
      at(0.045, clamp.y + 0.006, clamp.z + 0.006),
      at(0.12, clamp.y + 0.07, clamp.z + 0.022),
      at(0.2, y - 0.004, z + 0.12),
      at(0.256, y + 0.002, z + 0.062),
      at(0.278, y - 0.002, z - 0.062),
    ],
  });
}
