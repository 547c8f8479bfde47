/** One finisher of a group ride: id, name, time in seconds, and 1 for those who started late. */
export type GroupResultRow = readonly [id: string, name: string, timeS: number, late: 0 | 1];

const longestName = 20;
/** Invisible characters. They can change how the text around them reads, for example its direction. */
const hidden = /[\p{Cc}\u200b-\u200f\u2028-\u202e\u2066-\u2069\ufeff]/gu;

/** A name that is safe to show to everybody. */
export function cleanRiderName(value: unknown): string {
  const name = typeof value === "string" ? value.replace(hidden, "").replace(/\s+/g, " ").trim() : "";
  return Array.from(name).slice(0, longestName).join("").trim() || "Rider";
}

/** Riders who started on time come before late ones, then the faster ones first. */
export const sortGroupResults = (rows: readonly GroupResultRow[]): GroupResultRow[] =>
  rows.toSorted((a, b) => a[3] - b[3] || a[2] - b[2] || a[1].localeCompare(b[1]) || a[0].localeCompare(b[0]));
