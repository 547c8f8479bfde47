/** How much of a sky's strength lights the things below it: with all of it there would be no dark shadows. */
export const skyShare = 0.22;

/** For the text after `lights_fragment_maps`: a smooth surface shows the sky as bright as it is. `share` is GLSL, 0 for what is dull to 1 for a mirror. */
export const mirrorSky = (share: string) => `radiance *= mix( 1.0, ${(1 / skyShare).toFixed(3)}, ${share} );`;
