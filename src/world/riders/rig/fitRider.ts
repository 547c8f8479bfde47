import { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { BikeAnchors } from "../bikes/bikeRecords";
import { type Grip, grips, wristAt } from "../figure/grips";
import { type PedalPlace, setPedals } from "./pedals";
import type { PosedBody, SaddleHeightAt, SeatFit } from "./posedBody";
import { stillTargets } from "./poseTargets";

/** What a bike asks of whoever rides it. */
export interface BikeToRide {
  /** Places on the bike, with the saddle at any height. */
  anchors: BikeAnchors;
  isUpright: boolean;
  /** How far the elbows are bent, in degrees, for upright riding; 0 is a straight arm. */
  elbowDeg: number;
  /** Height of the saddle above its anchor: where the sit bones rest, and at any other place. */
  seatM?: number;
  saddleHeightAt?: SaddleHeightAt;
}

export type Hold = "hoods" | "drops" | "tuck";

/** How one figure of one size sits on one bike. All places are the bike's. */
export interface RiderFit {
  /** Metres from the bottom bracket along the seat tube. */
  saddleHeight: number;
  seat: SeatFit;
  pedals: PedalPlace;
  sit: Vector3;
  /** Place of the hips when somebody stands on the pedals. */
  stand: Vector3;
  wrists: Readonly<Record<Hold, Vector3>>;
  holds: Readonly<Record<Hold, Grip>>;
  /** How far the back leans for each hold, in radians. */
  torso: Readonly<Record<Hold | "stand", number>>;
}

const [lowestSaddle, highestSaddle] = [0.54, 0.84];
/**
 * Finds where a left hand holds the tops: further in than the place that a bike names, but still beside the right one
 * on a narrow bar.
 */
export const heldOnTops = (top: Vector3): Vector3 => top.clone().setX(Math.max(0.066, top.x - 0.06));

/** Works out how a body sits on a bike. Takes some milliseconds: keep the result. */
export function fitRider(body: PosedBody, bike: BikeToRide): RiderFit {
  const {
    anchors: { pedalAxis: bb, crankLength: crank, pedalX, saddle, bar, drops, tops },
    isUpright,
    elbowDeg,
    seatM = 0,
    saddleHeightAt,
  } = bike;
  const pedals = { bb, crank, pedalX };
  const seatTube = saddle.clone().sub(bb);
  const builtM = seatTube.length();
  seatTube.normalize();
  const toSit = new Vector3(0, seatM - 0.002, -0.05);
  const sitAt = (saddleM: number) => bb.clone().addScaledVector(seatTube, saddleM).add(toSit);

  const holds = isUpright
    ? { hoods: grips.upright, drops: grips.upright, tuck: grips.upright }
    : { hoods: grips.hoods, drops: grips.drops, tuck: grips.tuck };
  const { handLength } = body;
  const hoods = wristAt(bar.l, holds.hoods, handLength);
  const wrists = isUpright
    ? { hoods, drops: hoods, tuck: hoods }
    : {
        hoods,
        drops: wristAt(drops.l, holds.drops, handLength),
        tuck: wristAt(heldOnTops(tops.l), holds.tuck, handLength),
      };

  const targets = stillTargets({ seat: new Vector3(), wrist: hoods });
  setPedals(targets, pedals, Math.PI / 2);
  const lean = (sit: Vector3, hold: Hold, elbow: number) => {
    targets.seat!.copy(sit);
    targets.wrist = wrists[hold];
    targets.hand = holds[hold].hand;
    targets.palm = holds[hold].palm;
    return body.fit(targets, body.armReach(elbow), isUpright ? 0.25 : 0.35);
  };
  const leanOnHoods = (sit: Vector3) => lean(sit, "hoods", isUpright ? elbowDeg : 29);

  const hip = new Vector3();
  const kneeAt = (saddleM: number, torso: number) =>
    body.kneeAtBottom(body.seatHip(sitAt(saddleM), hip, torso).setX(0), pedals);
  /** Saddle height at which the knee of a stretched leg is still bent by so many degrees. */
  const forKnee = (kneeDeg: number, torso: number) =>
    middleOf(0.45, 1.05, 22, (saddleM) => kneeAt(saddleM, torso) > kneeDeg);
  const comfortable = (torso: number) =>
    isUpright ? clamp(builtM + 0.12, forKnee(39, torso), forKnee(35, torso)) : forKnee(30, torso);

  body.resetSeat();
  let torso = isUpright ? 0.15 : 0.75;
  torso = leanOnHoods(sitAt(comfortable(torso)));
  // Height, seat and lean depend on one another, so they are worked out twice.
  for (let i = 0; i < 2; i++) {
    const wanted = comfortable(torso);
    body.calibrateSeat(
      sitAt(wanted),
      pedals,
      torso,
      saddleHeightAt && ((x, z) => saddleHeightAt(x + toSit.x, z + toSit.z) - toSit.y),
      isUpright ? "wide" : "narrow",
    );
    torso = leanOnHoods(sitAt(wanted));
  }
  const saddleHeight = Math.round(clamp(comfortable(torso), lowestSaddle, highestSaddle) * 200) / 200;

  const sit = sitAt(saddleHeight);
  const hoodsLean = leanOnHoods(sit);
  const dropsLean = isUpright ? hoodsLean : lean(sit, "drops", 25);
  const tuckLean = isUpright ? hoodsLean : lean(sit.clone().setZ(sit.z + 0.05), "tuck", 85);

  const stand = body.seatHip(sit, new Vector3(), hoodsLean).setX(0);
  stand.z = isUpright ? (stand.z + bb.z - 0.02) / 2 : sit.z + 0.285;
  const seatedY = stand.y;
  const liftM = middleOf(0, 0.12, 14, (lift) => body.kneeAtBottom(hip.copy(stand).setY(seatedY + lift), pedals) > 12);
  stand.y = seatedY + Math.min(0.12, liftM + 0.04);
  targets.hip.copy(stand);
  targets.stand = 1;
  const bent = lean(sit, "hoods", 70);
  const standing = isUpright
    ? bent
    : Math.min(lean(sit, "hoods", 85), clamp(bent, (48 * Math.PI) / 180, (55 * Math.PI) / 180));
  return {
    saddleHeight,
    seat: body.seat,
    pedals,
    sit,
    stand,
    wrists,
    holds,
    torso: { hoods: hoodsLean, drops: dropsLean, tuck: tuckLean, stand: standing },
  };
}

/** Finds the border below which a condition holds. */
function middleOf(low: number, high: number, steps: number, isBelow: (value: number) => boolean): number {
  for (let i = 0; i < steps; i++) {
    const middle = (low + high) / 2;
    if (isBelow(middle)) low = middle;
    else high = middle;
  }
  return (low + high) / 2;
}
