import { textHash } from "../../core/random";
import { isPlainObject } from "../client/values";

/** One text for all equal JSON values, whatever the order of their members. */
export function canonicalJson(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(canonicalJson).join(",")}]`;
  if (!isPlainObject(value)) return JSON.stringify(value) ?? "null";
  const names = Object.keys(value).filter((name) => value[name] !== undefined).sort();
  return `{${names.map((name) => `${JSON.stringify(name)}:${canonicalJson(value[name])}`).join(",")}}`;
}

/** Its length and FNV-1a hash, short enough to remember. */
export function canonicalHash(value: unknown): string {
  const text = canonicalJson(value);
  return `${text.length.toString(36)}.${textHash(text).toString(16)}`;
}
