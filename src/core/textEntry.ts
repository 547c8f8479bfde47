/** Whether keys pressed there belong to what is edited. A range slider leaves them to the controllers. */
export function isTextEntry(target: EventTarget | null): boolean {
  const { tagName, type, isContentEditable } = (target ?? {}) as Partial<HTMLInputElement>;
  return (tagName === "INPUT" && type !== "range") || tagName === "TEXTAREA" || isContentEditable === true;
}
