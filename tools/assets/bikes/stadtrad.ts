import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { buildCaliper } from "../../../src/world/riders/bikes/road/buildCaliper";
import { buildSweptBar } from "./bars";
import { buildCarrier, buildPannier } from "./carriers";
import { colours } from "./colours";
import { belt, buildBlockPedal, buildCrank, sprocket } from "./drive";
import { buildBell, buildLamp, buildMudguard, buildRearLamp, kickstand, type MudguardForm } from "./fittings";
import { buildFork, buildHead, buildRearEnds, sides } from "./forks";
import type { Measures } from "./layout";
import { buildCollar, buildPost, buildSaddle } from "./saddles";
import { across, pipe, weld, white, wire } from "./tubes";
import { buildWheel, hubs, type WheelForm } from "./wheels";
import type { Workbench } from "./workbench";

export const stadtradMeasures: Measures = {
  wheelRadius: 0.35,
  wheelbase: 1.14,
  headAngleDeg: 70,
  rake: 0.05,
  headTop: 0.93,
  headLength: 0.17,
};

const tubeEnd = 0.18;
const beltX = -0.045;

const wheel: WheelForm = {
  radius: 0.35,
  tyreWidth: 0.042,
  hasReflexLine: true,
  rimDepth: 0.02,
  rimWidth: 0.027,
  rim: colours.rim,
  spokes: 32,
  spoke: colours.steel,
  hub: hubs.dynamo,
  discX: 0.0445,
};
const guard: MudguardForm = {
  radius: 0.366,
  width: 0.056,
  fromDeg: 28,
  toDeg: 160,
  material: "carbon",
  colour: colours.black,
  stays: [146],
  hasFlap: true,
};

/** Builds a bike for every day: a high bar, lights, mudguards, a belt in place of a chain, and a bag for work. */
export function buildStadtrad(bench: Workbench): void {
  const { frame, fork, frontWheel, rearWheel, leftPedal, rightPedal, layout, detail } = bench;
  const { frontAxle, rearAxle, bottomBracket, onSteerer, headLength } = layout;
  buildWheel(frontWheel, detail, wheel);
  buildWheel(rearWheel, detail, { ...wheel, hub: hubs.gears, discX: 0.0535 });
  rearWheel.add("metal", ...sprocket(detail, 20, beltX, colours.steel));
  buildFrame(bench);
  buildHead(bench, 0.0225, { lowerRadius: 0.024 });
  buildFork(bench, { radius: 0.0155, endRadius: 0.011, crownHalf: 0.039, endHalf: 0.055, depth: 1.2 });
  buildCaliper(frame, detail, rearAxle, { z: 0.92, y: 0.4 }, 0.0535);
  buildCaliper(fork, detail, frontAxle, { z: -0.72, y: 0.69 }, 0.0445);
  buildMudguard(fork, detail, frontAxle, guard);
  buildMudguard(frame, detail, rearAxle, { ...guard, fromDeg: 18, toDeg: 186, stays: [124, 164], half: 0.07 });

  buildPost(bench, { radius: 0.0136, tubeEnd, inside: 0.14, colour: colours.black });
  buildSaddle(bench, {
    width: 0.182,
    length: 0.268,
    nose: 0.046,
    thickness: 0.04,
    colour: colours.brown,
    hasChannel: true,
  });
  buildCockpit(bench);
  buildLamp(fork, detail, onSteerer(-headLength - 0.005, 0.098), at(0, -0.08, 1), { radius: 0.03, length: 0.05 });
  if (detail.hi) {
    const hose = [
      onSteerer(-headLength - 0.02, 0.016),
      onSteerer(-headLength - 0.03, 0.06),
      onSteerer(-headLength - 0.012, 0.08),
    ];
    fork.add("carbon", wire(detail, hose, 0.004, colours.black));
  }

  buildCarrier(bench, { height: 0.395, from: 0.09, to: -0.27, half: 0.06, colour: colours.black });
  buildRearLamp(frame, detail, rearAxle.clone().add(at(0, 0.372, -0.278)), 0.08, 0.03);
  buildPannier(bench, rearAxle.clone().add(at(0.139, 0.385, -0.085)), 0x34495a);
  frame.add(
    "metal",
    ...kickstand(detail, at(0.072, 0.315, rearAxle.z + 0.13), at(0.098, 0.272, rearAxle.z - 0.17), colours.black),
  );

  buildCrank(bench, { teeth: 36, ringX: beltX, arm: colours.black, ring: colours.black });
  const round = ({ z, y }: typeof rearAxle, radius: number) => ({ z, y, radius, direction: 1 as const });
  frame.add("rubber", ...belt(detail, [round(rearAxle, 0.042), round(bottomBracket, 0.0745)], beltX));
  buildBlockPedal(leftPedal, detail, 1);
  buildBlockPedal(rightPedal, detail, -1);
}

function buildFrame(bench: Workbench): void {
  const {
    frame,
    layout: { bottomBracket, onSteerer, onPost, rearAxle, headLength },
    detail,
  } = bench;
  const [topFront, topRear, downFront] = [onSteerer(-0.035), onPost(tubeEnd + 0.028), onSteerer(-headLength + 0.04)];
  frame.add(
    "paint",
    pipe(detail, [bottomBracket, onPost(tubeEnd)], 0.0172, white, { caps: true }),
    pipe(detail, [topFront, topRear], (t) => 0.0185 - 0.0025 * t, white, { d: (t) => 0.021 - 0.005 * t }),
    pipe(detail, [downFront, bottomBracket], 0.022, white, { d: 0.027, n: 2.5 }),
    across(detail, bottomBracket, -0.036, 0.036, 0.0245, white),
  );
  buildCollar(bench, tubeEnd, 0.0172);
  for (const side of sides) {
    frame.add(
      "paint",
      pipe(
        detail,
        [
          onPost(tubeEnd + 0.045, -0.006, side * 0.014),
          onPost(tubeEnd + 0.065, -0.05, side * 0.037),
          at(side * 0.067, rearAxle.y + 0.024, rearAxle.z + 0.012),
        ],
        0.0085,
        white,
        { segments: levelPick(detail, 2, 4, 14) },
      ),
      pipe(
        detail,
        [
          bottomBracket.clone().setX(side * 0.026),
          at(side * 0.036, bottomBracket.y + 0.006, bottomBracket.z - 0.11),
          at(side * 0.067, rearAxle.y - 0.005, rearAxle.z + 0.02),
        ],
        0.0098,
        white,
        { d: 0.0125, segments: levelPick(detail, 2, 4, 8) },
      ),
    );
  }
  buildRearEnds(bench, 0.0675, rearAxle.clone().add(at(0, 0.03, 0.014)), colours.black);
  if (!detail.hd) return;
  const [top, down] = [topRear.clone().sub(topFront).normalize(), bottomBracket.clone().sub(downFront).normalize()];
  frame.add(
    "paint",
    weld(detail, moved(topFront, [0.021, top]), top, 0.0195),
    weld(detail, moved(downFront, [0.026, down]), down, 0.0238),
    weld(detail, moved(topRear, [-0.016, top]), top, 0.0165),
  );
}

/** Builds stem and bar, which rise far above the frame: riders sit upright. */
function buildCockpit({ fork, layout: { onSteerer, grip }, detail }: Workbench): void {
  const bar = at(0, grip.y - 0.045, grip.z + 0.045);
  fork.add(
    "carbon",
    pipe(detail, [onSteerer(0.01), onSteerer(0.105)], 0.0165, colours.black, { caps: true }),
    pipe(detail, [onSteerer(0.082), bar], (t) => 0.0165 - 0.0025 * t, colours.black, { n: 2.8, caps: true }),
    across(detail, bar, -0.024, 0.024, 0.0195, colours.black),
  );
  const beside = (x: number, y: number, z: number) => at(x, grip.y + y, grip.z + z);
  buildSweptBar(
    { fork, detail },
    {
      half: [
        bar,
        bar.clone().setX(0.06),
        beside(0.135, -0.02, 0.05),
        beside(0.188, 0.001, 0.048),
        beside(0.218, 0.003, 0.03),
        beside(0.312, -0.003, -0.03),
      ],
      colour: colours.black,
      grip: colours.brown,
      cablesTo: onSteerer(-0.06, 0.022),
    },
  );
  buildBell(fork, detail, beside(0.17, 0.004, 0.056), colours.black);
}
