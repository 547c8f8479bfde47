import { Line3, type SkinnedMesh, Vector3 } from "three";
import { expect, it } from "vitest";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import { bikeElbow, type BikeModel, bikeModels } from "../bikeCatalog";
import type { BikeAnchors } from "../bikes/bikeRecords";
import type { RiderBodyModel } from "../body/riderBodyModel";
import { fitRider, heldOnTops, type Hold } from "./fitRider";
import { setPedals } from "./pedals";
import { PosedBody } from "./posedBody";
import { stillTargets } from "./poseTargets";
import { saddleSurface, saddleSurfaceAt } from "./saddleSurface";
import { SkinPatch } from "./skinPatch";

const men = await riderBodies();
const bodies = { m: men, w: men.female! };
const saddle = saddleSurface("road", "medium")!;
const point = ([x, y, z]: readonly number[]) => new Vector3(x, y, z);

/** A modelled bike as the catalog has it. */
function anchorsOf({ bottomBracket, crankLength, pedalX, saddle: seat, grip, drop, top }: BikeModel): BikeAnchors {
  const [x, y, z] = grip;
  const both = (l: Vector3) => ({ l, r: l.clone().setX(-l.x) });
  return {
    ...saddle.anchors,
    pedalAxis: point(bottomBracket),
    crankLength,
    pedalX,
    saddle: point(seat),
    bar: both(point(grip)),
    drops: both(point(drop ?? [x + 0.01, y - 0.13, z - 0.07])),
    tops: both(point(top ?? [0.55 * x, y + 0.005, z - 0.07])),
    steerAxis: { origin: point([0, y - 0.05, z - 0.12]), dir: saddle.anchors.steerAxis.dir },
  };
}

/** Skin that moves mostly with certain bones. */
function skinOf(
  {
    scene,
    hd: {
      name,
      geos: [geometry],
    },
  }: RiderBodyModel,
  bones: RegExp,
  fromY = 0,
  toY = 2,
): SkinPatch {
  const { skeleton } = scene.getObjectByName(name) as SkinnedMesh;
  const { skinIndex, skinWeight, tpose } = geometry.attributes;
  return new SkinPatch(geometry, (vertex) => {
    const strongest = [0, 1, 2, 3].reduce((best, k) =>
      skinWeight.getComponent(vertex, k) > skinWeight.getComponent(vertex, best) ? k : best,
    );
    return (
      tpose.getY(vertex) > fromY &&
      tpose.getY(vertex) < toY &&
      bones.test(skeleton.bones[skinIndex.getComponent(vertex, strongest)].name)
    );
  });
}

const skins = Object.fromEntries(
  Object.entries(bodies).map(([figure, model]) => {
    const [, knee, hip] = model.frame.ys;
    return [
      figure,
      {
        hand: skinOf(model, /^(hand|index|middle|ring|pinky|thumb).*_l$/),
        foot: skinOf(model, /^(foot|ball)_l$/),
        knee: skinOf(model, /^(thigh|calf)_l$/, knee - 0.08, knee + 0.08),
        belly: skinOf(model, /^spine_0[12]$/),
        seat: skinOf(model, /^(pelvis|thigh_[lr])$/, hip - 0.25, hip - 0.02),
      },
    ];
  }),
);

const types = ["road", ...Object.keys(bikeModels)] as (keyof typeof bikeModels | "road")[];
it.each(
  Object.keys(bodies).flatMap((figure) => types.map((type) => ({ figure: figure as keyof typeof bodies, type }))),
)("fits $figure of every size to the bike $type", ({ figure, type }) => {
  const skin = skins[figure];
  const { isUpright = false, ...bike } =
    type === "road"
      ? { anchors: saddle.anchors }
      : { anchors: anchorsOf(bikeModels[type]), isUpright: bikeModels[type].upright };
  const { bar, drops, tops, pedalAxis, steerAxis } = bike.anchors;
  for (const size of [0.95, 1, 1.05]) {
    const body = new PosedBody(bodies[figure]);
    body.setScale(size);
    const fit = fitRider(body, {
      ...bike,
      isUpright,
      elbowDeg: bikeElbow(type),
      seatM: saddle.top + 0.002,
      saddleHeightAt: (x, z) => saddleSurfaceAt(saddle, x, z),
    });
    const places = (patch: SkinPatch) => {
      const all: Vector3[] = [];
      patch.forEach(body.bones.skeleton, (at) => all.push(at.clone().multiplyScalar(size)));
      return all;
    };
    const nearest = (to: Vector3, skinAt: readonly Vector3[]) => Math.min(...skinAt.map((at) => at.distanceTo(to)));
    const seatAt = bike.anchors.saddle.clone().sub(pedalAxis).setLength(fit.saddleHeight).add(pedalAxis);
    /** Least gap between the saddle and the skin above it, on the part of the saddle behind `beforeM`. */
    const seatGap = (beforeM: number) =>
      Math.min(
        ...places(skin.seat)
          .map((at) => at.sub(seatAt))
          .filter(({ z }) => z < beforeM)
          .map(({ x, y, z }) => y - saddleSurfaceAt(saddle, x, z))
          .filter((gap) => !Number.isNaN(gap)),
      );
    const targets = stillTargets({ hip: fit.stand, seat: fit.sit.clone() });
    const hold = (how: Hold, crankRad: number) => {
      body.torsoAngle = fit.torso[how];
      targets.wrist.copy(fit.wrists[how]);
      targets.hand = fit.holds[how].hand;
      targets.palm = fit.holds[how].palm;
      targets.seat!.copy(fit.sit).z += how === "tuck" ? 0.05 : 0;
      setPedals(targets, fit.pedals, crankRad);
      body.pose(targets);
    };
    const wristMiss = () => body.bones.info("hand_l").pos.clone().multiplyScalar(size).distanceTo(targets.wrist);
    const where = `${type} ${size}`;

    const held: [Hold, Vector3][] = isUpright
      ? [["hoods", bar.l]]
      : [
          ["hoods", bar.l],
          ["drops", drops.l],
          ["tuck", heldOnTops(tops.l)],
        ];
    for (const [how, grip] of held) {
      for (let k = 0; k < 8; k++) {
        hold(how, (k / 8) * 2 * Math.PI);
        const [knee, belly] = [places(skin.knee), places(skin.belly)];
        const sole = new Vector3(0, Math.cos(targets.footL), Math.sin(targets.footL));
        const soleM =
          Math.min(
            ...places(skin.foot)
              .map((at) => at.sub(targets.pedalL))
              .filter((at) => Math.abs(at.z) < 0.05)
              .map((at) => at.dot(sole)),
          ) - 0.012;
        // The middle of one bar runs ahead of its grips, for the knees' sake.
        const aheadM = type === "mamachari" ? 0.1 : 0;
        const middle = new Line3(bar.l.clone().setX(0.08), bar.l.clone().setX(-0.08));
        for (const end of [middle.start, middle.end]) end.z += aheadM;
        expect.soft(wristMiss(), `${where} ${how}: wrist`).toBeLessThan(0.002);
        // In the drops, the place that a bike names lies behind the little finger.
        expect
          .soft(nearest(grip, places(skin.hand)), `${where} ${how}: hand`)
          .toBeLessThan({ hoods: 0.02, drops: 0.038, tuck: 0.03 }[how]);
        expect.soft(Math.abs(soleM), `${where} ${how}: sole`).toBeLessThan(0.01);
        expect.soft(Math.min(...belly.map((at) => nearest(at, knee))), `${where} ${how}: belly`).toBeGreaterThan(0.05);
        expect
          .soft(
            Math.min(...knee.map((at) => middle.closestPointToPoint(at, true, new Vector3()).distanceTo(at))),
            `${where} ${how}: bar`,
          )
          .toBeGreaterThan(0.05);
        if (how === "tuck")
          expect
            .soft(Math.min(...places(skin.hand).map(({ x }) => x)), `${where}: hands beside each other`)
            .toBeGreaterThan(0);
        if (k % 4 !== 2 || how === "tuck") continue;
        expect.soft(seatGap(1), `${where} ${how}: in the saddle`).toBeGreaterThan(-0.057);
        expect.soft(seatGap(-0.05), `${where} ${how}: on the saddle`).toBeLessThan(0.005);
      }
    }

    // A turned bar takes both hands along.
    hold("hoods", 1);
    targets.wristR = targets.wrist.clone().setX(-targets.wrist.x);
    for (const wrist of [targets.wrist, targets.wristR])
      wrist.sub(steerAxis.origin).applyAxisAngle(steerAxis.dir, 0.3).add(steerAxis.origin);
    body.pose(targets);
    expect.soft(wristMiss(), `${where}: left hand on the turned bar`).toBeLessThan(0.025);
    expect
      .soft(
        body.bones.info("hand_r").pos.clone().multiplyScalar(size).distanceTo(targets.wristR),
        `${where}: right hand on the turned bar`,
      )
      .toBeLessThan(0.025);
    targets.wristR = undefined;

    // Upright riders hardly move ahead, and keep the saddle between their thighs; others may brush its nose.
    targets.stand = 1;
    for (let k = 0; k < 8; k++) {
      hold("hoods", (k / 8) * 2 * Math.PI);
      body.torsoAngle = fit.torso.stand;
      body.pose(targets);
      expect.soft(wristMiss(), `${where} standing: wrist`).toBeLessThan(0.002);
      expect.soft(seatGap(1), `${where} standing: above the saddle`).toBeGreaterThan(isUpright ? -0.07 : -0.01);
    }
  }
});
