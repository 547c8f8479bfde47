import { Group, type InstancedMesh, Matrix4, Vector3 } from "three";
import type { SightData } from "../../landscape/buildSite";
import { AtlasMeshBuilder } from "../mesh/atlasMeshBuilder";
import { builderInstances, builderMesh, type DetailLevel } from "../mesh/atlasMeshes";
import { modernMaterials } from "../materials/modernMaterials";
import { type CableLine, CableLoop, ropeLine, wheelRadiusM } from "./cableLoop";
import { cablePylon, cableStation } from "./cableStations";
import { buildGondola } from "./gondola";
import { paint } from "./surfaces";

/** Metres of the line that a station covers. Within them, gondolas hang still. */
const stationM = 10;

export interface CableCarOptions {
  /** Metres between the stations' wheels. */
  laenge?: number;
  /** Metres from the east station to the pylon. */
  pylonAbstand?: number;
  /** How much higher the ground of the west station lies. */
  westY?: number;
  /** Speed in metres a second. */
  tempo?: number;
  gondeln?: number;
}

export const cableCar = (detail: DetailLevel, options?: CableCarOptions): CableCar => new CableCar(detail, options);

/** A cable car along x, with its east station towards +x. Heights count from the ground of that station. */
export class CableCar extends Group {
  readonly loop: CableLoop;
  readonly tempo: number;
  readonly stationX: number;
  /** All gondolas, in the order of the loop. */
  readonly gondeln: InstancedMesh;

  constructor(
    detail: DetailLevel,
    { laenge = 935, pylonAbstand = 120, westY = 0, tempo = 2.8, gondeln }: CableCarOptions = {},
  ) {
    super();
    this.name = `seilbahn-${detail}`;
    const isHigh = detail === "high";
    const line: CableLine = { lengthM: laenge, pylonM: pylonAbstand, westY };
    this.loop = new CableLoop(line, isHigh);
    this.tempo = tempo;
    this.stationX = laenge / 2 - stationM;

    const solid = new AtlasMeshBuilder(9000);
    cableStation(solid, laenge / 2, 0, 1, isHigh);
    cableStation(solid, -laenge / 2, westY, -1, isHigh);
    cablePylon(solid, laenge / 2 - pylonAbstand, isHigh);
    const count = gondeln ?? (isHigh ? Math.max(8, Math.round(this.loop.umlauf / 42)) : 16);
    this.gondeln = builderInstances(
      "seilbahn-gondeln",
      buildGondola(isHigh),
      Array.from({ length: count }, () => new Matrix4()),
      undefined,
      isHigh,
    )!;
    const lines = builderMesh(`seilbahn-seile-${detail}`, ropes(line, isHigh), modernMaterials().seil, false)!;
    for (const part of [lines, this.gondeln]) Object.assign(part.userData as SightData, { sight: null });
    this.add(builderMesh(this.name, solid)!, lines, this.gondeln);
    this.update(0);
    this.gondeln.computeBoundingSphere();
    // The sphere is only measured here: it also has to hold all places that gondolas reach along the ropes.
    this.gondeln.boundingSphere!.radius += this.loop.umlauf / count;
  }

  /** Moves the gondolas along. Between the stations, wind rocks them a little. */
  update(timeS: number): void {
    const { loop, gondeln, tempo, stationX } = this;
    for (let k = 0; k < gondeln.count; k++) {
      const place = loop.at(timeS * tempo + (k * loop.umlauf) / gondeln.count);
      const isOut = Math.abs(place[0]) <= stationX;
      turnX.makeRotationX(isOut ? 0.035 * Math.sin(0.9 * timeS + 1.7 * k) : 0);
      pose
        .makeRotationZ(isOut ? 0.02 * Math.sin(0.6 * timeS + k) : 0)
        .premultiply(turnX)
        .setPosition(at.fromArray(place));
      gondeln.setMatrixAt(k, pose);
    }
    gondeln.instanceMatrix.needsUpdate = true;
  }
}

const pose = new Matrix4();
const turnX = new Matrix4();
const at = new Vector3();

function ropes(line: CableLine, isHigh: boolean): AtlasMeshBuilder {
  const builder = new AtlasMeshBuilder(9200, 0);
  for (const z of [wheelRadiusM, -wheelRadiusM]) {
    const points = ropeLine(line, z, isHigh);
    for (let i = 1; i < points.length; i++) {
      if (isHigh) builder.tube(points[i - 1], points[i], 0.06, 4, 0x2c3034, paint);
      else builder.beam(points[i - 1], points[i], 0.1, 0.1, 0x2c3034, paint);
    }
  }
  return builder;
}
