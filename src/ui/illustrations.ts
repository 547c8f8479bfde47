const files = import.meta.glob<string>("/assets/illustrations/**/*.{webp,jpg,png}", {
  eager: true,
  query: "?url",
  import: "default",
});
const screens = import.meta.glob<string>("/assets/screens/*.{webp,jpg,png}", {
  eager: true,
  query: "?url",
  import: "default",
});
const copies = import.meta.glob<string>(
  ["/assets/illustrations/**/*.{webp,jpg,png}", "/assets/screens/*.{webp,jpg,png}"],
  { eager: true, query: "?copies", import: "default" },
);
const srcSets = new Map(Object.entries({ ...files, ...screens }).map(([path, url]) => [url, copies[path]]));

const find = (from: Record<string, string>, path: string): string | undefined =>
  from[`${path}.webp`] ?? from[`${path}.jpg`] ?? from[`${path}.png`];

/** The address of a picture such as "home/mitfahren", if there is one. */
export const illustrationUrl = (name: string): string | undefined => find(files, `/assets/illustrations/${name}`);
/** The picture at this address in several widths, for `srcset`: the browser takes the smallest one that will do. */
export const pictureSrcSet = (url: string | undefined): string | undefined => srcSets.get(url ?? "") || undefined;
export const routeImageUrl = (routeId: string): string | undefined => illustrationUrl(`strecken/${routeId}`);
export const gameImageUrl = (gameId: string): string | undefined => illustrationUrl(`spiele/${gameId}`);

export type ScreenPicture = "geraete" | "minispiele" | "radwelt" | "symbol" | "training" | "verlauf";
/** The large pictures of the main areas, and the program's symbol. */
export const screenPictureUrl = (name: ScreenPicture): string | undefined => find(screens, `/assets/screens/${name}`);

export function illustrationAspect(name: string): string {
  if (name === "gruppen/wartebereich" || name === "gruppen/ziel") return "16 / 9";
  if (name === "einstellungen/controller" || name === "einstellungen/trainer") return "8 / 5";
  if (name === "hintergrund/app") return "9 / 16";
  return /^(strecken|home|spiele)\//.test(name) || name === "einstellungen/grafik" ? "1200 / 525" : "1 / 1";
}
