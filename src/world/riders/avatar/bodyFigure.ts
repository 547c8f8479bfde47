import { type Material, Object3D, type Texture, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import type { BikeType, RiderFigure } from "../../../core/settings";
import type { Steps } from "../../../core/steps";
import type { BikeLevel } from "../../records";
import { applyBikePose } from "../bikes/bikeParts";
import type { BikeParts } from "../bikes/bikeRecords";
import { BikeLod } from "../bikes/cache/bikeLod";
import { OwnBike } from "../bikes/cache/ownBike";
import type { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import { bikeModelFiles } from "../bikes/models/bikeModelFiles";
import { bodyMaterial, shapeBody } from "../body/bodyMaterial";
import type { RiderBodyModels } from "../body/riderBodyModel";
import { buildClassicBike, ClassicBike } from "../figure/classicParts";
import { Outfit, soleOf } from "../gear/outfit";
import { kitLook } from "../kitColors";
import { ownPattern, type RiderLook } from "../looks";
import { pickGlasses, pickPattern, pickSlim, pickStubble } from "../namePicks";
import type { RiderFit } from "../rig/fitRider";
import { setPedals } from "../rig/pedals";
import { type PoseTargets, stillTargets } from "../rig/poseTargets";
import { riderFit, riderFitOn } from "../rig/riderFits";
import { RiderRig } from "../rig/riderRig";
import type { RidingPose } from "./ridingMotion";

export interface BodyFigureOptions {
  name: string;
  figure: RiderFigure;
  hair: number;
  hairStyle?: string | undefined;
  size: number;
  bikeType: BikeType;
  isOwn: boolean;
  ghost: Material | undefined;
}

type Bike = BikeLod | OwnBike | ClassicBike;

interface BodyParts {
  /** Frees all other parts. */
  owned: Disposer;
  mesh: Object3D;
  rig: RiderRig;
  outfit: Outfit;
  fit: RiderFit;
  bike: Bike;
}

/** A rider with a real body on a bike, or on the classic one when that can't be built. */
export class BodyFigure {
  readonly mesh: Object3D;
  readonly #owned: Disposer;
  readonly #rig: RiderRig;
  readonly #outfit: Outfit;
  readonly #bike: Bike;
  readonly #fit: RiderFit;
  readonly #targets: PoseTargets;
  readonly #hand = new Vector3();
  readonly #palm = new Vector3();
  readonly #wristR = new Vector3();
  readonly #bikePose = { crank: 0, wheel: 0, steer: 0 };
  readonly #hasDrops: boolean;
  #castsBikeShadow = false;

  private constructor({ owned, mesh, rig, outfit, fit, bike }: BodyParts) {
    this.mesh = mesh;
    this.#owned = owned;
    this.#rig = rig;
    this.#outfit = outfit;
    this.#fit = fit;
    this.#bike = bike;
    this.#hasDrops = fit.holds.drops !== fit.holds.hoods;
    rig.seat = fit.seat;
    this.#targets = stillTargets({ hip: fit.stand.clone(), seat: fit.sit.clone(), hand: this.#hand, palm: this.#palm });
  }

  static *steps(
    look: RiderLook,
    bodies: RiderBodyModels,
    bikes: BikeBuildCache,
    options: BodyFigureOptions,
  ): Steps<BodyFigure> {
    const owned = new Disposer();
    let made: BodyFigure | undefined;
    try {
      return (made = new BodyFigure(yield* buildParts(owned, look, bodies, bikes, options)));
    } finally {
      if (!made) owned.dispose();
    }
  }

  get wheelRadius(): number {
    return this.#bike.active.anchors.wheelRadius;
  }

  get bikeLevel(): BikeLevel | undefined {
    return this.#bike.level;
  }

  setBikeLevel(level: BikeLevel): boolean {
    if (!this.#bike.show(level)) return false;
    this.#rig.useFarBody(level === "far");
    this.setBikeShadow(this.#castsBikeShadow);
    // The new bike is posed at once: somebody far away isn't posed in every frame.
    const { active } = this.#bike;
    applyBikePose(active, this.#bikePose);
    active.pedalL.rotation.x = this.#targets.footL - this.#bikePose.crank;
    active.pedalR.rotation.x = this.#targets.footR - this.#bikePose.crank;
    return true;
  }

  setBikeShadow(isCast: boolean): void {
    if (!this.#bike.level) return;
    this.#castsBikeShadow = isCast;
    for (const part of this.#bike.active.root.children) part.castShadow = isCast;
  }

  /** Lets the rider's glasses show the sky. */
  reflect(environment: Texture | null, daylight: number): void {
    const { lens } = this.#outfit;
    if (!lens) return;
    lens.envMap = environment;
    // With more of the sky in it, glass would be as light as skin, and the face without eyes.
    lens.envMapIntensity = 0.22 * clamp(daylight, 0.15, 1);
  }

  pose({
    crankRad,
    wheelRad,
    steerRad,
    stand,
    swayRad,
    rockRad,
    effort,
    drops,
    tuck,
    speedMs,
    breath,
    headYaw,
    headPitch,
  }: RidingPose): void {
    const targets = this.#targets;
    const fit = this.#fit;
    const { torso, wrists, holds } = fit;
    const bike = this.#bike.active;
    const bikePose = this.#bikePose;
    bikePose.crank = crankRad;
    bikePose.wheel = wheelRad;
    bikePose.steer = steerRad;
    applyBikePose(bike, bikePose);
    setPedals(targets, fit.pedals, crankRad);
    bike.pedalL.rotation.x = targets.footL - crankRad;
    bike.pedalR.rotation.x = targets.footR - crankRad;

    const low = this.#hasDrops ? drops : 0;
    const crouch = this.#hasDrops ? tuck : 0;
    targets.wrist.copy(wrists.hoods);
    this.#hand.copy(holds.hoods.hand);
    this.#palm.copy(holds.hoods.palm);
    if (low > 0) this.#reachFor("drops", low);
    if (crouch > 0) this.#reachFor("tuck", crouch);
    targets.wristR = undefined;
    if (Math.abs(steerRad) > 0.0001 && !bike.root.userData.fixedBar) {
      this.#wristR.copy(targets.wrist).x *= -1;
      this.#steer(targets.wrist, steerRad);
      this.#steer(this.#wristR, steerRad);
      targets.wristR = this.#wristR;
    }

    const seated = torso.hoods + (torso.drops - torso.hoods) * low;
    const crouched = seated + (torso.tuck - seated) * crouch;
    this.#rig.torsoAngle = crouched + (torso.stand - crouched) * stand;
    targets.seat!.copy(fit.sit).z += 0.05 * crouch;
    // The hips of a rider who stands stay above the road while the bike rocks below them.
    targets.hip.x = 0.8 * Math.sin(rockRad) * fit.stand.y;
    targets.stand = stand;
    targets.sway = swayRad;
    targets.breath = breath;
    targets.headYaw = headYaw;
    targets.headPitch = headPitch;
    const { tail } = this.#outfit;
    if (tail) {
      tail.rotation.x =
        0.15 +
        0.85 * this.#rig.torsoAngle +
        0.12 * Math.min(1, speedMs / 12) +
        0.04 * Math.abs(Math.cos(crankRad)) * (0.3 + stand);
      tail.rotation.z = 0.09 * Math.sin(crankRad + 0.6) * (0.3 + effort) - 2.2 * swayRad;
    }
    this.#rig.pose(targets);
  }

  /** Takes a wrist along with the bar. */
  #steer(wrist: Vector3, angle: number): void {
    const { origin, dir } = this.#bike.active.anchors.steerAxis;
    wrist.sub(origin).applyAxisAngle(dir, angle).add(origin);
  }

  #reachFor(hold: "drops" | "tuck", share: number): void {
    const { wrists, holds } = this.#fit;
    this.#targets.wrist.lerp(wrists[hold], share);
    this.#hand.lerp(holds[hold].hand, share);
    this.#palm.lerp(holds[hold].palm, share);
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

function* buildParts(
  owned: Disposer,
  look: RiderLook,
  bodies: RiderBodyModels,
  bikes: BikeBuildCache,
  { name, figure, hair, hairStyle, size, bikeType, isOwn, ghost }: BodyFigureOptions,
): Steps<BodyParts> {
  const mesh = new Object3D();
  const model = figure === "w" ? (bodies.female ?? bodies) : bodies;
  const pattern = ownPattern(look);
  const person = {
    name,
    isOwn: pattern !== undefined,
    isFemale: figure === "w",
    stubble: pattern ? 0 : pickStubble(name),
  };
  const kit = kitLook(look, { hair, pattern: pattern ?? pickPattern(name) });
  const skin = ghost ?? owned.own(bodyMaterial(model, look, kit, person));
  const rig = owned.own(
    new RiderRig(model, {
      material: skin,
      isFine: isOwn,
      isSlim: !pattern && pickSlim(name),
      isGhost: ghost !== undefined,
    }),
  );
  if (!ghost) shapeBody(rig.mesh, model, look, person);
  rig.setScale(size);
  const sole = (rig.sole = soleOf(isOwn));
  yield;
  const outfit = owned.own(
    new Outfit(rig, model, kit, {
      figure,
      isOwn,
      ghost,
      hasGlasses: pattern !== undefined || pickGlasses(name),
      hair: hairStyle,
    }),
  );
  mesh.add(rig.object);
  yield;
  const haunt = ({ root }: BikeParts) => {
    if (ghost) for (const part of root.children) Object.assign(part, { material: ghost, renderOrder: 5 });
  };
  const mount = function* (): Steps<{ fit: RiderFit; bike: Bike }> {
    const type = bikeModelFiles.hasBikeModel(bikeType) ? bikeType : "road";
    const fit = riderFit(model, size, type, sole);
    if (!fit) throw new Error(`Nobody can sit on ${type}.`);
    yield;
    const wish = { color: look.frame, accent: look.accent, saddleHeight: fit.saddleHeight, type };
    return {
      fit,
      bike: isOwn
        ? yield* OwnBike.steps(wish, mesh)
        : new BikeLod(bikes, wish, mesh, haunt, ghost ? ["low"] : undefined),
    };
  };
  const mountClassic = () => {
    const fit = riderFitOn(model, size, "classic", sole, buildClassicBike);
    if (!fit) throw new Error("Nobody can sit on the classic bike.");
    const bike = new ClassicBike(look, fit.saddleHeight, mesh);
    haunt(bike.active);
    return { fit, bike };
  };
  const { fit, bike } = (yield* attempt(mount)) ?? mountClassic();
  owned.own(bike);
  return { owned, mesh, rig, outfit, fit, bike };
}

function* attempt<T>(make: () => Steps<T>): Steps<T | undefined> {
  try {
    return yield* make();
  } catch (error) {
    console.error("A rider takes a classic bike.", error);
    return undefined;
  }
}
