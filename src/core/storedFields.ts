import { clamp, finiteOr } from "./numbers";

/** Turns whatever was stored into a valid value; the default when there is nothing. */
export type Field<T> = (stored?: unknown) => T;
/**
 * A field for every member of a record. Optional members are required here, too: a forgotten one would be lost whenever
 * the record is read.
 */
type Fields<T> = { [K in keyof T]-?: Field<T[K]> };

export const number =
  (normal: number, min: number, max: number): Field<number> =>
  (stored) =>
    clamp(finiteOr(stored, normal), min, max);
export const flag =
  (normal: boolean): Field<boolean> =>
  (stored) =>
    typeof stored === "boolean" ? stored : normal;
export const oneOf =
  <T extends string>(list: readonly T[], normal: T): Field<T> =>
  (stored) =>
    list.find((each) => each === stored) ?? normal;

export function record<T>(fields: Fields<T>): Field<T> {
  return (stored) => {
    const values = (typeof stored === "object" && stored !== null ? stored : {}) as Record<string, unknown>;
    return Object.fromEntries(
      Object.entries<Field<unknown>>(fields).map(([name, field]) => [name, field(values[name])]),
    ) as T;
  };
}
