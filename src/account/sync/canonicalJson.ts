import { textHash } from "../../core/random";
import { isPlainObject } from "../client/values";

/**
 * Cache of the JSON texts of nested objects. These are never changed in place but replaced, so years of rides needn't
 * be serialised again after each small change.
 */
const written = new WeakMap<object, string>();

/** One text for all equal JSON values, whatever the order of their members. */
export function canonicalJson(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(innerJson).join(",")}]`;
  if (!isPlainObject(value)) return JSON.stringify(value) ?? "null";
  const names = Object.keys(value)
    .filter((name) => value[name] !== undefined)
    .sort();
  return `{${names.map((name) => `${JSON.stringify(name)}:${innerJson(value[name])}`).join(",")}}`;
}

function innerJson(value: unknown): string {
  if (!isPlainObject(value)) return canonicalJson(value);
  const text = written.get(value) ?? canonicalJson(value);
  written.set(value, text);
  return text;
}

/** Length and FNV-1a hash of a value's text, short enough to remember. */
export function canonicalHash(value: unknown): string {
  const text = canonicalJson(value);
  return `${text.length.toString(36)}.${textHash(text).toString(16)}`;
}
