import { existsSync, readdirSync, readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { englishTexts } from "./english";

const entries = Object.entries(englishTexts);
const placeholders = (text: string) => (text.match(/\{\w+\}/g) ?? []).toSorted();

it("keeps the placeholders of every text", () => {
  const different = entries.filter(([german, english]) => String(placeholders(german)) !== String(placeholders(english)));
  expect(different).toEqual([]);
});

it("has plain quotes and no blank ends in English", () => {
  expect(entries.filter(([, english]) => /[„“”]/.test(english) || english !== english.trim() || english === "")).toEqual([]);
});

it("holds no text that nobody shows any more", () => {
  // Most texts stand in tables of constants, so any mention in quotes counts.
  const program = ["src", "desktop"].flatMap(sourceFiles).map((file) => readFileSync(file, "utf8")).join("\n");
  const shown = (text: string) => ['"', "'", "`"].some((quote) => program.includes(quote + text + quote));
  expect(entries.map(([german]) => german).filter((german) => !shown(german))).toEqual([]);
});

function sourceFiles(folder: string): string[] {
  return existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: "utf8" })
    .map((file) => `${folder}/${file.replaceAll("\\", "/")}`)
    .filter((file) => /\.tsx?$/.test(file) && !/\.(test|bench|pictures)\.|^src\/i18n\/english\//.test(file)) : [];
}
