import { inSlices } from "../../../../core/inSlices";
import { loadModelFile } from "../../../files/models/modelFile";
import { peopleOnCard } from "../onCard";
import type { PedestrianStyle } from "../styles";
import { type BakedStyle, bakeStyle } from "./bakeStyle";
import type { BakeLevel } from "./personMesh";

/** Short enough for a frame of a ride in which somebody new appears. */
const sliceMs = 4;

const baked = new Map<string, Promise<BakedStyle | undefined>>();

/** Baked once, then shared by all crowds for good. Undefined when there is no such model. */
export function bakedStyle(style: PedestrianStyle, level: BakeLevel): Promise<BakedStyle | undefined> {
  const key = `${style.id} ${level}`;
  const known = baked.get(key);
  if (known) return known;
  const result = bake(style, level).catch(() => undefined);
  baked.set(key, result);
  return result;
}

async function bake(style: PedestrianStyle, level: BakeLevel): Promise<BakedStyle | undefined> {
  const { scene, animations } = await loadModelFile(style.file);
  const result = await inSlices(bakeStyle(style, level, scene, animations), undefined, undefined, sliceMs);
  if (!result) return undefined;
  peopleOnCard.keep(result.vat);
  if (result.map) peopleOnCard.keep(result.map);
  return result;
}
