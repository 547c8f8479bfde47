import { DynamicDrawUsage, Group, InstancedMesh, type Material, Matrix4, Sphere, Vector3 } from "three";
import { Disposer } from "../../../../core/disposer";
import type { Steps } from "../../../../core/steps";
import type { CitySite } from "../../../records";
import { forInstances } from "../../materials/forInstances";
import { siteLocalPoint, trackOffsets } from "../../sites/railway";
import { buildTrainCar } from "./buildTrainCar";
import { carAlong, isCarShown, trainHeadAt, trainKinds, type TrainRun, trainRuns } from "./trainTimetable";

/** All cars of one shape, those on show first. */
interface Cars {
  mesh: InstancedMesh;
  shown: number;
}

interface Train {
  run: TrainRun;
  heads: Cars;
  middles: Cars;
}

const trackY = 0.02;

/** The trains beside the bridge's road. Where they are follows from the time alone. */
export class Trains {
  readonly group = new Group();
  readonly #owned = new Disposer();
  readonly #trains: Train[] = [];
  readonly #cars: Cars[] = [];
  readonly #matrix = new Matrix4();

  constructor(private readonly site: CitySite) {
    this.group.name = "city-zuege";
    this.group.userData.sight = null;
  }

  *build(seed: number, material: Material, isFull: boolean): Steps {
    const runs = trainRuns(seed, isFull);
    for (const [art, kind] of trainKinds.entries()) {
      const own = runs.filter((run) => run.art === art);
      if (own.length === 0) continue;
      const add = (name: string, isHead: boolean, count: number): Cars => {
        const mesh = this.#owned.own(
          new InstancedMesh(
            this.#owned.own(buildTrainCar(kind, isHead, isFull).geometrie(true)),
            forInstances(material),
            count,
          ),
        );
        mesh.instanceMatrix.setUsage(DynamicDrawUsage);
        const cars = {
          mesh: Object.assign(mesh, { name, castShadow: true, receiveShadow: true, boundingSphere: this.#reach() }),
          shown: 0,
        };
        this.group.add(mesh);
        this.#cars.push(cars);
        return cars;
      };
      const heads = add("zug-kopf", true, 2 * own.length);
      yield;
      const middles = add(
        "zug-wagen",
        false,
        own.reduce((sum, { wagen }) => sum + wagen - 2, 0),
      );
      for (const run of own) this.#trains.push({ run, heads, middles });
      yield;
    }
    this.update(0);
  }

  update(timeS: number): void {
    for (const cars of this.#cars) cars.shown = 0;
    for (const train of this.#trains) {
      const head = trainHeadAt(train.run, timeS);
      if (head !== null) this.#show(train, head);
    }
    for (const { mesh, shown } of this.#cars) {
      mesh.count = shown;
      mesh.visible = shown > 0;
      if (shown > 0) mesh.instanceMatrix.needsUpdate = true;
    }
  }

  dispose(): void {
    this.group.removeFromParent();
    this.#owned.dispose();
  }

  /**
   * Puts all cars of a train in their places. The matrix is written right here: numbers passed to another function for
   * each car would leave garbage in each frame.
   */
  #show({ run, heads, middles }: Train, head: number): void {
    const { x, z, alt, angle } = this.site;
    const { dir, gleis, wagen } = run;
    const right = trackOffsets[gleis];
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const { elements } = this.#matrix;
    for (let car = 0; car < wagen; car++) {
      const along = carAlong(run, head, car);
      if (!isCarShown(along)) continue;
      const isLast = car === wagen - 1;
      // The last car's nose looks back.
      const way = isLast ? -dir : dir;
      elements[0] = elements[10] = way * cos;
      elements[2] = way * sin;
      elements[8] = -way * sin;
      elements[12] = x + cos * along - sin * right;
      elements[13] = alt + trackY;
      elements[14] = z + sin * along + cos * right;
      const cars = car === 0 || isLast ? heads : middles;
      cars.mesh.setMatrixAt(cars.shown++, this.#matrix);
    }
  }

  /** A sphere around all that the tracks cover, so that nobody has to measure moving cars. */
  #reach(): Sphere {
    const [x, z] = siteLocalPoint(this.site, 100, 24);
    return new Sphere(new Vector3(x, this.site.alt, z), 520);
  }
}
