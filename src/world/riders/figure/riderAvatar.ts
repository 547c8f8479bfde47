import { Group, type Texture } from "three";
import { smoothStep } from "../../../core/easing";
import { clamp, finiteOr } from "../../../core/numbers";
import { loadSettings } from "../../../core/settings";
import { Disposer } from "../../../core/disposer";
import type { AvatarOptions, AvatarPose, BikeLevel, RiderFigure } from "../../records";
import { sportyBikes } from "../bikeCatalog";
import { lookKey, ownPattern, type RiderLook } from "../looks";
import { nameHash, ownHairColor, pickFigure, pickHairColor, pickSize } from "../namePicks";
import type { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import type { RiderBodyModels } from "../body/riderBodyModel";
import { BlobShadow } from "./blobShadow";
import { BodyFigure } from "./bodyFigure";
import { effortOf, standsUp } from "./pedalling";
import { riderFillUniform } from "./riderFill";
import { SimpleFigure } from "./simpleFigure";
import type { SimplePose } from "./simplePose";
import { stillPose } from "./stillPose";

/** What the riders of one world share. */
export interface RealRiders { bodies: RiderBodyModels; bikes: BikeBuildCache }

/** One cyclist in the world. */
export class RiderAvatar implements RiderFigure {
  /** Place and heading; what hangs in `tilt` leans and climbs. */
  readonly root = new Group();
  readonly tilt = new Group();
  readonly #owned = new Disposer();
  readonly #figure: SimpleFigure | BodyFigure;
  readonly #blob: BlobShadow | undefined;
  readonly #pose: SimplePose;
  readonly #isGhost: boolean;
  #isStanding = false;

  /** Without `real`, and when it can't be made, the figure is a simple one. */
  constructor(look: RiderLook, { ghost, label, blob, key, bikeType }: AvatarOptions, real?: RealRiders) {
    this.#isGhost = ghost !== undefined;
    const isOwn = ownPattern(look) !== undefined;
    const name = key ?? label ?? lookKey(look);
    const hair = isOwn ? ownHairColor : pickHairColor(name);
    const own = isOwn ? loadSettings() : undefined;
    const type = bikeType ?? own?.bikeType ?? "road";
    const figure = own?.riderFigure ?? pickFigure(name);
    const simple = () => new SimpleFigure(look, figure, hair, sportyBikes.includes(type) ? "road" : "classic", ghost);
    const made = () => {
      try {
        return real && new BodyFigure(look, real.bodies, real.bikes, { name, figure, hair, size: isOwn ? 1 : pickSize(name), bikeType: type, isOwn: isOwn && !ghost, ghost });
      } catch (error) {
        console.error("A rider is drawn simply.", error);
        return undefined;
      }
    };
    this.#figure = this.#owned.own(made() ?? simple());
    this.tilt.add(this.#figure.mesh);
    this.tilt.rotation.order = "XZY";
    this.root.add(this.tilt);
    if (blob && !ghost) {
      this.#blob = this.#owned.own(new BlobShadow(blob, this.root.rotation));
      this.tilt.add(this.#blob.mesh);
    }
    // A group of riders doesn't pedal in step.
    this.#pose = { crankRad: nameHash(name) % 6000 / 1000, steerRad: 0, stand: 0, effort: 0, swayRad: 0, drops: 0, tuck: 0, wheelRad: 0 };
    this.update(stillPose(), 0);
  }

  update(ride: AvatarPose, stepS: number): void {
    const { yaw, pitch, lean, barRad = 0, cadenceRpm, speedMs, powerW, crankRad, wheelRad, standing, drops = 0, tuck = 0 } = ride;
    const pose = this.#pose;
    const { position } = this.root;
    position.x = ride.x;
    position.y = ride.y;
    position.z = ride.z;
    this.root.rotation.y = yaw;
    this.#blob?.place();
    pose.crankRad = finiteOr(crankRad, pose.crankRad + cadenceRpm / 60 * 2 * Math.PI * stepS);
    pose.wheelRad = finiteOr(wheelRad, pose.wheelRad + speedMs / this.#figure.wheelRadius * stepS);

    pose.effort += (effortOf(finiteOr(powerW, 150), cadenceRpm) - pose.effort) * Math.min(1, 2 * stepS);
    this.#isStanding = standing ?? standsUp(this.#isStanding, finiteOr(powerW, 0), cadenceRpm);
    pose.stand += ((this.#isStanding ? 1 : 0) - pose.stand) * Math.min(1, 3 * stepS);
    const rock = 0.09 * pose.stand * Math.sin(pose.crankRad);
    this.tilt.rotation.x = -pitch;
    this.tilt.rotation.z = rock - lean;

    pose.swayRad = ((cadenceRpm > 5 ? 0.012 : 0) + 0.03 * pose.effort) * Math.sin(pose.crankRad) - 0.9 * rock;
    pose.steerRad = -barRad;
    pose.drops = clamp(drops, 0, 1) * (1 - pose.stand);
    pose.tuck = clamp(tuck, 0, 1) * (1 - pose.stand);
    this.#figure.pose(pose);
  }

  get #body(): BodyFigure | undefined { return this.#figure instanceof BodyFigure ? this.#figure : undefined; }
  get bikeLevel(): BikeLevel | undefined { return this.#body?.bikeLevel; }
  setBikeLevel(level: BikeLevel): boolean { return this.#body?.setBikeLevel(level) ?? false; }
  setBikeShadow(isCast: boolean): void { if (!this.#isGhost) this.#body?.setBikeShadow(isCast); }

  setBlobShadow(opacity: number): void { this.#blob?.show(opacity); }

  setBlobSun(x: number, z: number, lengthM: number): void { this.#blob?.setSun(x, z, lengthM); }

  /** Lights all riders, not only this one. */
  setEnvironment(_environment: Texture | null, daylight: number): void {
    riderFillUniform.value.w = 0.36 * (1 - smoothStep(0.15, 0.6, daylight));
  }

  dispose(): void { this.#owned.dispose(); }
}
