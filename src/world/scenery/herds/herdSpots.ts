import { type BufferGeometry, type InstancedMesh, Matrix4, Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import { hash3 } from "../../space/random";
import { animalClips, hasClips } from "../catalog/animalTraits";
import type { EggSink } from "../decor/eggSink";
import { type PlacedAnimal, placeMatrix } from "../placement/placed";
import { type AnimatedActor, makeAnimatedActor } from "./animatedActor";
import type { HerdKit } from "./herdKit";
import { onFirstRender } from "./onFirstRender";

interface HerdSpot {
  readonly animal: PlacedAnimal;
  /** Tells it from all others of its section. */
  readonly id: number;
  readonly mesh: InstancedMesh;
  readonly index: number;
  readonly place: Matrix4;
  /** Clip at whose beginning its still form stands; at rest without one. */
  readonly clip: string | undefined;
  awayM: number;
  isWanted: boolean;
  isLoading: boolean;
  actor?: AnimatedActor;
  /** Time at which it does something else. */
  nextS: number;
  /** Time at which its still form takes its place again. */
  leavesS: number;
}

const actorM = 55;
/** Metres from the camera beyond which an animal isn't woken any more: the rider rode on while its file was loading. */
const lateM = 1.15 * actorM;
const mostActors = 10;
const selectEveryS = 0.4;
/** Seconds for the change from one motion to the next. It is slow, as a neck has a long way up from the grass. */
const fadeS = 1.2;
/**
 * Radius and speed of the circles in which birds swim on the water, in metres and radians per second: those that set
 * out together stay together.
 */
const paddleM = 1.5;
const paddleSpeed = 0.12;
const size = new Vector3();
const hidden = new Matrix4().makeScale(0, 0, 0);
const byDistance = (one: HerdSpot, other: HerdSpot) => one.awayM - other.awayM;

/** The animals of one section. All stand there as a few meshes; those next to the rider's camera come alive. */
export class HerdSpots {
  readonly spots: HerdSpot[] = [];
  readonly #swimmers: HerdSpot[] = [];
  readonly #near: HerdSpot[] = [];
  readonly #awake: HerdSpot[] = [];
  #isOff = false;
  #lastS: number | undefined;
  #selectS = -Infinity;

  /** `eye` is the place of the ride's camera. Without it, all animals stand still. */
  constructor(
    private readonly kit: HerdKit,
    private readonly sink: Pick<EggSink, "group" | "animators" | "owned">,
    private readonly eye?: Readonly<Vector3>,
  ) {}

  /** Builds the meshes, with a pause after each animal and each mesh. */
  *build(animals: readonly PlacedAnimal[]): Steps {
    const {
      kit,
      sink: { group, animators, owned },
      eye,
    } = this;
    const herds = new Map<BufferGeometry, { animal: PlacedAnimal; clip?: string }[]>();
    for (const animal of animals) {
      const form = kit.stillForm(animal, hash3(Math.round(10 * animal.x), Math.round(10 * animal.z), 37));
      // The first of each kind takes a moment to make.
      yield;
      if (!form) continue;
      const herd = herds.get(form.geometry) ?? [];
      herds.set(form.geometry, herd);
      herd.push({ animal, clip: form.clip });
    }
    owned.defer(() => this.#dispose());
    for (const [geometry, herd] of herds) {
      const mesh = owned.own(kit.many(geometry, herd.length));
      for (const [i, { animal, clip }] of herd.entries()) {
        const place = placeMatrix(new Matrix4(), animal, group.position);
        mesh.setMatrixAt(i, place);
        this.spots.push({
          animal,
          id: this.spots.length,
          mesh,
          index: i,
          place,
          clip,
          awayM: Infinity,
          isWanted: false,
          isLoading: false,
          nextS: 0,
          leavesS: Infinity,
        });
      }
      mesh.computeBoundingSphere();
      mesh.boundingSphere!.radius += paddleM;
      mesh.computeBoundingBox();
      mesh.name = `animals-${herd[0].animal.name}`;
      mesh.castShadow = mesh.receiveShadow = true;
      mesh.matrixAutoUpdate = false;
      group.add(mesh);
      yield;
    }
    this.#swimmers.push(...this.spots.filter(({ animal }) => animal.swims));
    if (eye && this.spots.some(canMove)) animators.push((timeS) => this.#update(timeS, eye));
  }

  #update(timeS: number, eye: Readonly<Vector3>): void {
    const stepS = this.#lastS === undefined ? 0 : Math.min(0.1, Math.max(0, timeS - this.#lastS));
    this.#lastS = timeS;
    if (timeS >= this.#selectS || timeS < this.#selectS - 2 * selectEveryS) {
      this.#selectS = timeS + selectEveryS;
      this.#select(timeS, eye);
    }
    for (let i = 0; i < this.#swimmers.length; i++) this.#paddle(this.#swimmers[i], timeS);
    const awake = this.#awake;
    for (let i = awake.length - 1; i >= 0; i--) {
      const spot = awake[i];
      if (timeS >= spot.leavesS) {
        this.#sleep(spot);
        continue;
      }
      if (spot.isWanted && timeS >= spot.nextS) {
        spot.actor!.play(clipOf(spot, timeS), fadeS);
        spot.nextS = timeS + 4 + 8 * hash3(spot.id, Math.floor(timeS), 35);
      }
      spot.actor!.update(stepS);
    }
  }

  #paddle(spot: HerdSpot, timeS: number): void {
    const {
      animal: { x, y, z, yaw, scale },
      place,
      actor,
    } = spot;
    const { position: origin } = this.sink.group;
    const heading = yaw + paddleSpeed * timeS;
    place
      .makeRotationY(heading)
      .scale(size.setScalar(scale))
      .setPosition(
        x - paddleM * Math.cos(heading) - origin.x,
        y - origin.y,
        z + paddleM * Math.sin(heading) - origin.z,
      );
    if (!actor) return show(spot, place);
    actor.object.position.setFromMatrixPosition(place);
    actor.object.rotation.y = heading;
  }

  #select(timeS: number, eye: Readonly<Vector3>): void {
    const near = this.#near;
    near.length = 0;
    for (const spot of this.spots) {
      spot.awayM = Math.hypot(spot.animal.x - eye.x, spot.animal.z - eye.z);
      spot.isWanted = false;
      if (spot.awayM < actorM && canMove(spot)) near.push(spot);
    }
    near.sort(byDistance);
    for (let i = 0; i < near.length && i < mostActors; i++) near[i].isWanted = true;
    for (const spot of this.#awake) {
      if (spot.isWanted) {
        if (spot.leavesS < Infinity) spot.nextS = timeS;
        spot.leavesS = Infinity;
      } else if (spot.leavesS === Infinity) {
        spot.actor!.stand(spot.clip, fadeS);
        spot.leavesS = timeS + fadeS + 0.1;
      }
    }
    for (let i = 0; i < near.length && i < mostActors; i++)
      if (!near[i].actor && !near[i].isLoading) void this.#wake(near[i], eye);
  }

  async #wake(spot: HerdSpot, eye: Readonly<Vector3>): Promise<void> {
    const {
      animal,
      animal: { x, z, heightM, yaw },
    } = spot;
    spot.isLoading = true;
    const template = await this.kit.template(animal.name);
    spot.isLoading = false;
    if (
      !template ||
      this.#isOff ||
      spot.actor ||
      this.#awake.length >= mostActors ||
      Math.hypot(x - eye.x, z - eye.z) > lateM
    )
      return;
    const actor = makeAnimatedActor(
      template,
      this.kit.actorMaterial,
      heightM,
      hash3(Math.round(10 * x), Math.round(10 * z), 31),
    );
    actor.object.position.setFromMatrixPosition(spot.place);
    actor.object.rotation.y = yaw;
    // It takes over in the pose of its still form, and does something of its own a moment later.
    actor.stand(spot.clip, 0);
    actor.update(0);
    const nowS = this.#lastS ?? 0;
    spot.nextS = nowS + 1.5 * hash3(spot.id, 7, 33);
    spot.leavesS = Infinity;
    spot.actor = actor;
    this.#awake.push(spot);
    this.sink.group.add(actor.object);
    onFirstRender(actor.object, () => {
      if (spot.actor === actor) show(spot, hidden);
    });
  }

  #sleep(spot: HerdSpot): void {
    spot.actor?.dispose();
    spot.actor = undefined;
    show(spot, spot.place);
    this.#awake.splice(this.#awake.indexOf(spot), 1);
  }

  #dispose(): void {
    this.#isOff = true;
    for (const { actor } of this.#awake) actor?.dispose();
    this.#awake.length = 0;
  }
}

function show({ mesh, index }: HerdSpot, place: Matrix4): void {
  mesh.setMatrixAt(index, place);
  mesh.instanceMatrix.needsUpdate = true;
}

const canMove = ({ animal }: HerdSpot): boolean => hasClips(animal.name);

const onLand = ["Eat", "Eat", "Idle"] as const;
const onWater = ["Swim", "Idle", "Eat"] as const;

/** What an animal does next: on land, it mostly eats. */
function clipOf({ animal: { name, swims }, id }: HerdSpot, timeS: number): string {
  const clips = animalClips.get(name)!;
  const usual = (swims ? onWater : onLand).filter((clip) => clips.includes(clip));
  return usual.length > 0 ? usual[Math.floor(hash3(id, Math.floor(timeS), 29) * usual.length)] : clips[0];
}
