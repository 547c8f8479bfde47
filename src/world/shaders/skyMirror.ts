/** How much of a sky's strength lights the things below it: with all of it there would be no dark shadows. */
export const skyShare = 0.22;

/** For the text after `lights_fragment_maps`: a smooth surface shows the sky as bright as it is. `share` is GLSL, 0 for what is dull to 1 for a mirror. */
export const mirrorSky = (share: string) => `radiance *= mix( 1.0, ${(1 / skyShare).toFixed(3)}, ${share} );`;

/** The brightest that a pane shows a lamp: a lit window, no second lamp. */
const mirroredLamp = 0.7;

/** For the same place, in panes: lamps are points, and a mirror would show them far brighter than their bulbs are. By day there are none. */
export const mirrorLamps = (share: string) => /* glsl */ `
#if NUM_POINT_LIGHTS > 0
{
  vec3 mirrored = reflectedLight.directSpecular;
  reflectedLight.directSpecular = mirrored / ( 1.0 + ${share} * max( mirrored.r, max( mirrored.g, mirrored.b ) ) / ${mirroredLamp.toFixed(2)} );
}
#endif`;
