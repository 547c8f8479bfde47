import type { ComponentProps } from "react";
import { pictureSrcSet } from "./illustrations";

/**
 * Pictures that have been shown, kept in memory. Browsers drop those that nothing shows, and a screen would come back
 * without them for a moment.
 */
const held = new Map<string, HTMLImageElement>();
function hold(url: string): void {
  if (held.has(url)) return;
  const picture = new Image();
  picture.src = url;
  held.set(url, picture);
}

/**
 * One of the program's pictures, loaded no larger than it is shown. `sizes` says how wide that is, including what is
 * cut off at the sides; without it, as wide as the window. For phones, `sizes` names two thirds of the width: they have
 * three pixels where riders can only see two. When a picture can't be loaded, as without a connection, its place stays
 * empty.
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
