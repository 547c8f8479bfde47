import { existsSync, readdirSync, readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { englishTexts } from "./english";
import { englishMeanings } from "./english/meanings";

const tables = import.meta.glob<Record<string, Record<string, string>>>(
  ["./english/*.ts", "!./english/{index,meanings}.ts"],
  { eager: true },
);
const meanings = Object.entries<Record<string, string>>(englishMeanings).flatMap(([german, byMeaning]) =>
  Object.entries(byMeaning).map(([meaning, english]) => ({ german, meaning, english })),
);
const entries = [...Object.entries(englishTexts), ...meanings.map(({ german, english }) => [german, english] as const)];
const placeholders = (text: string) => (text.match(/\{\w+\}/g) ?? []).toSorted();
// Source text of the whole program. Most texts stand in tables of constants, so any mention in quotes counts as use.
const program = ["src", "desktop"]
  .flatMap(sourceFiles)
  .map((file) => readFileSync(file, "utf8"))
  .join("\n");

it("keeps the placeholders of every text", () => {
  const different = entries.filter(
    ([german, english]) => String(placeholders(german)) !== String(placeholders(english)),
  );
  expect(different).toEqual([]);
});

it("has plain quotes and no blank ends in English", () => {
  expect(
    entries.filter(([, english]) => /[„“”]/.test(english) || english !== english.trim() || english === ""),
  ).toEqual([]);
});

it("gives no text two English forms: the other one needs a meaning that it is asked for by", () => {
  const all = Object.values(tables)
    .flatMap((module) => Object.values(module))
    .flatMap((table) => Object.entries(table));
  expect(all.length).toBeGreaterThan(Object.keys(englishTexts).length);
  expect(all.filter(([german, english]) => englishTexts[german as keyof typeof englishTexts] !== english)).toEqual([]);
});

it("holds no text that nobody shows any more", () => {
  const shown = (text: string) => ['"', "'", "`"].some((quote) => program.includes(quote + text + quote));
  expect(Object.keys(englishTexts).filter((german) => !shown(german))).toEqual([]);
  expect(meanings.filter(({ german, meaning }) => !program.includes(`translateAs("${german}", "${meaning}")`))).toEqual(
    [],
  );
});

function sourceFiles(folder: string): string[] {
  return existsSync(folder)
    ? readdirSync(folder, { recursive: true, encoding: "utf8" })
        .map((file) => `${folder}/${file.replaceAll("\\", "/")}`)
        .filter((file) => /\.tsx?$/.test(file) && !/\.(test|bench|pictures)\.|^src\/i18n\/english\//.test(file))
    : [];
}
