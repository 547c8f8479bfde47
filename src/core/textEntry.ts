/**
 * Whether keys pressed in this element edit it, instead of steering the program. A range slider doesn't count: it
 * leaves them to the program.
 */
export function isTextEntry(target: EventTarget | null): boolean {
  const { tagName, type, isContentEditable } = (target ?? {}) as Partial<HTMLInputElement>;
  return (tagName === "INPUT" && type !== "range") || tagName === "TEXTAREA" || isContentEditable === true;
}
