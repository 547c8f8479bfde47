export type Bound = string | number | bigint | Uint8Array | null;

/**
 * Checks and converts all values for a statement. The driver would end the whole process on a boolean or a lone object,
 * cut text at a NUL character, keep NaN as null and every number as a fraction ("5.0" in a text column).
 */
export function bindable(values: readonly Bound[]): Bound[] {
  return values.map((value: unknown) => {
    if (value === null || typeof value === "bigint" || value instanceof Uint8Array) return value;
    if (typeof value === "string" && !value.includes("\0")) return value;
    if (typeof value === "number" && Number.isFinite(value)) return Number.isSafeInteger(value) ? BigInt(value) : value;
    throw new TypeError(`The database can't keep this ${typeof value}.`);
  });
}
