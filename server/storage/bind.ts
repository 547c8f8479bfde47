export type Bound = string | number | bigint | Uint8Array | null;

/**
 * The only way for values into a statement. The driver ends the whole process on a boolean or a lone object, cuts text at
 * a NUL character, keeps NaN as null and every number as a fraction ("5.0" in a text column): nothing of that gets past here.
 */
export function bindable(values: readonly Bound[]): Bound[] {
  return values.map((value: unknown) => {
    if (value === null || typeof value === "bigint" || value instanceof Uint8Array) return value;
    if (typeof value === "string" && !value.includes("\0")) return value;
    if (typeof value === "number" && Number.isFinite(value)) return Number.isSafeInteger(value) ? BigInt(value) : value;
    throw new TypeError(`The database can't keep this ${typeof value}.`);
  });
}
