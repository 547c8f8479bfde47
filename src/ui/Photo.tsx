import type { ComponentProps } from "react";
import { pictureSrcSet } from "./illustrations";

/** Browsers let go of pictures that nothing shows, and a screen would come back without them for a moment. */
const held = new Map<string, HTMLImageElement>();
function hold(url: string): void {
  if (held.has(url)) return;
  const picture = new Image();
  picture.src = url;
  held.set(url, picture);
}

/**
 * One of the program's pictures, loaded no larger than it is shown. `sizes` says how wide that is, with what is cut at the sides; otherwise as wide as the window.
 * Phones have three points where riders see two, so for them `sizes` names two thirds.
 * Screens also open without a connection: the place of a picture that doesn't come stays empty.
 */
export const Photo = (props: ComponentProps<"img">) => (
  <img
    alt=""
    decoding="async"
    srcSet={pictureSrcSet(props.src)}
    onLoad={({ currentTarget }) => {
      delete currentTarget.dataset.missing;
      hold(currentTarget.currentSrc);
    }}
    onError={({ currentTarget }) => {
      currentTarget.dataset.missing = "";
    }}
    {...props}
  />
);
