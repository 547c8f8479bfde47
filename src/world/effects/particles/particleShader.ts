export const particleInputs = /* glsl */ `
attribute vec3 aPlace;
attribute vec3 aSpeed;
attribute vec2 aForm;
uniform vec2 uSize;
uniform float uStreakS;
uniform float uGrowth;
uniform vec2 uRise;
uniform vec3 uMove;
// Place of a particle, measured from the eye: kilometres from the world's origin, world coordinates are too coarse for
// a drop.
vec3 fromEye() { return aPlace + ( modelMatrix[ 3 ].xyz - cameraPosition ); }
// Opacity: 0 right before the lens, where a piece of paper would hide the road.
float clearOfLens( vec3 away ) { return smoothstep( 0.7, 2.2, length( away ) ); }

// Offset of a sprite's corner. The sprite faces the eye, and is drawn out into a streak along its way.
vec3 spriteOffset( vec2 corner, vec2 sizeM, vec3 away ) {
  vec3 seen = normalize( away );
  vec3 way = aSpeed - uMove;
  float speed = length( way );
  way = speed > 0.01 ? way / speed : vec3( 0.0, 1.0, 0.0 );
  vec3 up = vec3( viewMatrix[ 0 ][ 1 ], viewMatrix[ 1 ][ 1 ], viewMatrix[ 2 ][ 1 ] );
  vec3 along = way - dot( way, seen ) * seen;
  float across = length( along );
  float streakM = speed * across * uStreakS;
  along = streakM > 0.001 ? along / across : normalize( up - dot( up, seen ) * seen );
  return corner.x * sizeM.x * cross( seen, along ) + ( corner.y * ( sizeM.y + streakM ) - 0.5 * streakM ) * along;
}`;

const glowVaryings = /* glsl */ `
varying vec2 vUv;
varying vec4 vColour;
varying float vLeft;`;

export const glowVertexShader = /* glsl */ `
attribute vec4 color;
${particleInputs}
${glowVaryings}

void main() {
  vec3 away = fromEye();
  vUv = uv;
  vLeft = aForm.x;
  vColour = color;
  #ifdef FLAT
    vec2 aside = position.xy * uSize * aForm.y;
    away += vec3( aside.x, dot( aside, uRise ) + 0.06, aside.y );
  #else
    vColour.a *= clearOfLens( away );
    // Dying sparks flicker, each in its own time.
    float beat = sin( 90.0 * aForm.x + 2.4 * float( gl_InstanceID ) ) * sin( 37.0 * aForm.x + 5.1 * float( gl_InstanceID ) );
    vColour.a *= 1.0 - ( 1.0 - smoothstep( 0.2, 0.55, aForm.x ) ) * smoothstep( -0.1, 0.3, beat );
    // From afar, a spark is a point of light of five pixels.
    vec2 sizeM = max( uSize * aForm.y, 0.0075 * length( away ) );
    away += spriteOffset( position.xy, sizeM, away );
  #endif
  gl_Position = projectionMatrix * vec4( mat3( viewMatrix ) * away, 1.0 );
}`;

/**
 * Draws a hot core in a coloured glow. It keeps its hue where no bloom spreads it, and hides enough to be seen before
 * snow and sky.
 */
export const glowFragmentShader = /* glsl */ `
uniform sampler2D uDot;
uniform float uCover;
// Exposure of the picture, by which light is dimmed. At night, pictures are exposed for the dark, and undimmed light
// would lose its colour.
uniform float uExposure;
${glowVaryings}

void main() {
  float day = 1.0 - smoothstep( 1.25, 1.5, uExposure );
  float soft = texture2D( uDot, vUv ).a;
  float core = pow( soft, 7.0 );
  float gain = max( vColour.r, max( vColour.g, vColour.b ) );
  vec3 hue = vColour.rgb / max( gain, 0.001 );
  #ifdef FLAT
    vec3 light = vColour.rgb;
    float seen = 0.35 * vColour.a * soft * soft * ( 1.0 - day );
  #else
    // Sparks are hot at first and embers in the end. Tone mapping would turn anything much brighter white.
    float heat = smoothstep( 0.45, 1.0, vLeft );
    // Colours are deeper by day: pale sparks would be lost before the sky.
    hue = pow( hue, vec3( 1.0 + 0.35 * day ) );
    vec3 light = hue * ( 0.45 + 0.3 * heat ) + mix( hue, vec3( 1.0 ), 0.12 * heat ) * core * gain * ( 0.1 + 0.3 * heat ) * ( 1.0 - 0.65 * day );
    light /= pow( max( 1.0, uExposure ), 1.3 );
    float seen = vColour.a * min( 1.0, 1.6 * soft * soft );
  #endif
  if ( seen < 0.004 ) discard;
  gl_FragColor = vec4( light, 1.0 );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  // Tone mapping lifts black, so the edge is faded only after it.
  gl_FragColor = vec4( gl_FragColor.rgb * seen, uCover * seen );
}`;
