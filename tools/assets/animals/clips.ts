import { Quaternion, Vector3 } from "three";
import { lerp, smoothStep } from "../../../src/core/easing";
import { fract } from "../../../src/core/numbers";
import type { AnimalClip } from "../../../src/world/scenery/catalog/animalTraits";
import { Puppet } from "../kit/puppet";
import { type Pose, recorded } from "../kit/recorded";
import type { Bone, Clip } from "../kit/skeleton";
import { headOf } from "./body";
import type { QuadrupedForm } from "./form";

const right = new Vector3(1, 0, 0);
export const turns = (share: number) => Math.sin(share * 2 * Math.PI);

/** Rises and falls again between two shares of a clip. */
const during = (from: number, to: number, share: number, edge = 0.04) =>
  smoothStep(from, from + edge, share) * smoothStep(to, to - edge, share);

/**
 * Animations of an animal on four legs that stays on the spot. They have long rests: a herd that nods all the time
 * would look like a row of machines.
 */
export function quadrupedClips(form: QuadrupedForm, bones: readonly Bone[], names: readonly AnimalClip[]): Clip[] {
  const body = Puppet.of(bones);
  const clip = (name: string, durationS: number, frames: number, pose: Pose) =>
    stillOnesLeftOut(recorded(body, bones, { name, durationS, frames, carrier: "body" }, pose));
  const down = grazing(form, body);
  const all: Partial<Record<AnimalClip, () => Clip>> = {
    Idle: () =>
      clip("Idle", 9, 54, (_, share) => {
        shiftWeight(form, body, 0.016 * during(0.35, 0.95, share, 0.12));
        // Chews, stops to look at something, and goes on.
        const look = during(0.58, 0.9, share, 0.07);
        nod(body, "neck", -0.04 * look, 0.2 * look);
        nod(body, "neck_top", -0.02 * look, 0.22 * look);
        nod(body, "head", 0.05 * look + 0.012 * turns(3 * share), 0.16 * look);
        chew(body, 11 * share, 1 - during(0.54, 0.94, share));
        flick(body, "l", during(0.2, 0.27, share, 0.03));
        flick(body, "r", Math.max(during(0.62, 0.69, share, 0.03), during(0.24, 0.3, share, 0.03)));
        swish(body, share, during(0.1, 0.45, share, 0.08));
      }),
    Eat: () =>
      clip("Eat", 8, 56, (_, share) => {
        down(share);
        // Tears off a tuft with a jerk, then the next one beside it.
        const tear = Math.max(0, turns(5 * share)) ** 3;
        nod(body, "head", -0.05 * tear, 0.16 * turns(share));
        chew(body, 10 * share, 0.7);
        flick(body, "l", during(0.5, 0.57, share, 0.03));
        flick(body, "r", during(0.12, 0.18, share, 0.03));
        swish(body, share, during(0.55, 0.95, share, 0.08));
      }),
    Walk: () =>
      clip("Walk", 1.3, 24, (_, share) => {
        stride(form, body, share, {
          phases: { hind_l: 0, fore_l: 0.25, hind_r: 0.5, fore_r: 0.75 },
          planted: 0.64,
          reach: 0.17,
          lift: 0.1,
          drop: 0.02,
        });
        nod(body, "neck", 0.1 + 0.05 * turns(2 * share));
        nod(body, "head", -0.06 - 0.04 * turns(2 * share));
        swish(body, share, 0.35);
      }),
    Run: () =>
      clip("Run", 0.62, 20, (_, share) => {
        nod(body, "body", 0.06 * turns(share));
        stride(form, body, share, {
          phases: { hind_l: 0, hind_r: 0.1, fore_l: 0.45, fore_r: 0.56 },
          planted: 0.34,
          reach: 0.36,
          lift: 0.26,
          drop: 0.07 - 0.04 * turns(share + 0.1),
        });
        nod(body, "neck", 0.12 + 0.1 * turns(share + 0.3));
        nod(body, "head", -0.1);
        nod(body, "tail", Math.max(0, 0.9 - (form.tail.lift ?? 0)));
      }),
  };
  return names.flatMap((name) => all[name]?.() ?? []);
}

/** Turns a bone down, to its left, and to the side, in radians, on top of what it does already. */
export function nod(body: Puppet, bone: string, downwards: number, turn = 0, tilt = 0): void {
  const joint = body.bone(bone);
  joint.rotateY(turn).rotateX(downwards).rotateZ(tilt);
  joint.updateWorldMatrix(false, true);
}

function chew(body: Puppet, rounds: number, strength: number): void {
  nod(body, "jaw", strength * 0.09 * (1 + turns(rounds)), strength * 0.07 * turns(rounds + 0.25));
}

function flick(body: Puppet, side: "l" | "r", strength: number): void {
  nod(body, `ear_${side}`, 0, (side === "l" ? 0.7 : -0.7) * strength, (side === "l" ? 0.4 : -0.4) * strength);
}

function swish(body: Puppet, share: number, strength: number): void {
  nod(body, "tail", 0.05, 0, 0.45 * strength * turns(4 * share));
  nod(body, "tail_end", 0, 0, 0.6 * strength * turns(4 * share - 0.12));
}

/** Lowers the head until the muzzle stands in the grass. */
function grazing(form: QuadrupedForm, body: Puppet): (share: number) => void {
  const { poll, nose } = headOf(form);
  const muzzle = new Vector3(0, nose[1] - poll[1], nose[2] - poll[2]);
  const steep = 1.2;
  const { bends = 0.55 } = form.neck;
  const lower = (by: number) => {
    nod(body, "neck", bends * by);
    nod(body, "neck_top", (1 - bends) * by);
    nod(body, "head", steep - form.head.pitch - by);
  };
  const wantedM = form.head.radii[1] * 0.9 + 0.01;
  let [least, most] = [0, 2.6];
  for (let step = 0; step < 20; step++) {
    body.reset();
    lower((least + most) / 2);
    if (body.bone("head").localToWorld(muzzle.clone()).y > wantedM) least = (least + most) / 2;
    else most = (least + most) / 2;
  }
  return () => lower(most);
}

const legsOf = (form: QuadrupedForm) =>
  (["l", "r"] as const).flatMap((side) =>
    (["fore", "hind"] as const).map((end) => ({
      leg: `${end}_${side}` as const,
      way: side === "l" ? 1 : -1,
      end,
      form: form[end],
    })),
  );

function shiftWeight(form: QuadrupedForm, body: Puppet, byM: number): void {
  body.shift("body", new Vector3(byM, -0.4 * Math.abs(byM), 0));
  // Hooves stay where they are.
  for (const {
    leg,
    way,
    end,
    form: { x, ankle },
  } of legsOf(form))
    plant(body, leg, end, new Vector3(way * x, ankle[0], ankle[1]), 0);
}

interface Gait {
  /** Share of the round at which each hoof lands. */
  phases: Readonly<Record<"fore_l" | "fore_r" | "hind_l" | "hind_r", number>>;
  /** Share of the round for which a hoof stands on the ground. */
  planted: number;
  /** How far it lands ahead of its place at rest, as a share of the leg. */
  reach: number;
  lift: number;
  /** How far the body sinks, as a share of its height. */
  drop: number;
}

function stride(form: QuadrupedForm, body: Puppet, share: number, { phases, planted, reach, lift, drop }: Gait): void {
  body.shift("body", new Vector3(0, -drop * form.fore.top[0], 0));
  for (const {
    leg,
    way,
    end,
    form: { x, top, ankle },
  } of legsOf(form)) {
    const legM = top[0];
    const time = fract(share - phases[leg] + 1);
    const swing = time < planted ? 0 : (time - planted) / (1 - planted);
    const ahead = time < planted ? lerp(1, -1, time / planted) : lerp(-1, 1, smoothStep(0, 1, swing));
    const up = Math.sin(Math.PI * swing) * lift * legM;
    plant(
      body,
      leg,
      end,
      new Vector3(way * x, ankle[0] + up, ankle[1] + ahead * reach * legM),
      Math.sin(Math.PI * swing) * 0.9,
    );
  }
}

/** Brings the joint above a hoof to a place; the hoof tips back by `tilt` radians. */
function plant(body: Puppet, leg: string, end: "fore" | "hind", ankle: Vector3, tilt: number): void {
  const [kind, side] = leg.split("_");
  const [upper, lower, hoof] = ["upper", "lower", "hoof"].map((part) => `${kind}_${part}_${side}`);
  const knee = body.bend([upper, lower, hoof], ankle, new Vector3(0, 0, end === "fore" ? 1 : -1));
  body.aim(upper, lower, knee.clone().sub(body.now(upper)), right);
  body.aim(lower, hoof, ankle.clone().sub(knee), right);
  body.turnTo(hoof, new Quaternion().setFromAxisAngle(right, tilt));
}

/** Leaves out bones that keep their rest all the time: they cost bytes and time. */
function stillOnesLeftOut(clip: Clip): Clip {
  const moves = ([, { rotation = [], translation }]: [string, Clip["bones"][string]]) =>
    translation !== undefined || rotation.some((value, i) => Math.abs(value - (i % 4 === 3 ? 1 : 0)) > 1e-4);
  return { ...clip, bones: Object.fromEntries(Object.entries(clip.bones).filter(moves)) };
}
