import { readFile } from "node:fs/promises";
import type { SiteFile } from "./findFile";

/** What pages say about this installation, by name. An empty text means no. */
export type PageFacts = Readonly<Record<string, string>>;

const parts = /<!--# (if|unless) (\w+) -->([\s\S]*?)<!--# end \2 -->/g;
const escapes: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&#39;",
};

/**
 * Puts facts in the place of `{{name}}`, as text that no browser takes for markup, and leaves out the parts that don't
 * hold here.
 */
export function fillPage(page: string, facts: PageFacts): string {
  const choose = (text: string): string =>
    text.replace(parts, (_, word: string, name: string, part: string) =>
      Boolean(facts[name]) === (word === "if") ? choose(part) : "",
    );
  return choose(page).replace(/\{\{(\w+)\}\}/g, (_, name: string) =>
    (facts[name] ?? "").replace(/[&<>"']/g, (letter) => escapes[letter]),
  );
}

/** Returns the text of a page with its facts, or undefined for a file that is the same everywhere. */
export async function filledFile({ name, path }: SiteFile, facts: () => PageFacts): Promise<string | undefined> {
  if (name.startsWith("app/") || !/\.(html|txt|xml)$/.test(name)) return undefined;
  const text = await readFile(path, "utf8");
  return /\{\{|<!--#/.test(text) ? fillPage(text, facts()) : undefined;
}
