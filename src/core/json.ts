/** What a text says, which anybody may have written. `otherwise` when there is none or it can't be read. Never throws. */
export function parseJson(text: string | null, otherwise: unknown = null): unknown {
  if (text === null) return otherwise;
  try {
    return JSON.parse(text);
  } catch {
    return otherwise;
  }
}

/** The same for a text that must hold an object. */
export function parseJsonObject(text: string | null): Record<string, unknown> | undefined {
  const value = parseJson(text);
  return typeof value === "object" && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : undefined;
}
