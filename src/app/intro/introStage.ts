import { introMotion } from "./introMotion";

/** Pictures of the intro, found by pattern, so that the program also builds without them. */
const pictures = import.meta.glob<string>("/assets/intro/*.webp", { query: "?url", import: "default", eager: true });
const layers = ["left", "right", "road", "wordmark", "logo"];
const pictureUrl = (name: string) => pictures[`/assets/intro/${name}.webp`];

/** Keeps the pictures that were fetched ahead: browsers may discard what nobody refers to. */
const fetchedAhead: HTMLImageElement[] = [];

/**
 * Loads the intro's pictures before the rider is signed in. Later, they would compete with those of the home screen.
 */
export function fetchIntroPictures(): void {
  if (fetchedAhead.length > 0) return;
  for (const name of layers) {
    const image = Object.assign(new Image(), { src: pictureUrl(name) ?? "" });
    fetchedAhead.push(image);
    // A broken picture is reported when the intro needs it.
    image.decode().catch(() => {});
  }
}

const div = (className: string, ...children: Element[]) => {
  const element = document.createElement("div");
  element.className = className;
  element.append(...children);
  return element;
};

/** Shows a child only within the shape of a picture. */
function mask(name: string, child: Element): Element {
  const element = div("tni-mask", child);
  const url = pictureUrl(name);
  if (url) element.style.maskImage = `url("${url}")`;
  else element.hidden = true;
  return element;
}

/** The intro's elements: the parts of the logo, one above the other, and the lights around them. */
export interface IntroStage {
  root: HTMLElement;
  /** Resolves when every picture can be painted; a broken one counts as ready. */
  ready: (warn: (step: string, error: unknown) => void) => Promise<unknown>;
  /** Throws where elements can't be animated. */
  animate: () => Animation[];
  /** Shows the finished logo at once, without animation. */
  showStill: () => void;
}

export function introStage(): IntroStage {
  const images = layers.flatMap((name) => {
    const url = pictureUrl(name);
    if (!url) return [];
    const image = new Image();
    Object.assign(image, { className: `tni-layer ${name}`, src: url, alt: "", draggable: false });
    return [image];
  });
  const stage = div(
    "tni-stage",
    ...images,
    div("tni-light"),
    mask("road", div("tni-road-dot")),
    mask("logo", div("tni-sweep-band")),
    div("tni-ring"),
  );
  const root = div(
    "tni",
    div("tni-ambient"),
    div("tni-streak"),
    div("tni-streak second"),
    div("tni-box", stage, div("tni-title")),
  );
  root.setAttribute("role", "img");
  root.ariaLabel = "Tarnwell";

  return {
    root,
    ready: (warn) =>
      Promise.all(images.map((image) => image.decode().catch((error: unknown) => warn("Bild laden", error)))),
    animate: () =>
      Object.entries(introMotion(stage.clientWidth)).flatMap(
        ([name, { frames, easing = "cubic-bezier(.16,1,.3,1)", delay, duration }]) =>
          [...root.getElementsByClassName(name)]
            // The second light streak has a motion of its own.
            .filter((element) => name !== "tni-streak" || !element.classList.contains("second"))
            .map((element) => element.animate(frames, { delay, duration, easing, fill: "both" })),
      ),
    showStill: () => root.classList.add("tni-still"),
  };
}
