/** Shows the given files of a family; each family has one in its file sheet.ts. */
export type Sheet = (files: readonly string[]) => Promise<void>;

/** Adds a picture with its caption to the page. */
export function addTile(caption: string, picture: HTMLElement): void {
  const figure = document.createElement("figure");
  figure.append(picture, Object.assign(document.createElement("figcaption"), { textContent: caption }));
  document.body.append(figure);
}
