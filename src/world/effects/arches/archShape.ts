import { BufferAttribute, type BufferGeometry, DataTexture, NearestFilter, PlaneGeometry, SphereGeometry } from "three";
import { joinGeometries } from "../../mesh/joinGeometries";
import { archHalfWidthM } from "../../routes/markPosts";
import { boxAt, type ColouredPart, mergeColoured } from "../../road/kit/colouredParts";
import { roadsideHeight } from "../../road/section/profiles";

/** Heights above the road's altitude: of the lamps on both posts, and of the banner's middle. */
export const archLampM = 5.75;
export const bannerMiddleM = 4.875;

const postM = 0.4;
/** Size of a post's foot. It is narrower across the road than along it, as guard rails run close by. */
const foot = { width: 0.5, height: 0.45, depth: 0.9 };
const banner = { width: 12.2, height: 1.25 };
/** The frame around the banner. */
const frame = { depth: 0.5, edge: 0.13 };
const dark = 0x24272d;
const white = 0xf6f6f2;

/** How brightly parts of an arch can glow, from 0 to 1. */
const glows = [0, 0.45, 1] as const;
type Glow = (typeof glows)[number];

/** Texture with one texel for each of `glows`. Texture coordinates tell how brightly a part glows. */
export function archGlowTexture(): DataTexture {
  const texture = new DataTexture(
    Uint8Array.from(glows.flatMap((glow) => [255 * glow, 255 * glow, 255 * glow, 255])),
    glows.length,
    1,
  );
  texture.magFilter = texture.minFilter = NearestFilter;
  texture.needsUpdate = true;
  return texture;
}

/** Builds an arch's frame at the origin, its front towards −z, where riders come from. */
export function buildArchFrame(accent: number): BufferGeometry {
  const groundM = roadsideHeight(archHalfWidthM + foot.width / 2) - 0.05;
  const { width, height } = banner;
  const bottomM = bannerMiddleM - height / 2 - frame.edge;
  const sides = [-archHalfWidthM, archHalfWidthM];
  return mergeColoured([
    ...sides.flatMap((x): ColouredPart[] => [
      [glowing(boxAt(postM, bottomM - groundM, postM, x, (bottomM + groundM) / 2, 0), 0), accent],
      [glowing(boxAt(foot.width, foot.height, foot.depth, x, groundM + foot.height / 2, 0), 0), dark],
      ...[1.5, 1.8].map((y): ColouredPart => [glowing(boxAt(postM + 0.02, 0.14, postM + 0.02, x, y, 0), 0), white]),
      [glowing(new SphereGeometry(0.26, 20, 14).translate(x, archLampM, 0), 0.45), accent],
    ]),
    [glowing(boxAt(width + 2 * frame.edge + 0.2, height + 2 * frame.edge, frame.depth, 0, bannerMiddleM, 0), 0), dark],
    // A line of light below the banner.
    [glowing(boxAt(width - 0.4, 0.04, 0.12, 0, bottomM - 0.02, 0), 1), white],
  ]);
}

/**
 * Builds the banner on both sides of an arch, so that it can also be read by riders who look back, and when a camera
 * looks at them from ahead.
 */
export function buildArchBanner(): BufferGeometry {
  const front = new PlaneGeometry(banner.width, banner.height)
    .rotateY(Math.PI)
    .translate(0, bannerMiddleM, -frame.depth / 2 - 0.01);
  const back = front.clone().rotateY(Math.PI);
  const both = joinGeometries([front, back])!;
  front.dispose();
  back.dispose();
  return both;
}

function glowing(part: BufferGeometry, glow: Glow): BufferGeometry {
  const { count } = part.attributes.position;
  const at = (glows.indexOf(glow) + 0.5) / glows.length;
  part.setAttribute("uv", new BufferAttribute(new Float32Array(2 * count).fill(at), 2));
  return part;
}
