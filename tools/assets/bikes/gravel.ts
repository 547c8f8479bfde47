import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { buildCaliper } from "../../../src/world/riders/bikes/road/buildCaliper";
import { buildPedal } from "../../../src/world/riders/bikes/road/buildCrankset";
import { tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { buildDropBar } from "./bars";
import { colours } from "./colours";
import { buildCrank, buildDerailleur, cassette, chain, shiftedChain } from "./drive";
import { buildBottle } from "./fittings";
import { buildFork, buildHead, buildRearEnds, sides } from "./forks";
import type { Measures } from "./layout";
import { buildCollar, buildPost, buildSaddle } from "./saddles";
import { across, pipe, weld, white, wire } from "./tubes";
import { buildWheel, hubs, type WheelForm } from "./wheels";
import type { Workbench } from "./workbench";

export const gravelMeasures: Measures = {
  wheelRadius: 0.355,
  wheelbase: 1.07,
  headAngleDeg: 72,
  rake: 0.05,
  headTop: 0.885,
  headLength: 0.135,
};

/** How far below the saddle the seat tube ends, in metres. Riders lower the saddle by up to 18 cm. */
const tubeEnd = 0.275;
const [ringX, cogX] = [-0.046, -0.0412];

const wheel: WheelForm = {
  radius: 0.355,
  tyreWidth: 0.044,
  wall: colours.tan,
  hasKnobs: true,
  rimDepth: 0.026,
  rimWidth: 0.029,
  rim: colours.rim,
  spokes: 28,
  spoke: colours.black,
  hub: hubs.disc,
  discX: 0.0445,
};

/** Builds a gravel bike: wide tyres, a sloping frame and a bar whose ends lean outwards. */
export function buildGravel(bench: Workbench): void {
  const { frame, fork, frontWheel, rearWheel, leftPedal, rightPedal, layout, detail } = bench;
  const { rearAxle, frontAxle, bottomBracket } = layout;
  buildWheel(frontWheel, detail, wheel);
  buildWheel(rearWheel, detail, { ...wheel, hub: hubs.discRear, discX: 0.0565 });
  rearWheel.add("metal", ...cassette(detail, [42, 36, 32, 28, 24, 21, 19, 17, 15, 13, 11], -0.0215, 0.0037));
  buildFrame(bench);
  buildHead(bench, 0.0225, { lowerRadius: 0.027 });
  buildFork(bench, { radius: 0.0155, endRadius: 0.0105, crownHalf: 0.038, endHalf: 0.055, depth: 1.25 });
  buildCaliper(frame, detail, rearAxle, { z: 0.96, y: 0.28 }, 0.0565);
  buildCaliper(fork, detail, frontAxle, { z: -0.72, y: 0.69 }, 0.0445);
  buildPost(bench, { radius: 0.0136, tubeEnd, inside: 0.14, colour: colours.black });
  buildSaddle(bench, {
    width: 0.148,
    length: 0.27,
    nose: 0.038,
    thickness: 0.03,
    colour: colours.black,
    hasChannel: true,
  });
  buildCockpit(bench);
  buildCrank(bench, { teeth: 40, ringX, arm: colours.black, ring: colours.black });
  buildPedal(leftPedal, detail, 1);
  buildPedal(rightPedal, detail, -1);
  buildDerailleur(bench, cogX);
  frame.add(
    "metal",
    ...chain(
      detail,
      shiftedChain(layout, 19, 40),
      (z) => cogX + ((ringX - cogX) * (z - rearAxle.z)) / (bottomBracket.z - rearAxle.z),
    ),
  );
}

function buildFrame(bench: Workbench): void {
  const {
    frame,
    layout: { bottomBracket, onSteerer, onPost, rearAxle, headLength },
    detail,
  } = bench;
  const { hi, hd } = detail;
  const [topFront, topRear, downFront] = [onSteerer(-0.03), onPost(tubeEnd + 0.024), onSteerer(-headLength + 0.034)];
  const band = (from: number, to: number, width: number) =>
    hi
      ? {
          color: (t: number) => (t > from && t < to && !(t > from + width && t < to - width) ? 0x4a4a4a : white),
          breaks: [from, from + width, to - width, to],
        }
      : {};
  frame.add(
    "paint",
    pipe(detail, [bottomBracket, onPost(tubeEnd)], 0.0168, white, { caps: true }),
    pipe(detail, [topFront, topRear], (t) => 0.0185 - 0.003 * t, white, {
      d: (t) => 0.0165 - 0.003 * t,
      ...band(0.78, 0.86, 0.03),
    }),
    pipe(detail, [downFront, bottomBracket], 0.0215, white, { d: 0.0235, n: 2.4, ...band(0.1, 0.16, 0.022) }),
    across(detail, bottomBracket, -0.036, 0.036, 0.0245, white),
  );
  buildCollar(bench, tubeEnd, 0.0168);
  for (const side of sides) {
    const seatStay = [
      onPost(tubeEnd + 0.105, -0.004, side * 0.014),
      onPost(tubeEnd + 0.125, -0.06, side * 0.036),
      at(side * 0.0655, rearAxle.y + 0.024, rearAxle.z + 0.012),
    ];
    const chainStay = [
      at(side * 0.026, bottomBracket.y - 0.002, bottomBracket.z - 0.012),
      at(side * 0.0365, bottomBracket.y + 0.006, bottomBracket.z - 0.09),
      at(side * 0.052, bottomBracket.y + 0.036, bottomBracket.z - 0.25),
      at(side * 0.0665, rearAxle.y - 0.006, rearAxle.z + 0.02),
    ];
    frame.add(
      "paint",
      pipe(detail, seatStay, (t) => 0.0088 - 0.0018 * t, white, { segments: hi ? undefined : 2 }),
      pipe(detail, chainStay, (t) => 0.0105 - 0.002 * t, white, {
        d: (t) => 0.0125 - 0.003 * t,
        segments: hi ? undefined : 2,
      }),
    );
  }
  buildRearEnds(bench, 0.0665, rearAxle.clone().add(at(0, 0.03, 0.014)), colours.black);
  if (!hd) return;
  frame.add(
    "paint",
    weld(
      detail,
      moved(topFront, [0.021, topRear.clone().sub(topFront).normalize()]),
      topRear.clone().sub(topFront),
      0.0172,
    ),
    weld(
      detail,
      moved(downFront, [0.026, bottomBracket.clone().sub(downFront).normalize()]),
      bottomBracket.clone().sub(downFront),
      0.0222,
    ),
    weld(
      detail,
      moved(topRear, [-0.015, topRear.clone().sub(topFront).normalize()]),
      topRear.clone().sub(topFront),
      0.0145,
    ),
  );
}

function buildCockpit({
  frame,
  fork,
  layout: { onSteerer, headLength, bottomBracket, grip },
  detail,
}: Workbench): void {
  const centre = onSteerer(0.036).add(at(0, 0.008, 0.11));
  const from = (x: number, y: number, z: number) => at(x, y, z).add(centre);
  fork.add(
    "carbon",
    tubeBetween(onSteerer(0.014), onSteerer(0.058), 0.0185, 0.0185, detail.rad, colours.black),
    pipe(detail, [onSteerer(0.037), centre], (t) => 0.017 - 0.002 * t, colours.black, { n: 2.8 }),
    across(detail, centre, -0.024, 0.024, 0.0205, colours.black),
  );
  // Where hands hold the hoods, counted from the middle of the bar: hoods and levers are built around that place.
  const held = grip.clone().sub(centre);
  buildDropBar(
    { fork, detail },
    {
      centre,
      tapeFrom: 0.24,
      tape: colours.brown,
      half: [
        from(0.028, 0, 0),
        from(0.1, 0, -0.002),
        from(0.165, 0, 0.006),
        from(0.196, 0, 0.034),
        from(0.203, -0.012, 0.07),
        from(0.2, -0.055, 0.09),
        from(0.192, -0.108, 0.078),
        from(0.182, -0.15, 0.04),
        from(0.179, -0.163, -0.002),
        from(0.195, -0.165, -0.048),
        from(0.217, -0.162, -0.088),
      ],
      hood: [
        from(0.202, 0.002, 0.052),
        from(0.206, held.y - 0.027, held.z - 0.03),
        from(0.209, held.y - 0.021, held.z + 0.004),
        from(0.211, held.y + 0.006, held.z + 0.036),
      ],
      lever: [
        from(0.209, held.y - 0.022, held.z + 0.026),
        from(0.208, held.y - 0.064, held.z + 0.024),
        from(0.204, held.y - 0.112, held.z + 0.006),
        from(0.201, held.y - 0.145, held.z - 0.02),
      ],
    },
  );
  if (detail.hi) {
    for (const side of sides) {
      const hose = [
        from(side * 0.07, -0.016, 0.004),
        from(side * 0.055, -0.05, 0.03),
        onSteerer(-0.03, 0.07, side * 0.024),
        onSteerer(-0.07, 0.02, side * 0.008),
      ];
      fork.add("carbon", wire(detail, hose, 0.0025, colours.cable));
    }
  }
  const along = onSteerer(-headLength + 0.034)
    .sub(bottomBracket)
    .normalize();
  buildBottle(
    frame,
    detail,
    moved(bottomBracket, [0.13, along], [0.022, at(0, along.z, -along.y)]),
    along,
    at(0, along.z, -along.y),
    0xe8eaec,
  );
}
