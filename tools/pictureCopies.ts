import { basename, extname } from "node:path";
import sharp from "sharp";
import type { Plugin } from "vite";

const shares = [0.3, 0.6, 1];

/**
 * An import such as "radwelt.jpg?copies" gives a picture in several widths, as `srcset` lists them. Builds make them;
 * while developing, there are none.
 */
export function pictureCopies(): Plugin {
  let isBuild = false;
  return {
    name: "picture-copies",
    enforce: "pre",
    configResolved: ({ command }) => {
      isBuild = command === "build";
    },
    load: {
      filter: { id: /\?copies$/ },
      async handler(id) {
        if (!isBuild) return "export default ''";
        const file = id.slice(0, id.lastIndexOf("?"));
        const { width } = await sharp(file).metadata();
        const copies = await Promise.all(
          shares.map(async (share) => {
            const widthPx = Math.round(share * width);
            // More effort takes ten times as long, and saves 3 %.
            const source = await sharp(file).resize(widthPx).avif({ quality: 54, effort: 1 }).toBuffer();
            const reference = this.emitFile({
              type: "asset",
              name: `${basename(file, extname(file))}-${widthPx}.avif`,
              source,
            });
            return `\${import.meta.ROLLUP_FILE_URL_${reference}} ${widthPx}w`;
          }),
        );
        return `export default \`${copies.join(", ")}\`;`;
      },
    },
  };
}
