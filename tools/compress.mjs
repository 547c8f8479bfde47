// Puts compressed copies beside the files of a build, so that the service only has to pick one.
import { readdirSync } from "node:fs";
import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";

const text = /\.(css|html|js|json|svg|txt|webmanifest|xml)$/;
/** Models and skies shrink by a third and more, but a thorough search finds little beyond that. */
const others = /\.(glb|hdr)$/;
/** Files above this size stay as they are, unless they are text. */
const mostBytes = 1_000_000;

/** @param {string} folder */
export async function compressFiles(folder) {
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" }).filter(
    (name) => text.test(name) || others.test(name),
  );
  await Promise.all(
    files.map(async (name) => {
      const path = join(folder, name);
      const bytes = await readFile(path);
      const isText = text.test(name);
      if (!isText && bytes.length > mostBytes) return;
      const params = {
        [constants.BROTLI_PARAM_QUALITY]: isText ? 10 : 5,
        [constants.BROTLI_PARAM_SIZE_HINT]: bytes.length,
      };
      const copies = { br: await promisify(brotliCompress)(bytes, { params }), gz: await promisify(gzip)(bytes) };
      for (const [ending, copy] of Object.entries(copies))
        if (copy.length < 0.9 * bytes.length) await writeFile(`${path}.${ending}`, copy);
    }),
  );
}
