import { at } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { buildCaliper } from "../../../src/world/riders/bikes/road/buildCaliper";
import { buildPedal } from "../../../src/world/riders/bikes/road/buildCrankset";
import { buildDropBar } from "./bars";
import { colours } from "./colours";
import { buildCrank, buildDerailleur, cassette, chain, shiftedChain } from "./drive";
import { buildBottle } from "./fittings";
import { buildRearEnds, sides } from "./forks";
import type { Measures } from "./layout";
import { buildPost, buildSaddle } from "./saddles";
import { across, pipe, white } from "./tubes";
import { buildWheel, hubs, type WheelForm } from "./wheels";
import type { Workbench } from "./workbench";

export const aeroMeasures: Measures = {
  wheelRadius: 0.34,
  wheelbase: 0.985,
  headAngleDeg: 72.5,
  rake: 0.045,
  headTop: 0.93,
  headLength: 0.245,
};

/** How far below the saddle the seat tube ends, in metres. Riders lower the saddle by up to 19 cm. */
const tubeEnd = 0.275;
const [ringX, cogX] = [-0.0455, -0.0412];
const dark = 0x191919;

const wheel: WheelForm = {
  radius: 0.34,
  tyreWidth: 0.028,
  rimDepth: 0.084,
  rimWidth: 0.03,
  rim: colours.rim,
  decal: 0xb4b8be,
  spokes: 20,
  spoke: colours.black,
  hub: hubs.disc,
  discX: 0.0445,
};

/** Builds a road bike for speed: tubes like wings, deep rims, and no cable in the wind. */
export function buildAero(bench: Workbench): void {
  const { frame, fork, frontWheel, rearWheel, leftPedal, rightPedal, layout, detail } = bench;
  const { rearAxle, frontAxle, bottomBracket } = layout;
  buildWheel(frontWheel, detail, wheel);
  buildWheel(rearWheel, detail, { ...wheel, hub: hubs.discRear, discX: 0.0565 });
  rearWheel.add("metal", ...cassette(detail, [34, 30, 27, 24, 21, 19, 17, 16, 15, 14, 13, 12], -0.0215, 0.0035));
  buildFrame(bench);
  buildBlades(bench);
  buildCaliper(frame, detail, rearAxle, { z: 0.96, y: 0.28 }, 0.0565);
  buildCaliper(fork, detail, frontAxle, { z: -0.72, y: 0.69 }, 0.0445);
  buildPost(bench, { radius: 0.0152, tubeEnd, inside: 0.14, colour: colours.black, isAero: true });
  buildSaddle(bench, {
    width: 0.146,
    length: 0.255,
    nose: 0.042,
    thickness: 0.028,
    colour: colours.black,
    hasChannel: true,
    rails: colours.darkMetal,
  });
  buildCockpit(bench);
  buildCrank(bench, { teeth: 52, ringX, arm: colours.black, ring: colours.grey });
  buildPedal(leftPedal, detail, 1);
  buildPedal(rightPedal, detail, -1);
  buildDerailleur(bench, cogX);
  frame.add(
    "metal",
    ...chain(
      detail,
      shiftedChain(layout, 17, 52),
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
  const { hi } = detail;
  const darkFrom = (from: number, to = 2) => ({
    color: (t: number) => (t > from && t < to ? dark : white),
    breaks: [from, to].filter((share) => share > 0 && share < 1),
  });
  const downFront = onSteerer(-headLength + 0.05, 0.004);
  frame.add(
    "paint",
    pipe(
      detail,
      [onSteerer(-headLength), onSteerer(-headLength / 2, -0.004), onSteerer(0)],
      (t) => 0.0215 + 0.0025 * (1 - t) + 0.0015 * (2 * Math.abs(t - 0.5)) ** 3,
      white,
      {
        n: 2.3,
        d: (t) => 0.041 - 0.006 * t,
        aero: 0.45,
        segments: levelPick(detail, 1, 3, 8),
        caps: true,
      },
    ),
    pipe(detail, [downFront, bottomBracket], (t) => 0.0205 + 0.011 * t ** 3, white, {
      n: 2.5,
      d: (t) => 0.037 - 0.004 * t,
      aero: 0.3,
      segments: levelPick(detail, 1, 4, 10),
      ...darkFrom(0.7),
    }),
    pipe(detail, [onSteerer(-0.036), onPost(tubeEnd + 0.026)], (t) => 0.0195 - 0.0055 * t, white, {
      n: 2.8,
      d: (t) => 0.0205 - 0.0045 * t,
      segments: levelPick(detail, 1, 2, 6),
    }),
    // The seat tube: it bulges back above the wheel, which it follows closely.
    pipe(
      detail,
      [bottomBracket, onPost(0.62), onPost(0.47, -0.008), onPost(0.36, -0.005), onPost(tubeEnd)],
      (t) => 0.0185 - 0.003 * t,
      white,
      {
        n: 2.4,
        d: (t) => 0.0255 + 0.013 * Math.sin(Math.PI * t) ** 2,
        aero: 0.4,
        caps: true,
        ...darkFrom(-1, 0.3),
      },
    ),
    across(detail, bottomBracket, -0.041, 0.041, 0.0265, dark),
  );
  for (const side of sides) {
    const seatStay = [
      onPost(tubeEnd + 0.18, -0.02, side * 0.008),
      onPost(tubeEnd + 0.215, -0.075, side * 0.037),
      at(side * 0.0655, rearAxle.y + 0.02, rearAxle.z + 0.014),
    ];
    const chainStay = [
      at(side * 0.03, bottomBracket.y, bottomBracket.z - 0.012),
      at(side * 0.036, bottomBracket.y + 0.004, bottomBracket.z - 0.1),
      at(side * 0.054, bottomBracket.y + 0.03, bottomBracket.z - 0.25),
      at(side * 0.0665, rearAxle.y - 0.004, rearAxle.z + 0.018),
    ];
    frame.add(
      "paint",
      pipe(detail, seatStay, (t) => 0.0078 - 0.001 * t, white, {
        d: (t) => 0.0135 - 0.004 * t,
        aero: 0.3,
        segments: hi ? undefined : 2,
        ...darkFrom(0.62),
      }),
      pipe(detail, chainStay, (t) => 0.0105 - 0.003 * t, dark, {
        d: (t) => 0.0165 - 0.006 * t,
        n: 2.5,
        segments: hi ? undefined : 2,
      }),
    );
  }
  buildRearEnds(bench, 0.0665, rearAxle.clone().add(at(0, 0.026, 0.015)), colours.black, dark);
  const along = downFront.clone().sub(bottomBracket).normalize();
  const away = at(0, along.z, -along.y);
  buildBottle(
    frame,
    detail,
    bottomBracket.clone().addScaledVector(along, 0.15).addScaledVector(away, 0.034),
    along,
    away,
    0x1e2024,
  );
}

/** Builds the fork, which runs on from the head tube without a step. */
function buildBlades({ fork, layout: { onSteerer, headLength, frontAxle }, detail }: Workbench): void {
  const shoulder = (left: number, down: number) => onSteerer(-headLength - down, 0.004, left);
  const crown = [
    shoulder(-0.047, 0.04),
    shoulder(-0.036, 0.021),
    shoulder(0, 0.016),
    shoulder(0.036, 0.021),
    shoulder(0.047, 0.04),
  ];
  fork.add(
    "paint",
    pipe(detail, crown, (t) => 0.0105 + 0.0095 * Math.sin(Math.PI * t) ** 2, white, {
      side: onSteerer(1).sub(onSteerer(0)),
      n: 2.4,
      d: (t) => 0.025 + 0.014 * Math.sin(Math.PI * t) ** 2,
      segments: levelPick(detail, 4, 6, 10),
      caps: detail.hi,
    }),
  );
  if (detail.hi)
    fork.add(
      "paint",
      pipe(detail, [onSteerer(-headLength - 0.0015), shoulder(0, 0.026)], 0.0252, white, {
        n: 2.3,
        d: (t) => 0.0412 - 0.004 * t,
        aero: 0.45,
      }),
    );
  for (const side of sides) {
    const end = at(side * 0.054, frontAxle.y - 0.004, frontAxle.z - 0.003);
    fork.add(
      "paint",
      pipe(
        detail,
        [shoulder(side * 0.042, 0.022), shoulder(side * 0.051, 0.14), end],
        (t) => 0.0098 - 0.002 * t,
        white,
        {
          n: 2.3,
          d: (t) => 0.027 - 0.014 * t,
          aero: 0.45,
          caps: true,
          color: (t) => (t > 0.6 ? dark : white),
          breaks: [0.6],
        },
      ),
    );
    if (detail.hi)
      fork.add("metal", across(detail, frontAxle, side * 0.054, side * 0.066, 0.0095, colours.darkMetal, 0.007));
  }
}

/** Builds bar and stem in one piece, flat like a wing on top. */
function buildCockpit({ fork, layout: { onSteerer, grip }, detail }: Workbench): void {
  const centre = onSteerer(0.082).add(at(0, -0.001, 0.076));
  const from = (x: number, y: number, z: number) => at(x, y, z).add(centre);
  const wing = [0, 0.03, 0.075, 0.122].map((x, i) => from(x, [0, 0, 0.009, 0.012][i], [0, 0, 0.001, 0.005][i]));
  fork.add(
    "carbon",
    pipe(detail, [onSteerer(0.001), onSteerer(0.055)], 0.0192, colours.black, {
      d: (t) => 0.031 - 0.004 * t,
      aero: 0.45,
      n: 2.3,
      caps: true,
    }),
    pipe(
      detail,
      [onSteerer(0.053, -0.029), onSteerer(0.056, -0.018), onSteerer(0.061, 0.012), from(0, -0.001, 0)],
      (t) => 0.0188 - 0.005 * (1 - t) ** 8 + 0.005 * t ** 2,
      colours.black,
      {
        n: 3,
        d: (t) => 0.0155 - 0.0095 * (1 - t) ** 12 - 0.005 * t,
        segments: levelPick(detail, 1, 4, 10),
        caps: true,
      },
    ),
    pipe(
      detail,
      [
        ...wing
          .slice(1)
          .toReversed()
          .map(({ x, y, z }) => at(-x, y, z)),
        ...wing,
      ],
      (t) => 0.0092 + 0.003 * (2 * Math.abs(t - 0.5)) ** 4,
      colours.black,
      {
        side: at(0, 1, 0),
        n: 2.3,
        d: (t) => 0.0215 - 0.0095 * (2 * Math.abs(t - 0.5)) ** 4,
        segments: levelPick(detail, 4, 8, 20),
      },
    ),
  );
  // Where hands hold the hoods, counted from the middle of the bar: hoods and levers are built around that place.
  const [, up, ahead] = grip.clone().sub(centre).toArray();
  buildDropBar(
    { fork, detail },
    {
      centre,
      isWing: true,
      tapeFrom: 0.02,
      tape: colours.black,
      half: [
        from(0.118, 0.012, 0.004),
        from(0.144, 0.01, 0.013),
        from(0.157, 0.003, 0.036),
        from(0.16, -0.016, 0.06),
        from(0.162, -0.05, 0.073),
        from(0.165, -0.083, 0.057),
        from(0.168, -0.106, 0.026),
        from(0.17, -0.113, -0.008),
        from(0.175, -0.11, -0.052),
      ],
      hood: [
        from(0.157, 0.004, 0.034),
        from(0.159, up - 0.027, ahead - 0.018),
        from(0.16, up - 0.021, ahead + 0.008),
        from(0.161, up - 0.008, ahead + 0.036),
      ],
      lever: [
        from(0.16, up - 0.022, ahead + 0.032),
        from(0.16, up - 0.062, ahead + 0.03),
        from(0.161, up - 0.106, ahead + 0.012),
        from(0.163, up - 0.134, ahead - 0.012),
      ],
    },
  );
}
