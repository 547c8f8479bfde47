import type { LinearColour } from "../../../core/colour";
import type { FaceAtlas } from "./riderBodyModel";

type Fields = Readonly<Record<string, unknown>>;

const fieldsOf = (value: unknown): Fields | undefined =>
  typeof value === "object" && value !== null ? (value as Fields) : undefined;

function numbers<T extends readonly number[]>(value: unknown, count: T["length"]): T | undefined {
  return Array.isArray(value) && value.length === count && value.every(Number.isFinite)
    ? (value as unknown as T)
    : undefined;
}

/**
 * Reads what a model's file says about its skins. Undefined when the atlas or the standard skin can't be used; other
 * skins that can't are left out.
 */
export function readFaceAtlas(extras: unknown): FaceAtlas | undefined {
  const { atlas, haut } = fieldsOf(extras) ?? {};
  const { augen, wimpern, gesicht } = fieldsOf(atlas) ?? {};
  const { von, abbildung } = fieldsOf(gesicht) ?? {};
  const { standard, varianten } = fieldsOf(haut) ?? {};
  const [eye, lash, faceFrom] = [augen, wimpern, von].map((field) => numbers<FaceAtlas["atlas"]["eye"]>(field, 4));
  const [faceR0, faceR1] = (Array.isArray(abbildung) ? abbildung : [])
    .slice(0, 2)
    .map((row) => numbers<FaceAtlas["atlas"]["faceR0"]>(row, 3));
  if (!eye || !lash || !faceFrom || !faceR0 || !faceR1 || typeof standard !== "string") return undefined;

  const skins: FaceAtlas["skins"] = new Map(
    Object.entries(fieldsOf(varianten) ?? {}).flatMap(([name, variant]) => {
      const { mittel, datei } = fieldsOf(variant) ?? {};
      const mean = numbers<LinearColour>(mittel, 3);
      const isFile = typeof datei === "string" && /^rider_[\w-]+\.jpg$/.test(datei);
      return mean && (datei === null || isFile) ? [[name, { file: isFile ? datei : undefined, mean }]] : [];
    }),
  );
  return skins.has(standard) ? { atlas: { eye, lash, faceFrom, faceR0, faceR1 }, skins, standard } : undefined;
}
