import { MeshStandardMaterial, ShaderChunk } from "three";
import { naming, shaderPatches } from "./shaderPatch";
import { ShaderText } from "./shaderText";

type ChunkName = keyof typeof ShaderChunk;
type Chunks = (name: ChunkName) => ShaderText;

export type InstallPatch<Options> = (options: Options) => () => void;

export interface ChunkPatch<Options> {
  edit: (chunk: Chunks, options: Options) => void;
  /** Options that show the patch in all its variants. */
  samples?: () => Options[];
}

/**
 * Defines a change of the texts that all shaders share, and gives the function that installs it and returns its undo.
 * Installed several times, it works once, with the newest options. Install before the first frame: a renderer keeps the
 * programs it has.
 */
export function chunkPatch<Options = void>(
  name: string,
  { edit, samples }: ChunkPatch<Options>,
): InstallPatch<Options> {
  const install: InstallPatch<Options> = (options) => {
    const patch = { install, edit: (chunk: Chunks) => naming(name, () => edit(chunk, options)) };
    writeChunks([...installed, patch]);
    return () => writeChunks(installed.filter((other) => other !== patch));
  };
  shaderPatches.push({
    name,
    *samples() {
      for (const options of samples?.() ?? [undefined as Options]) {
        const restore = install(options);
        try {
          yield new MeshStandardMaterial();
        } finally {
          restore();
        }
      }
    },
  });
  return install;
}

const originals = { ...ShaderChunk };
let installed: { install: InstallPatch<never>; edit: (chunk: Chunks) => void }[] = [];

/**
 * Always starts from the renderer's own texts: nothing piles up, a patch that fails changes nothing, and the last undo
 * leaves no trace.
 */
function writeChunks(patches: typeof installed): void {
  const texts = new Map<ChunkName, ShaderText>();
  const chunk = (name: ChunkName) => {
    const text = texts.get(name) ?? new ShaderText(originals[name]);
    texts.set(name, text);
    return text;
  };
  const newestOfEach = new Map(patches.map((patch) => [patch.install, patch]));
  for (const patch of newestOfEach.values()) patch.edit(chunk);
  Object.assign(ShaderChunk, originals, Object.fromEntries(Array.from(texts, ([name, { text }]) => [name, text])));
  installed = patches;
}
