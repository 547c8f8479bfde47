import { bikeModelCredits } from "../../world/riders/bikeTypes";

export interface CreditEntry {
  title: string;
  author: string;
  license: string;
  licenseUrl: string;
  /** The page that the work comes from. */
  source: string;
  modified: boolean;
}

const creditLine = /^(.+?) von (.+?), CC-BY (\d\.\d), (https:\/\/\S+)( \(.+\))?$/;

/** Reads "Title von Author, CC-BY 4.0, https://example.org/bike (repainted)". The note tells that the work was changed. */
export function parseCredit(line: string): CreditEntry | undefined {
  const [, title, author, version, source, note] = creditLine.exec(line.trim()) ?? [];
  return title === undefined
    ? undefined
    : {
        title,
        author,
        license: `CC BY ${version}`,
        licenseUrl: `https://creativecommons.org/licenses/by/${version}/`,
        source,
        modified: note !== undefined,
      };
}

/** One entry for each source, since several files often come from the same page. */
export function collectCredits(traits: readonly { credit?: string }[], lines: readonly string[]): CreditEntry[] {
  const bySource = new Map<string, CreditEntry>();
  for (const line of [...traits.flatMap(({ credit }) => credit ?? []), ...lines]) {
    const entry = parseCredit(line);
    if (!entry) continue;
    const known = bySource.get(entry.source);
    bySource.set(entry.source, known ? { ...known, modified: known.modified || entry.modified } : entry);
  }
  return [...bySource.values()].toSorted((a, b) => a.title.localeCompare(b.title, "de"));
}

/**
 * Works by others that the program has to credit. Each area lists its own, such as `bikeModelCredits`; a new list is
 * added here.
 */
export const creditEntries: readonly CreditEntry[] = collectCredits([], bikeModelCredits);

export function creditSourceLabel(address: string): string {
  return URL.canParse(address) ? new URL(address).hostname.replace(/^www\./, "") : address;
}
