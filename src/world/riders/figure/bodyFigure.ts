import { type Material, Object3D, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import type { BikeType, RiderFigure } from "../../../core/settings";
import type { BikeLevel } from "../../records";
import { applyBikePose } from "../bikes/bikeParts";
import type { BikeParts } from "../bikes/bikeRecords";
import { BikeLod } from "../bikes/cache/bikeLod";
import { OwnBike } from "../bikes/cache/ownBike";
import type { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import { bikeModelFiles } from "../bikes/models/bikeModelFiles";
import { bodyMaterial, shapeBody } from "../body/bodyMaterial";
import type { RiderBodyModels } from "../body/riderBodyModel";
import { Outfit, soleOf } from "../gear/outfit";
import { kitLook } from "../kitColors";
import { ownPattern, type RiderLook } from "../looks";
import { pickGlasses, pickPattern, pickSlim, pickStubble } from "../namePicks";
import type { RiderFit } from "../rig/fitRider";
import { setPedals } from "../rig/pedals";
import type { PoseTargets } from "../rig/poseTargets";
import { riderFit, riderFitOn } from "../rig/riderFits";
import { RiderRig } from "../rig/riderRig";
import { buildClassicBike, ClassicBike } from "./classicParts";
import type { SimplePose } from "./simplePose";

export interface BodyFigureOptions { name: string; figure: RiderFigure; hair: number; size: number; bikeType: BikeType; isOwn: boolean; ghost: Material | undefined }

type Bike = BikeLod | OwnBike | ClassicBike;

/** A rider with a real body on a bike, or on the classic one when that can't be built. */
export class BodyFigure {
  readonly mesh = new Object3D();
  readonly #owned = new Disposer();
  readonly #rig: RiderRig;
  readonly #outfit: Outfit;
  readonly #bike: Bike;
  readonly #fit: RiderFit;
  readonly #targets: PoseTargets;
  readonly #hand = new Vector3();
  readonly #palm = new Vector3();
  readonly #wristR = new Vector3();
  readonly #bikePose = { crank: 0, wheel: 0, steer: 0 };
  #castsBikeShadow = false;

  constructor(look: RiderLook, bodies: RiderBodyModels, bikes: BikeBuildCache, { name, figure, hair, size, bikeType, isOwn, ghost }: BodyFigureOptions) {
    const model = figure === "w" ? bodies.female ?? bodies : bodies;
    const pattern = ownPattern(look);
    const person = { name, isOwn: pattern !== undefined, isFemale: figure === "w", stubble: pattern ? 0 : pickStubble(name) };
    const kit = kitLook(look, { hair, pattern: pattern ?? pickPattern(name) });
    const skin = ghost ?? this.#owned.own(bodyMaterial(model, look, kit, person));
    const rig = this.#rig = this.#owned.own(new RiderRig(model, { material: skin, isFine: isOwn, isSlim: !pattern && pickSlim(name), isGhost: ghost !== undefined }));
    if (!ghost) shapeBody(rig.mesh, model, look, person);
    rig.setScale(size);
    const sole = rig.sole = soleOf(pattern !== undefined);
    this.#outfit = this.#owned.own(new Outfit(rig, model, kit, { figure, isOwn, ghost, hasGlasses: pattern !== undefined || pickGlasses(name) }));
    this.mesh.add(rig.object);
    const haunt = ({ root }: BikeParts) => {
      if (ghost) for (const part of root.children) Object.assign(part, { material: ghost, renderOrder: 5 });
    };
    const mount = (): { fit: RiderFit; bike: Bike } => {
      const type = bikeModelFiles.hasBikeModel(bikeType) ? bikeType : "road";
      const fit = riderFit(model, size, type, sole);
      if (!fit) throw new Error(`Nobody can sit on ${type}.`);
      const wish = { color: look.frame, accent: look.accent, saddleHeight: fit.saddleHeight, type };
      return { fit, bike: isOwn ? new OwnBike(wish, this.mesh) : new BikeLod(bikes, wish, this.mesh, haunt, ghost ? ["low"] : undefined) };
    };
    const mountClassic = () => {
      const fit = riderFitOn(model, size, "classic", sole, buildClassicBike);
      if (!fit) throw new Error("Nobody can sit on the classic bike.");
      const bike = new ClassicBike(look, fit.saddleHeight, this.mesh);
      haunt(bike.active);
      return { fit, bike };
    };
    const { fit, bike } = attempt(mount) ?? mountClassic();
    this.#bike = this.#owned.own(bike);
    this.#outfit.showNear(bike.level === "medium");
    this.#fit = fit;
    rig.seat = fit.seat;
    this.#targets = {
      hip: fit.stand.clone(), seat: fit.sit.clone(), wrist: new Vector3(), wristR: undefined, pedalL: new Vector3(), pedalR: new Vector3(), footL: 0, footR: 0,
      sway: 0, stand: 0, hand: this.#hand, palm: this.#palm,
    };
  }

  get wheelRadius(): number { return this.#bike.active.anchors.wheelRadius; }

  get bikeLevel(): BikeLevel | undefined { return this.#bike.level; }

  setBikeLevel(level: BikeLevel): boolean {
    if (!this.#bike.show(level)) return false;
    this.#rig.useFarBody(level === "far");
    this.#outfit.showNear(level === "medium");
    this.setBikeShadow(this.#castsBikeShadow);
    return true;
  }

  setBikeShadow(isCast: boolean): void {
    if (!this.#bike.level) return;
    this.#castsBikeShadow = isCast;
    for (const part of this.#bike.active.root.children) part.castShadow = isCast;
  }

  pose({ crankRad, wheelRad, steerRad, stand, swayRad, drops, tuck }: SimplePose): void {
    const targets = this.#targets;
    const { torso, wrists, holds, sit } = this.#fit;
    const { active: bike, active: { anchors } } = this.#bike;
    const bikePose = this.#bikePose;
    bikePose.crank = crankRad;
    bikePose.wheel = wheelRad;
    bikePose.steer = steerRad;
    applyBikePose(bike, bikePose);
    setPedals(targets, this.#fit.pedals, crankRad);
    bike.pedalL.rotation.x = targets.footL - crankRad;
    bike.pedalR.rotation.x = targets.footR - crankRad;
    targets.wrist.copy(wrists.hoods);
    this.#hand.copy(holds.hoods.hand);
    this.#palm.copy(holds.hoods.palm);
    if (drops > 0) this.#reachFor("drops", drops);
    if (tuck > 0) this.#reachFor("tuck", tuck);
    targets.wristR = undefined;
    if (Math.abs(steerRad) > 0.0001) {
      const { origin, dir } = anchors.steerAxis;
      this.#wristR.copy(targets.wrist).setX(-targets.wrist.x);
      for (const wrist of [targets.wrist, this.#wristR]) wrist.sub(origin).applyAxisAngle(dir, steerRad).add(origin);
      targets.wristR = this.#wristR;
    }
    const seated = torso.hoods + (torso.drops - torso.hoods) * drops;
    const low = seated + (torso.tuck - seated) * tuck;
    this.#rig.torsoAngle = low + (torso.stand - low) * stand;
    targets.seat!.copy(sit).z += 0.05 * tuck;
    targets.stand = stand;
    targets.sway = swayRad;
    this.#rig.pose(targets);
  }

  #reachFor(hold: "drops" | "tuck", share: number): void {
    const { wrists, holds } = this.#fit;
    this.#targets.wrist.lerp(wrists[hold], share);
    this.#hand.lerp(holds[hold].hand, share);
    this.#palm.lerp(holds[hold].palm, share);
  }

  dispose(): void { this.#owned.dispose(); }
}

function attempt<T>(make: () => T): T | undefined {
  try {
    return make();
  } catch (error) {
    console.error("A rider takes a classic bike.", error);
    return undefined;
  }
}
