/** What a text says, which anybody may have written. `otherwise` when there is none or it can't be read. Never throws. */
export function parseJson(text: string | null, otherwise: unknown = null): unknown {
  if (text === null) return otherwise;
  try {
    return JSON.parse(text);
  } catch {
    return otherwise;
  }
}
