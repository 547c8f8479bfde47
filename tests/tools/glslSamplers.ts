/** One texture input of a program, as `getActiveUniform` tells it. */
export interface Sampler {
  name: string;
  size: number;
  type: number;
}

/** The type numbers of WebGL2: Node has no context to read them from. */
const samplerTypes: Record<string, number> = {
  sampler2D: 0x8b5e,
  sampler3D: 0x8b5f,
  samplerCube: 0x8b60,
  sampler2DArray: 0x8dc1,
  sampler2DShadow: 0x8b62,
  samplerCubeShadow: 0x8dc5,
  sampler2DArrayShadow: 0x8dc4,
  isampler2D: 0x8dca,
  isampler3D: 0x8dcb,
  isamplerCube: 0x8dcc,
  isampler2DArray: 0x8dcf,
  usampler2D: 0x8dd2,
  usampler3D: 0x8dd3,
  usamplerCube: 0x8dd4,
  usampler2DArray: 0x8dd7,
};

export const isSampler = (type: number): boolean => Object.values(samplerTypes).includes(type);

/**
 * Finds the samplers that a driver would report as active for one program: declared and read in the code that its
 * `#if`s leave.
 */
export function activeSamplers(shaderTexts: readonly string[]): Sampler[] {
  const samplers = new Map<string, Sampler>();
  for (const text of shaderTexts.map(preprocess)) {
    for (const [, kind, name, size] of text.matchAll(
      /\buniform\s+(?:(?:low|medium|high)p\s+)?([iu]?sampler\w+)\s+(\w+)\s*(?:\[\s*(\d+)\s*\])?/g,
    )) {
      const isRead = text.match(new RegExp(`\\b${name}\\b`, "g"))!.length > 1;
      if (isRead)
        samplers.set(name, { name: size ? `${name}[0]` : name, size: Number(size ?? 1), type: samplerTypes[kind] });
    }
  }
  return [...samplers.values()];
}

/**
 * Removes the code that `#if`s switch off. Macros are not expanded: their texts stay, so that what they read counts as
 * read.
 */
function preprocess(text: string): string {
  const macros = new Map<string, string>();
  const kept: string[] = [];
  const blocks: { on: boolean; done: boolean }[] = [];
  const isOn = () => blocks.every((block) => block.on);
  const enter = (on: boolean) => {
    blocks.push({ on, done: on });
  };
  const turn = (on: boolean) => {
    const block = blocks[blocks.length - 1];
    block.on = on && !block.done;
    block.done ||= on;
  };
  for (const line of text.replace(/\/\*[^]*?\*\/|\/\/.*/g, "").split("\n")) {
    const [, word, rest = ""] = /^\s*#\s*(\w+)\s*(.*)/.exec(line) ?? [];
    if (word === "if") enter(isOn() && holds(rest, macros));
    else if (word === "ifdef") enter(macros.has(rest.trim()));
    else if (word === "ifndef") enter(!macros.has(rest.trim()));
    else if (word === "elif") turn(holds(rest, macros));
    else if (word === "else") turn(true);
    else if (word === "endif") blocks.pop();
    else if (isOn()) {
      const [, name, value] = /^(\w+)\s*(.*)/.exec(rest) ?? [];
      if (word === "define") macros.set(name, value);
      if (word === "undef") macros.delete(name);
      kept.push(word ? (value ?? "") : line);
    }
  }
  return kept.join("\n");
}

function holds(condition: string, macros: Map<string, string>): boolean {
  const valueOf = (name: string): string => {
    const value = macros.get(name) ?? "0";
    return /^\w+$/.test(value) && macros.has(value) ? valueOf(value) : value || "0";
  };
  const formula = condition
    .replace(/\bdefined\s*(?:\(\s*(\w+)\s*\)|(\w+))/g, (_, inside, alone) => (macros.has(inside ?? alone) ? "1" : "0"))
    .replace(/\b[a-z_]\w*/gi, valueOf);
  // oxlint-disable-next-line typescript/no-implied-eval -- only numbers and operators are left in it
  return Boolean(new Function(`return ${formula}`)());
}
