import { BufferGeometry, type Object3D, Vector3 } from "three";
import { linearColour } from "../../../../core/colour";
import { clamp } from "../../../../core/numbers";
import { joinGeometries } from "../../../mesh/joinGeometries";
import { extractGeometry, materialOf, meshesBelow, tintOf } from "./modelPieces";

/** Geometries of a helmet, with the middle of the head at the origin. */
export interface LoadedHelmet {
  shell: BufferGeometry;
  visor: BufferGeometry;
  rest: BufferGeometry | undefined;
}

/** Reads a helmet from its model; undefined when shell or visor is missing. */
export function helmetPartMap(scene: Object3D): LoadedHelmet | undefined {
  const root = scene.getObjectByName("helm") ?? scene;
  root.updateWorldMatrix(true, true);
  const fromWorld = root.matrixWorld.clone().invert();
  const parts: Record<"schale" | "visier" | "rest", BufferGeometry[]> = { schale: [], visier: [], rest: [] };
  for (const mesh of meshesBelow(root)) {
    const material = materialOf(mesh);
    const name = material.name === "schale" || material.name === "visier" ? material.name : "rest";
    parts[name].push(
      extractGeometry(
        mesh.geometry,
        0,
        Infinity,
        fromWorld.clone().multiply(mesh.matrixWorld),
        name === "rest" ? tintOf(material) : undefined,
      ),
    );
  }
  const [shell, visor, rest] = [parts.schale, parts.visier, parts.rest].map((pieces) =>
    pieces.length > 0 ? joinGeometries(pieces) : undefined,
  );
  return shell && visor && { shell, visor, rest };
}

/** The helmet on somebody's head, in their colour. Both geometries belong to the caller. */
export function fittedHelmet(
  { shell, visor, rest }: LoadedHelmet,
  colour: number,
  head: Vector3,
  scale = new Vector3(1, 1, 1),
): { shell: BufferGeometry; visor: BufferGeometry } {
  const painted = coloured(shell, () => linearColour(colour));
  const whole = rest ? joinGeometries([painted, rest]) : painted;
  if (!whole) throw new Error("Helmmodell: Verschmelzen fehlgeschlagen");
  visor.computeBoundingBox();
  const { min, max } = visor.boundingBox!;
  const glass = coloured(visor, (y) => {
    // Darker towards the brow.
    const grey = 0.16 - 0.12 * clamp((y - min.y) / Math.max(0.0001, max.y - min.y), 0, 1);
    return [grey, grey, grey];
  });
  for (const geometry of [whole, glass]) {
    geometry.scale(scale.x, scale.y, scale.z).translate(head.x, head.y, head.z);
    geometry.computeBoundingSphere();
  }
  return { shell: whole, visor: glass };
}

function coloured(geometry: BufferGeometry, colourAt: (y: number) => readonly number[]): BufferGeometry {
  const copy = geometry.clone();
  const { position, color } = copy.attributes;
  for (let i = 0; i < position.count; i++) color.setXYZ(i, ...(colourAt(position.getY(i)) as [number, number, number]));
  return copy;
}
