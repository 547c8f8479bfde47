/** Parses JSON that anybody may have written. Returns `otherwise` when there is none or it is broken; never throws. */
export function parseJson(text: string | null, otherwise: unknown = null): unknown {
  if (text === null) return otherwise;
  try {
    return JSON.parse(text);
  } catch {
    return otherwise;
  }
}

/** Parses JSON that must hold an object. Undefined for anything else; never throws. */
export function parseJsonObject(text: string | null): Record<string, unknown> | undefined {
  const value = parseJson(text);
  return typeof value === "object" && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : undefined;
}
