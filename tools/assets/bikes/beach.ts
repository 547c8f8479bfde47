import { at, pitchRadius } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { buildQuillStem, buildSweptBar } from "./bars";
import { buildChainGuard } from "./chainGuard";
import { colours } from "./colours";
import { buildBlockPedal, buildCrank, chain, sprocket } from "./drive";
import { buildBell, kickstand } from "./fittings";
import { buildFork, buildHead, buildRearEnds, sides } from "./forks";
import type { Measures } from "./layout";
import { buildCollar, buildPost, buildSaddle } from "./saddles";
import { across, pipe, white } from "./tubes";
import { buildWheel, hubs, type WheelForm } from "./wheels";
import type { Workbench } from "./workbench";

export const beachMeasures: Measures = {
  wheelRadius: 0.345,
  wheelbase: 1.14,
  headAngleDeg: 69,
  rake: 0.05,
  headTop: 0.84,
  headLength: 0.14,
};

/** How far below the saddle the seat tube ends, in metres. Riders raise the saddle by up to 12 cm. */
const tubeEnd = 0.155;
const ringX = -0.046;

const wheel: WheelForm = {
  radius: 0.345,
  tyreWidth: 0.062,
  tyre: colours.cream,
  rimDepth: 0.012,
  rimWidth: 0.042,
  rim: colours.silver,
  spokes: 36,
  spoke: colours.silver,
  hub: hubs.plain,
};

/** Builds a beach cruiser: a frame of two long bows, cream balloon tyres and a wide bar. */
export function buildBeach(bench: Workbench): void {
  const { frame, frontWheel, rearWheel, leftPedal, rightPedal, layout, detail } = bench;
  const { rearAxle, bottomBracket } = layout;
  buildWheel(frontWheel, detail, wheel);
  buildWheel(rearWheel, detail, { ...wheel, hub: hubs.gears });
  rearWheel.add("metal", ...sprocket(detail, 18, ringX));
  buildFrame(bench);
  buildHead(bench, 0.0215, { cups: colours.silver });
  buildFork(bench, { radius: 0.0145, endRadius: 0.0105, crownHalf: 0.05, endHalf: 0.056 });
  buildPost(bench, { radius: 0.0134, tubeEnd, inside: 0.2, colour: colours.silver });
  buildSaddle(bench, {
    width: 0.235,
    length: 0.28,
    nose: 0.056,
    thickness: 0.034,
    colour: colours.leather,
    hasSprings: true,
    hasRivets: true,
  });
  buildCockpit(bench);
  buildCrank(bench, { teeth: 42, ringX, arm: colours.silver, ring: colours.silver, isRound: true });
  buildChainGuard(bench, { ringX, teeth: 42, material: "paint", colour: white });
  buildBlockPedal(leftPedal, detail, 1, colours.brown);
  buildBlockPedal(rightPedal, detail, -1, colours.brown);
  frame.add(
    "metal",
    ...chain(
      detail,
      [
        { z: rearAxle.z, y: rearAxle.y, radius: pitchRadius(18), direction: 1 },
        { z: bottomBracket.z, y: bottomBracket.y, radius: pitchRadius(42), direction: 1 },
      ],
      () => ringX,
    ),
    ...kickstand(
      detail,
      at(0.036, bottomBracket.y - 0.012, bottomBracket.z - 0.08),
      at(0.088, bottomBracket.y - 0.045, bottomBracket.z - 0.32),
    ),
  );
}

function buildFrame(bench: Workbench): void {
  const {
    frame,
    layout: { bottomBracket, onSteerer, onPost, rearAxle, headLength },
    detail,
  } = bench;
  const bow = levelPick(detail, 4, 8, 22);
  const crossing = onPost(tubeEnd + 0.058);
  frame.add(
    "paint",
    pipe(detail, [bottomBracket, onPost(tubeEnd)], 0.0162, white, { caps: true }),
    pipe(detail, [onSteerer(-0.026), at(0, 0.832, 0.2), at(0, 0.798, -0.04), crossing], 0.0168, white, {
      segments: bow,
    }),
    pipe(
      detail,
      [onSteerer(-headLength + 0.028), at(0, 0.716, 0.235), at(0, 0.575, 0.055), bottomBracket],
      0.0178,
      white,
      { segments: bow },
    ),
    across(detail, bottomBracket, -0.037, 0.037, 0.0265, white),
  );
  buildCollar(bench, tubeEnd, 0.0162, colours.silver);
  for (const side of sides) {
    const seatStay = [
      crossing.clone().add(at(side * 0.012, 0.004, 0.012)),
      at(side * 0.046, crossing.y - 0.085, crossing.z - 0.145),
      at(side * 0.06, rearAxle.y + 0.16, rearAxle.z + 0.055),
      at(side * 0.067, rearAxle.y + 0.02, rearAxle.z + 0.004),
    ];
    const chainStay = [
      at(side * 0.028, bottomBracket.y, bottomBracket.z - 0.016),
      at(side * 0.05, bottomBracket.y - 0.006, bottomBracket.z - 0.12),
      at(side * 0.062, rearAxle.y - 0.02, rearAxle.z + 0.14),
      at(side * 0.067, rearAxle.y - 0.004, rearAxle.z + 0.02),
    ];
    frame.add(
      "paint",
      pipe(detail, seatStay, (t) => 0.0102 - 0.0012 * t, white, { segments: levelPick(detail, 3, 6, 14) }),
      pipe(detail, chainStay, 0.0108, white, { segments: levelPick(detail, 2, 5, 12) }),
    );
  }
  buildRearEnds(bench, 0.068, rearAxle.clone().add(at(0, 0.032, 0.005)));
}

function buildCockpit(bench: Workbench): void {
  const {
    fork,
    layout: {
      onSteerer,
      grip: { x, y, z },
    },
    detail,
  } = bench;
  const clamp = onSteerer(0.08).add(at(0, 0, 0.04));
  buildQuillStem(bench, clamp, { rise: 0.074, colour: colours.silver });
  buildSweptBar(bench, {
    colour: colours.silver,
    grip: colours.brown,
    lever: 0,
    half: [
      clamp,
      at(0.055, clamp.y + 0.008, clamp.z + 0.006),
      at(0.165, y - 0.055, z + 0.205),
      at(0.235, y - 0.002, z + 0.15),
      at(x + 0.002, y + 0.004, z + 0.062),
      at(x - 0.002, y - 0.004, z - 0.062),
    ],
  });
  buildBell(fork, detail, at(0.228, y + 0.002, z + 0.152));
}
