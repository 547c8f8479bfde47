import type { ComponentProps } from "react";
import { pictureSrcSet } from "./illustrations";

/**
 * One of the program's pictures, loaded no larger than it is shown. `sizes` says how wide that is, with what is cut at the sides; otherwise as wide as the window.
 * Phones have three points where riders see two, so for them `sizes` names two thirds.
 * Screens also open without a connection: the place of a picture that doesn't come stays empty.
 */
export const Photo = (props: ComponentProps<"img">) => (
  <img
    alt="" decoding="async" srcSet={pictureSrcSet(props.src)}
    onLoad={({ currentTarget }) => { delete currentTarget.dataset.missing; }} onError={({ currentTarget }) => { currentTarget.dataset.missing = ""; }}
    {...props}
  />
);
