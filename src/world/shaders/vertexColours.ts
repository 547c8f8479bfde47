import { chunkPatch } from "./chunkPatch";

/**
 * Where a triangle covers only a part of a pixel, its colour is taken from within that part. Taken from the pixel's
 * middle, beyond the triangle's edge, the colours of thin blades and spokes would be thousands of times too bright now
 * and then, and flash up for one frame.
 */
export const patchVertexColours = chunkPatch("colours at the edge of triangles", {
  edit(chunk) {
    for (const part of ["color_pars_vertex", "color_pars_fragment"] as const)
      chunk(part).replace("varying vec4 vColor;", "centroid varying vec4 vColor;");
  },
});
