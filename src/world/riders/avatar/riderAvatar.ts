import { Group, type Texture } from "three";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { loadSettings } from "../../../core/settings";
import { type Steps, whole } from "../../../core/steps";
import type { AvatarOptions, AvatarPose, BikeLevel, RiderFigure } from "../../records";
import { sportyBikes } from "../bikeCatalog";
import type { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import type { RiderBodyModels } from "../body/riderBodyModel";
import { BlobShadow } from "../figure/blobShadow";
import { riderFillUniform } from "../figure/riderFill";
import { SimpleFigure } from "../figure/simpleFigure";
import { lookKey, ownPattern, type RiderLook } from "../looks";
import { ownHairColor, pickFigure, pickHairColor, pickSize } from "../namePicks";
import { BodyFigure } from "./bodyFigure";
import { RidingMotion } from "./ridingMotion";
import { stillPose } from "./stillPose";

/** What the riders of one world share. */
export interface RealRiders {
  bodies: RiderBodyModels;
  bikes: BikeBuildCache;
}

function personOf(look: RiderLook, { label, key, bikeType, figure }: AvatarOptions) {
  // Whether this is the look of one's own figure, which the ghost has too.
  const isMarked = ownPattern(look) !== undefined;
  const name = key ?? label ?? lookKey(look);
  const own = isMarked ? loadSettings() : undefined;
  return {
    isMarked,
    name,
    hair: isMarked ? ownHairColor : pickHairColor(name),
    bikeType: bikeType ?? own?.bikeType ?? "road",
    figure: figure ?? own?.riderFigure ?? pickFigure(name),
  };
}

function* bodySteps(look: RiderLook, options: AvatarOptions, real: RealRiders | undefined): Steps<BodyFigure | null> {
  if (!real) return null;
  const { ghost, size, hairStyle } = options;
  const { isMarked, ...person } = personOf(look, options);
  try {
    return yield* BodyFigure.steps(look, real.bodies, real.bikes, {
      ...person,
      hairStyle,
      size: size ?? (isMarked ? 1 : pickSize(person.name)),
      isOwn: isMarked && !ghost,
      ghost,
    });
  } catch (error) {
    console.error("A rider is drawn simply.", error);
    return null;
  }
}

export class RiderAvatar implements RiderFigure {
  /** Has the rider's place and heading. `tilt` inside it leans and climbs. */
  readonly root = new Group();
  readonly tilt = new Group();
  readonly #owned = new Disposer();
  readonly #figure: SimpleFigure | BodyFigure;
  readonly #blob: BlobShadow | undefined;
  readonly #motion: RidingMotion;
  readonly #isGhost: boolean;

  /** Without `real`, or when a real body can't be built, the figure is a simple one. */
  constructor(
    look: RiderLook,
    options: AvatarOptions,
    real?: RealRiders,
    body = whole(bodySteps(look, options, real)),
  ) {
    const { ghost, blob } = options;
    this.#isGhost = ghost !== undefined;
    const { name, figure, hair, bikeType, isMarked } = personOf(look, options);
    this.#figure = this.#owned.own(
      body ?? new SimpleFigure(look, figure, hair, sportyBikes.includes(bikeType) ? "road" : "classic", ghost),
    );
    this.tilt.add(this.#figure.mesh);
    this.tilt.rotation.order = "XZY";
    this.root.add(this.tilt);
    if (blob && !ghost) {
      this.#blob = this.#owned.own(new BlobShadow(blob, this.root));
      this.root.add(this.#blob.mesh);
      // Drawn after the shadow below it.
      this.tilt.renderOrder = 1;
    }
    this.#motion = new RidingMotion(name, !isMarked && !ghost);
    this.update(stillPose(), 0);
  }

  static *steps(look: RiderLook, options: AvatarOptions, real?: RealRiders): Steps<RiderAvatar> {
    return new RiderAvatar(look, options, real, yield* bodySteps(look, options, real));
  }

  update(ride: AvatarPose, stepS: number): void {
    const { root, tilt } = this;
    root.position.x = ride.x;
    root.position.y = ride.y;
    root.position.z = ride.z;
    root.rotation.y = ride.yaw;
    this.#motion.advance(ride, this.#figure, stepS);
    const { pose } = this.#motion;
    tilt.rotation.x = -ride.pitch;
    tilt.rotation.z = pose.rockRad - ride.lean;
    if (this.#blob) {
      this.#blob.mesh.rotation.x = tilt.rotation.x;
      this.#blob.place(tilt.rotation, this.bikeLevel === "low" || this.bikeLevel === "far");
    }
    this.#figure.pose(pose);
  }

  get #body(): BodyFigure | undefined {
    return this.#figure instanceof BodyFigure ? this.#figure : undefined;
  }
  get bikeLevel(): BikeLevel | undefined {
    return this.#body?.bikeLevel;
  }
  setBikeLevel(level: BikeLevel): boolean {
    return this.#body?.setBikeLevel(level) ?? false;
  }
  setBikeShadow(isCast: boolean): void {
    if (!this.#isGhost) this.#body?.setBikeShadow(isCast);
  }

  setBlobShadow(opacity: number): void {
    this.#blob?.show(opacity);
  }

  setBlobSun(x: number, z: number, lengthM: number): void {
    this.#blob?.setSun(x, z, lengthM);
  }

  /** Lights all riders, not only this one, and lets its glasses show the sky. */
  setEnvironment(environment: Texture | null, daylight: number): void {
    riderFillUniform.value.w = 0.36 * (1 - smoothStep(0.15, 0.6, daylight));
    this.#body?.reflect(environment, daylight);
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
