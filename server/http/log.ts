export type Log = (line: string) => void;

/** Names a fault and where it happened, in one line. Its message stays out: it may quote what a rider has sent. */
export function describeFault(fault: unknown): string {
  if (!(fault instanceof Error)) return `a thrown ${typeof fault}`;
  const code = "code" in fault ? ` ${String(fault.code)}` : "";
  const places = (fault.stack ?? "")
    .replace(fault.message, "")
    .split("\n")
    .filter((line) => /^ +at /.test(line));
  return `${fault.name}${code} ${places
    .slice(0, 4)
    .map((line) => line.trim())
    .join(" ")}`;
}
