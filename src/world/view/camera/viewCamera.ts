import { PerspectiveCamera, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { CameraMode, RiderSnapshot, RoutePoint, Span, WorldFrameState, WorldLayout } from "../../records";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { isWithin } from "../../routes/routePath";
import { unmirroredLayer } from "../../shaders/mirrors";
import type { CameraInput, CameraWorld } from "./cameraRecords";
import { CameraRig } from "./cameraRig";
import { PictureShift } from "./pictureShift";

/** Stretches of the route that are paved with old, uneven stones. */
const oldTowns = ({ def, route }: WorldLayout): Span[] =>
  (def.city?.rows ?? [])
    .filter(({ style }) => style === "altstadt")
    .map(({ from, to }) => [from * route.length, to * route.length]);

/** The camera of a ride, moved by its rig. */
export class ViewCamera extends PerspectiveCamera {
  /** Whether the rider isn't drawn, since they would stand in the way. */
  hideSelf = false;
  readonly shift = new PictureShift();
  readonly #rig = new CameraRig();
  readonly #stones: readonly Span[];
  readonly #target = new Vector3();
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
  #isPlaced = false;
  #kick = 0;
  readonly #input: CameraInput;

  constructor(
    private readonly layout: WorldLayout,
    private readonly around: CameraWorld,
  ) {
    super(62, 1, 0.3, 9000);
    this.layers.enable(unmirroredLayer);
    this.#stones = oldTowns(layout);
    this.#input = {
      dt: 0,
      time: 0,
      mode: "chase",
      route: layout.route,
      distM: 0,
      lateralM: 0,
      speedMs: 0,
      cadenceRpm: 0,
      powerW: 0,
      headingRad: 0,
      leanRad: 0,
      curveLeanRad: NaN,
      accelMs2: NaN,
      intro: 1,
      orbit: false,
      rough: 0,
      calm: false,
      aspect: 1,
      kick: 0,
    };
  }

  /** Looks along the road from behind a place, as long as nobody rides. */
  placeAt(distM: number): void {
    const { route } = this.layout;
    const from = route.pointAt(route.wrap(distM - 9));
    this.position.set(from.x, from.alt + 3.5, from.z);
    const to = route.pointAt(route.wrap(distM + 8));
    this.lookAt(to.x, to.alt + 1, to.z);
    this.updateMatrixWorld();
  }

  /** Widens the view for a moment. The strongest of several kicks in one frame counts. */
  kick(strength: number): void {
    if (Number.isFinite(strength)) this.#kick = Math.max(this.#kick, Math.min(1, strength));
  }

  follow(state: WorldFrameState, self: RiderSnapshot): void {
    const input = this.#input;
    const { time, dt, mode, intro, orbit, headingRad, calm, motion } = state;
    const route = self.path ?? this.layout.route;
    input.dt = dt;
    input.time = time;
    input.mode = mode;
    input.route = route;
    input.distM = route.wrap(self.distM);
    input.lateralM = self.lateralM;
    input.speedMs = self.speedMs;
    input.cadenceRpm = self.cadenceRpm;
    input.powerW = self.powerW;
    input.headingRad = headingRad;
    input.leanRad = self.leanRad ?? 0;
    input.curveLeanRad = self.curveLeanRad ?? NaN;
    input.accelMs2 = motion.accelMs2;
    input.intro = intro;
    input.orbit = orbit;
    input.rough = this.#roughness(self, input.distM);
    input.calm = calm;
    input.aspect = this.aspect;
    input.kick = this.#kick;
    this.#kick = 0;

    const { pos, look, roll, fov, hideSelf, cut } = this.#rig.update(input, this.around);
    this.hideSelf = hideSelf;
    this.position.set(pos.x, pos.y, pos.z);
    this.lookAt(this.#target.set(look.x, look.y, look.z));
    if (roll !== 0) this.rotateZ(roll);
    if (this.fov !== fov) {
      this.fov = fov;
      this.updateProjectionMatrix();
    }
    this.updateMatrixWorld();
    this.#showWhole(orbit ? "resting" : mode, cut || !this.#isPlaced);
    this.#isPlaced = true;
  }

  /**
   * Moves the picture until the whole rider is seen. Names over the riders, shadows and all else that asks where
   * something is seen follow it, since the camera's projection changes.
   */
  #showWhole(mode: CameraMode | "resting", isCut: boolean): void {
    const { aspect, shift } = this;
    const { route, distM, lateralM, dt } = this.#input;
    const at = route.pointAt(distM, this.#point);
    at.x -= at.dirZ * lateralM;
    at.z += at.dirX * lateralM;
    const view = mode === "tv" || mode === "side" ? "around" : mode === "resting" ? mode : "behind";
    shift.follow(this, mode === "ego" ? null : at, view, dt, isCut);
    if (this.view || Math.abs(shift.x) + Math.abs(shift.y) > 1e-4)
      this.setViewOffset(aspect, 1, -shift.x * aspect, -shift.y, aspect, 1);
  }

  /** Roughness of what the wheels run on, 0 to 1. */
  #roughness({ lateralM, path }: RiderSnapshot, distM: number): number {
    const beside = Math.abs(lateralM) - roadHalfWidthM;
    if (beside > 0) return clamp(0.6 + beside / 1.1, 0, 1);
    return !path && this.#stones.length > 0 && isWithin(this.#stones, distM) ? 0.3 : 0;
  }
}
