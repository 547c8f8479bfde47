import { clamp, finiteOr } from "./numbers";

/** Makes a sound value of whatever was stored. Without anything it gives the default. */
export type Field<T> = (stored?: unknown) => T;
/** Optional members count, too: one that is forgotten here would be lost whenever it is read. */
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
