/** How much of a sky's strength lights the things below it: with all of it there would be no dark shadows. */
export const skyShare = 0.22;

/**
 * Returns GLSL to put after `lights_fragment_maps`, by which a smooth surface shows the sky as bright as it is. `share`
 * is GLSL, 0 for what is dull to 1 for a mirror.
 */
export const mirrorSky = (share: string) => `radiance *= mix( 1.0, ${(1 / skyShare).toFixed(3)}, ${share} );`;

/** Limit on the brightness of a lamp in a pane: it looks like a lit window, not like a second lamp. */
const mirroredLamp = 0.7;

/**
 * Returns GLSL to put after `lights_fragment_maps`, for panes that mirror lamps. Lamps are points, and a mirror would
 * show them far brighter than their bulbs are. By day there are none.
 */
export const mirrorLamps = (share: string) => /* glsl */ `
#if NUM_POINT_LIGHTS > 0
{
  vec3 mirrored = reflectedLight.directSpecular;
  reflectedLight.directSpecular = mirrored / ( 1.0 + ${share} * max( mirrored.r, max( mirrored.g, mirrored.b ) ) / ${mirroredLamp.toFixed(2)} );
}
#endif`;
