import { ShaderChunk } from "three";

const includes = /^[ \t]*#include <(\w+)>/gm;

/**
 * Edits the text of a shader by the pieces that stand in it. A place is any such piece, also inside the chunks that it
 * includes. One that is missing throws: a new release of three.js must not switch off a change in silence.
 */
export class ShaderText {
  #text: string;
  /** Chunks that were changed for this text alone. Their includes stay in the text, as places for others. */
  readonly #ownChunks = new Map<string, string>();
  readonly #declared = new Set<string>();

  constructor(text: string) {
    this.#text = text;
  }

  get text(): string {
    return this.#text.replace(includes, (line, name: string) => this.#ownChunks.get(name) ?? line);
  }

  set text(text: string) {
    this.#text = text;
    this.#ownChunks.clear();
  }

  /** Adds uniforms, varyings or functions in front of `main`: each text once, however many patches need it. */
  declare(code: string): void {
    if (this.#declared.has(code)) return;
    this.before("void main() {", code);
    this.#declared.add(code);
  }

  before(place: string, code: string): void {
    this.#change(this.#homeOf(place), place, `${code}\n${place}`);
  }

  /** What several patches add after one place stands in the order in which they came. */
  after(place: string, code: string): void {
    const home = this.#homeOf(place);
    const end = `// end of what follows ${place.replace(/\s+/g, "_")}`;
    if (!this.#read(home).includes(end)) this.#change(home, place, `${place}\n${end}\n`);
    this.#change(home, end, `${code}\n${end}`);
  }

  /** Replaces a piece wherever it stands, or a whole step such as `#include <map_fragment>`. */
  replace(old: string, code: string): void {
    const [, step] = /^#include <(\w+)>$/.exec(old) ?? [];
    const homes = this.#homesOf(old);
    if (homes.length === 0) throw new Error(`there is no "${old}"`);
    if (!step) {
      for (const home of homes) this.#change(home, old, code);
    } else {
      if (this.#ownChunks.has(step)) throw new Error(`"${old}" was changed before`);
      this.#ownChunks.set(step, code);
    }
  }

  /** Changes only what stands from one piece up to the next `end`, which stays out. */
  within(start: string, end: string, edit: (part: ShaderText) => void): void {
    const home = this.#homeOf(start);
    const text = this.#read(home);
    const from = text.indexOf(start);
    const to = text.indexOf(end, from + start.length);
    if (to < 0) throw new Error(`there is no "${end}" after "${start}"`);
    const part = new ShaderText(text.slice(from, to));
    edit(part);
    this.#write(home, text.slice(0, from) + part.text + text.slice(to));
  }

  /**
   * Finds the one text that contains a place: the shader's own or a chunk. Throws if the place is missing, or stands
   * several times in one text or in several.
   */
  #homeOf(place: string): string {
    const homes = this.#homesOf(place);
    if (homes.length === 0) throw new Error(`there is no "${place}"`);
    const text = this.#read(homes[0]);
    if (homes.length > 1 || text.indexOf(place) !== text.lastIndexOf(place))
      throw new Error(`"${place}" stands in several places`);
    return homes[0];
  }

  /** Lists the texts that contain a place: "" for the shader's own, and the names of chunks. */
  #homesOf(place: string): string[] {
    const isStep = place.startsWith("#include");
    const chunks = isStep ? [] : Array.from(this.#text.matchAll(includes), ([, name]) => name);
    return ["", ...chunks].filter((home) => this.#read(home).includes(place));
  }

  #read(home: string): string {
    return home === "" ? this.#text : (this.#ownChunks.get(home) ?? ShaderChunk[home as keyof typeof ShaderChunk]);
  }

  #change(home: string, old: string, code: string): void {
    this.#write(
      home,
      this.#read(home).replaceAll(old, () => code),
    );
  }

  #write(home: string, text: string): void {
    if (home === "") this.#text = text;
    else this.#ownChunks.set(home, text);
  }
}
