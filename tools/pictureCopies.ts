import { basename, extname } from "node:path";
import sharp from "sharp";
import type { Plugin } from "vite";

const shares = [0.3, 0.6, 1];

/** An import such as "radwelt.jpg?copies" gives a picture in several widths, as `srcset` lists them. Builds make them; while developing, there are none. */
export function pictureCopies(): Plugin {
  let isBuild = false;
  return {
    name: "picture-copies",
    enforce: "pre",
    configResolved: ({ command }) => { isBuild = command === "build"; },
    load: {
      filter: { id: /\?copies$/ },
      async handler(id) {
        if (!isBuild) return "export default ''";
        const file = id.slice(0, id.lastIndexOf("?"));
        const { width, format } = await sharp(file).metadata();
        const copies = await Promise.all(shares.map(async (share) => {
          const widthPx = Math.round(share * width);
          // Nothing is won by packing the same once more.
          if (share === 1 && format === "webp") return `\${whole} ${widthPx}w`;
          const source = await sharp(file).resize(widthPx).webp({ quality: 73, effort: 6 }).toBuffer();
          const reference = this.emitFile({ type: "asset", name: `${basename(file, extname(file))}-${widthPx}.webp`, source });
          return `\${import.meta.ROLLUP_FILE_URL_${reference}} ${widthPx}w`;
        }));
        return `import whole from ${JSON.stringify(`${file}?url`)};\nexport default \`${copies.join(", ")}\`;`;
      },
    },
  };
}
