import { fieldColour, fieldDeclarations } from "./fieldShader";
import { lawnColour, meadowColour, meadowDeclarations, pastureColour } from "./meadowShader";

/** What a theme or a tier switches on in the ground's shader. */
export type GroundSwitch =
  | "LOWLAND"
  | "FIELDS"
  | "TERRACES"
  | "MEADOWS"
  | "PASTURE"
  | "LAWNS"
  | "SAND_PHOTO"
  | "SNOW_PHOTO"
  | "SOIL_PHOTO"
  | "GRASS_PHOTO"
  | "WORLD_PHOTO"
  | "WORLD_PHOTO_NOR";

export const groundVaryings = /* glsl */ `
centroid varying vec4 vMix;
centroid varying float vTint;
centroid varying float vWl;
centroid varying float vRoad;
centroid varying float vShade;
centroid varying float vWood;`;

export const groundDeclarations = (switches: readonly GroundSwitch[]) => /* glsl */ `
${switches.map((name) => `#define ${name}`).join("\n")}
${groundVaryings}
uniform sampler2D tDetail;
uniform vec3 uGrassA;
uniform vec3 uGrassB;
uniform vec3 uGrassC;
uniform vec3 uDry;
uniform vec3 uForest;
uniform vec3 uRock;
uniform vec3 uRock2;
uniform vec3 uSand;
uniform vec3 uSnow;
uniform float uFoam;
uniform float uTime;
// Scales of the photos: rock, forest, field, stubble; grass, sand, snow.
uniform vec4 uPhS1;
uniform vec3 uPhS2;
#if defined( SAND_PHOTO ) || defined( SOIL_PHOTO )
  uniform sampler2D tSandPhoto;
  uniform float uSandLum;
#endif
#ifdef SAND_PHOTO
  uniform float uSandPhoto;
  uniform float uVergeGrit;
#endif
#ifdef SOIL_PHOTO
  uniform float uSoilPhoto;
#endif
#ifdef SNOW_PHOTO
  uniform sampler2D tSnowPhoto;
  uniform float uSnowLum;
  uniform float uSnowPhoto;
#endif
#ifdef GRASS_PHOTO
  uniform sampler2D tGrassPhoto;
  uniform float uGrassLum;
#endif
#ifdef WORLD_PHOTO
  uniform sampler2D tPhT;
  uniform vec4 uPhT;
  uniform sampler2D tPhM;
  uniform vec4 uPhM;
  uniform float uSnowMacro;
#endif
#ifdef WORLD_PHOTO_NOR
  uniform sampler2D tPhN;
  uniform sampler2D tPhF;
#endif
// Mean of the noise, which is what one sees of it from far away.
const vec4 detailMean = vec4( 0.5, 0.45, 0.5, 0.51 );
vec4 readPatches( float sizeM, float shift, float wide ) {
  vec4 near = wide < 1.0 ? readGround( tDetail, sizeM, shift ) : vec4( 0.0 );
  if ( wide <= 0.0 ) return near;
  float perM = 0.13 / sizeM;
  return mix( near, readPlane( tDetail, placeUv( vPlace.xz, placeOrigin.xz, perM ) + shift, 6.0 * photoDx.xz, 6.0 * photoDy.xz, photoMove.xz, perM ), wide );
}
float stretch( float x, float k ) {
  return clamp( ( x - 0.5 ) * k + 0.5, 0.0, 1.0 );
}
#ifdef FIELDS
  ${fieldDeclarations}
#endif
#ifdef MEADOWS
  ${meadowDeclarations}
#endif`;

/**
 * Colours the ground. Sets the weights of rock, sand, dirt, snow, crops and wet shore, which later shader code uses.
 * Each cover is only worked out where it shows.
 */
export const groundColour = /* glsl */ `
startPhotos();
vec3 placeNormal = normalize( vPlaceNormal );
#ifdef FIELDS
  float pixelRad = length( dFdx( normalize( vViewPosition ) ) );
  #ifdef WORLD_PHOTO
    // Gradient of the distance to the road, in x and z.
    vec2 pixelX = dFdx( vPlace.xz );
    vec2 pixelY = dFdy( vPlace.xz );
    float pixelArea = pixelX.x * pixelY.y - pixelX.y * pixelY.x;
    vec2 roadSlope = pixelArea == 0.0 ? vec2( 0.0 ) : ( dFdx( vRoad ) * vec2( pixelY.y, -pixelY.x ) - dFdy( vRoad ) * vec2( pixelX.y, -pixelX.x ) ) / pixelArea;
  #endif
#endif
float groundTexel = length( abs( photoDx.xz ) + abs( photoDy.xz ) );
// Size of a pixel on the ground, as the side of a square of the same area: on level ground, pixels are long and narrow.
float grassTexel = sqrt( abs( photoDx.x * photoDy.z - photoDx.z * photoDy.x ) );
// How long pixels on the ground are for their width. This must not depend on the direction of the view on the map, or
// meadows would change in every bend.
float slant = length( vec4( photoDx.xz, photoDy.xz ) ) / max( grassTexel, 1e-6 );
float far = smoothstep( 0.1, 0.6, grassTexel );
// What is smaller than a pixel isn't read: nobody would see it, and each read costs time.
float coarse = smoothstep( 0.5, 1.0, grassTexel );
vec4 d1 = coarse < 1.0 ? mix( readGround( tDetail, 6.5, 0.0 ), detailMean, coarse ) : detailMean;
// On a far slope, many repeats of a small pattern lie side by side like scales: wide, soft forms take over.
vec4 d2 = readPatches( 47.0, 0.37, smoothstep( 1.2, 4.0, grassTexel ) );
vec4 d4 = readPatches( 17.0, 0.71, smoothstep( 0.6, 1.8, grassTexel ) );
float big = 0.55 * readGround( tDetail, 230.0, 0.0 ).a + 0.45 * d2.a;

// Rock, whose border follows the noise on it. The noise has bright veins: on the rock itself they are dark joints.
float rocky = vMix.x;
#ifdef LOWLAND
  // Where low land breaks off, smoothed normals belong to both sides of the edge: the rock's grain would run down the wall like paint.
  vec3 face = normalize( cross( photoDx, photoDy ) + vec3( 0.0, 1e-9, 0.0 ) );
  face *= face.y < 0.0 ? -1.0 : 1.0;
  float brink = smoothstep( 0.03, 0.12, placeNormal.y - face.y ) * smoothstep( 0.1, 0.25, 1.0 - face.y );
  // Above the edge, the wall's rock would lie on level ground, drawn out into planks: turf reaches up to it, but for a few bare patches.
  // From afar these are a ragged rim, or turf would end in the mesh's own triangles.
  float above = smoothstep( 0.03, 0.12, face.y - placeNormal.y ) * smoothstep( 0.82, 0.92, face.y );
  vec3 lie = normalize( mix( placeNormal, face, max( brink, above ) ) );
  float rim = mix( 1.15, 0.4, smoothstep( 40.0, 120.0, length( vViewPosition ) ) );
  above *= 1.0 - smoothstep( rim - 0.1, rim + 0.1, rocky + 0.6 * ( d4.a - 0.5 ) );
  placeNormal = normalize( mix( placeNormal, face, above ) );
  rocky = mix( rocky, min( rocky, smoothstep( 0.2, 0.42, 1.0 - face.y ) ), above );
  vec3 triW = triWeights( lie );
#else
  vec3 triW = triWeights( placeNormal );
#endif
float rockNoise = 0.5;
float rockTone = 0.5;
float rockEdge = 0.5;
float rockTexel = length( abs( photoDx ) + abs( photoDy ) );
// Far away, a repeat of the noise is a few pixels wide, and flanks would look like woven cloth: larger forms take over.
float rockFar = smoothstep( 0.08, 0.45, rockTexel );
if ( rocky > 0.09 || vMix.w > 0.0 ) {
  if ( rockFar < 1.0 ) {
    vec4 near = readTri( tDetail, triW, 11.0, 0.0 );
    // Softens the noise's veins, which alone would lie on the land like a net.
    float grain = 0.35 * near.b + 0.25 * near.r - 0.08;
    rockNoise = stretch( grain + 0.4 * near.g, 1.4 );
    rockTone = stretch( grain + 0.4 * ( 0.88 - near.g ), 1.4 );
    rockEdge = stretch( 0.2 * near.g + 0.35 * near.b + 0.45 * near.a - 0.04, 2.5 );
  }
  if ( rockFar > 0.0 ) {
    vec4 wide = readTri( tDetail, triW, 83.0, 0.53 );
    float forms = 0.25 * wide.a + 0.25 * readTri( tDetail, triW, 307.0, 0.19 ).a;
    rockNoise = mix( rockNoise, forms + 0.3 * wide.g, rockFar );
    rockTone = mix( rockTone, forms + 0.3 * ( 0.88 - wide.g ), rockFar );
  }
}
float rockW = smoothstep( 0.35, 0.65, rocky + 0.5 * ( mix( rockEdge, rockNoise, rockFar ) - 0.5 ) );
float sandW = smoothstep( 0.3, 0.7, vMix.y + 0.4 * ( d1.b - 0.5 ) );
#ifdef SOIL_PHOTO
  // Beside a desert's road, wind gathers sand in drifts and leaves gravel between them, which also hides level rock.
  float roadside = vRoad > 0.0 ? 1.0 - smoothstep( 6.0, 9.0, vRoad ) : 0.0;
  sandW *= mix( 1.0, 0.85 * smoothstep( 0.5, 0.68, 0.45 * d4.a + 0.35 * d2.a + 0.2 * d1.b ), roadside );
  rockW *= 1.0 - roadside * smoothstep( 0.8, 0.95, placeNormal.y );
#elif defined( SAND_PHOTO )
  // Wind draws ripples on beaches. Beside a road they would look like planks: there, grit lies with pale sand and tufts on it, and hides level rock.
  float vergeGrit = vRoad > 0.0 ? uVergeGrit * ( 1.0 - smoothstep( 8.0, 10.0, vRoad + 2.0 * ( d4.b - 0.5 ) ) ) : 0.0;
  rockW *= 1.0 - vergeGrit * smoothstep( 0.8, 0.95, placeNormal.y );
  // Behind the beach of a lake lies wide, low land: turf has grown over its sand, but for some patches.
  sandW *= 1.0 - ( 1.0 - uVergeGrit ) * smoothstep( 0.3, 0.5, vWl ) * smoothstep( 0.38, 0.48, 0.5 * d2.a + 0.5 * d4.a );
#endif
// Below crowns lie leaves, and grass is thin.
float floorEdge = 0.4 * ( d1.b - 0.5 ) + 0.7 * ( d4.b - 0.5 );
float dirtW = max( smoothstep( 0.3, 0.8, vMix.z + floorEdge ), 0.8 * smoothstep( 0.25, 0.75, vWood + floorEdge ) );
// Ribs of rock show through snow on steep flanks, and it stays longest in the rock's hollows. There, noise laid on from above would run down in drops.
float steep = smoothstep( 0.06, 0.25, 1.0 - placeNormal.y );
// Where snow is thin, tufts stand out of it: a smooth border would look like wet paint.
float thinSnow = ( 1.0 - smoothstep( 0.75, 1.0, vMix.w ) ) * ( 0.5 * ( d4.b - 0.5 ) + 0.7 * ( d1.r - 0.5 ) );
float snowW = smoothstep( 0.4, 0.6, vMix.w + mix( 0.5 * ( d2.g - 0.5 ) + thinSnow, 1.1 * ( 0.5 - rockNoise ), steep ) )
  * ( 1.0 - 0.8 * smoothstep( 0.12, 0.38, 1.0 - placeNormal.y ) * smoothstep( 0.4, 0.7, rockNoise ) );
float fieldW = 0.0;
float vineW = 0.0;
// Share of the sun that rows of vines and ridges of earth take away, and the slope of those ridges in x and z.
float rowShade = 0.0;
vec2 ridgeRise = vec2( 0.0 );
// The ground's own bumps are laid on from above: steep flanks would draw them out into fur.
float bumps = smoothstep( 0.45, 0.9, placeNormal.y ) * ( 1.0 - smoothstep( 0.1, 0.4, groundTexel ) ) * ( 1.0 - 0.75 * snowW );

vec3 ground = vec3( 0.0 );
if ( max( rockW, snowW ) < 1.0 ) {
  // Grass. Blades stand upright: seen from the side, small patches on the ground between them would be drawn out to
  // streaks, so only wide ones remain. In the distance, contrast is raised, since the texture's filter evens out tufts.
  float combed = smoothstep( 1.3, 2.55, slant );
  float blades = stretch( mix( 0.55 * d1.r + 0.45 * d2.r, 0.55 * d4.r + 0.45 * d2.r, max( far, 0.85 * combed ) ), mix( 2.4, 3.0, far ) );
  // 1 for a view from above. Seen from the side, grass hides what lies between it, and patches on level ground would
  // become long streaks.
  float fromAbove = mix( 0.6, 1.0, smoothstep( 0.05, 0.35, dot( normalize( vViewPosition ), ( viewMatrix * vec4( placeNormal, 0.0 ) ).xyz ) ) );
  // Patches would also become streaks on a hill's flank that one looks along.
  fromAbove *= 1.0 - 0.75 * steep * smoothstep( 1.45, 1.8, slant );
  // Grass that has just come out of the snow is last year's, and dry.
  float tint = clamp( vTint + 1.6 * ( big - 0.5 ) + 0.5 * fromAbove * ( d4.a - 0.5 ) + 0.8 * smoothstep( 0.0, 0.3, vMix.w ), 0.0, 1.0 );
  ground = mix( uGrassC, uGrassA, smoothstep( 0.15, 0.55, tint ) );
  ground = mix( ground, uGrassB, smoothstep( 0.55, 0.85, tint ) );
  ground = mix( ground, uDry, 0.7 * smoothstep( 0.82, 1.0, tint ) );
  ground = mix( ground, uGrassC * vec3( 0.62, 0.78, 0.58 ), 0.7 * fromAbove * smoothstep( 0.5, 0.85, stretch( 0.55 * d4.r + 0.45 * d2.b, 3.0 ) ) );
  ground = mix( ground, mix( uDry, uGrassB, 0.3 ), 0.5 * fromAbove * smoothstep( 0.62, 0.92, stretch( 0.45 * d2.g + 0.55 * d4.b, 3.0 ) ) );
  #ifdef MEADOWS
    ${meadowColour}
  #endif
  #ifdef PASTURE
    ${pastureColour}
  #endif
  #ifdef LAWNS
    ${lawnColour}
  #endif
  #ifdef WORLD_PHOTO
    float tufts = 0.75;
  #else
    // The lowest tier draws tufts only near the rider. Contrast makes up for them, or a meadow would look like a lawn.
    float tufts = 1.3;
  #endif
  float light = 0.84 * mix( 0.625 + 0.5 * blades, 0.875 + tufts * ( blades - 0.5 ), far );
  #ifdef GRASS_PHOTO
  float photoFar = smoothstep( 0.04, 0.2, grassTexel );
  if ( photoFar < 1.0 ) {
    // Close by, the large copy would show blades and leaves as long as a foot: it takes over where the small one is finer than a pixel.
    float wide = 0.4 * smoothstep( 0.01, 0.05, grassTexel );
    float grassPhoto = ( 1.0 - wide ) * readGround( tGrassPhoto, 2.7 * uPhS2.x, 0.0 ).r;
    if ( wide > 0.0 ) grassPhoto += wide * readGround( tGrassPhoto, 10.3 * uPhS2.x, 0.37 ).r;
    float leaves = 1.0 + ( grassPhoto / uGrassLum - 1.0 ) / sqrt( wide * wide + ( 1.0 - wide ) * ( 1.0 - wide ) );
    // Fallen leaves and dry blades are far lighter than the grass that they lie on, and not green.
    ground = mix( ground, uDry, 0.6 * smoothstep( 1.45, 1.9, leaves ) * ( 1.0 - combed ) * ( 1.0 - smoothstep( 0.015, 0.07, grassTexel ) ) );
    leaves = 1.0 + 1.3 * ( 1.0 - 0.7 * combed ) * ( leaves - 1.0 ) / ( 1.0 + 1.8 * abs( leaves - 1.0 ) );
    light = mix( light, 0.84 * ( 0.7 + 0.35 * blades ) * leaves, 1.0 - photoFar );
  }
  #endif
  #ifdef SOIL_PHOTO
    // Small stones lie on hard earth, which has cracked where it is bare.
    float bare = smoothstep( 0.42, 0.62, 0.5 * d4.a + 0.3 * d2.g + 0.2 * d1.a );
    float stones = coarse < 1.0 ? mix( luminance( readGround( tSandPhoto, 5.0 * uPhS2.y, 0.17 ).rgb ) / uSandLum, 1.0, coarse ) : 1.0;
    #ifdef WORLD_PHOTO
      float cracks = readGround( tPhT, 4.6, 0.53 ).r / uPhT.r;
    #else
      float cracks = luminance( readGround( tSandPhoto, 31.0 * uPhS2.y, 0.53 ).rgb ) / uSandLum;
    #endif
    float soilPhoto = clamp( 1.0 + mix( 1.25 * ( stones - 1.0 ), 0.3 * ( stones - 1.0 ) + 1.5 * ( cracks - 1.0 ), bare ), 0.3, 1.8 );
    light = mix( light, soilPhoto * mix( 0.86, 1.08, bare ), uSoilPhoto );
    // Floods have left dark gravel in wide, shallow washes. Between them lies dust, with thin straw on it.
    ground *= mix( vec3( 0.7, 0.69, 0.72 ), vec3( 1.04, 1.03, 0.96 ), smoothstep( 0.3, 0.7, stretch( big, 3.0 ) ) );
    // Rain ran off in shallow channels and left pale sand in them.
    float channel = smoothstep( 0.5, 0.75, 0.6 * d2.g + 0.4 * d4.g );
    ground *= mix( vec3( 0.93, 0.92, 0.92 ), vec3( 1.22, 1.24, 1.26 ), channel );
    // Wind has blown the dust from between small stones, which lie in patches with clear borders.
    ground *= mix( vec3( 1.05 ), vec3( 0.76, 0.73, 0.73 ), smoothstep( 0.51, 0.59, 0.45 * d1.a + 0.3 * d4.b + 0.25 * d4.a ) );
  #endif
  ground *= light;
  // Between standing blades it is dark. Where none are drawn any more, the ground is as light as they are.
  ground *= mix( vec3( 1.0 ), vec3( 0.62, 0.66, 0.56 ), smoothstep( 4.9, 6.4, vRoad ) * ( 1.0 - smoothstep( 12.0, 45.0, length( vViewPosition ) ) ) );
  // Along the asphalt, grass is trodden, dry and full of grit.
  float trodden = vRoad > 0.0 ? 1.0 - smoothstep( 5.4, 7.4, vRoad + 3.0 * ( d4.b - 0.5 ) ) : 0.0;
  if ( trodden > 0.0 ) {
    vec3 grit = mix( vec3( 0.17, 0.14, 0.105 ), mix( 0.55 * uDry, ground, 0.45 ), smoothstep( 0.35, 0.65, d1.r ) );
    ground = mix( ground, grit * light * 0.78, 0.9 * trodden * smoothstep( 0.35, 0.7, 0.5 * d1.b + 0.6 * ( d4.r - 0.5 ) + 0.45 * trodden ) );
  }
  #ifdef WORLD_PHOTO
    ground *= photoDetail( readGround( tPhM, 90.0, 0.13 ).r / uPhM.r, 0.35 );
    if ( far < 1.0 ) ground *= photoDetail( readGround( tPhM, 15.0, 0.61 ).b / uPhM.b, 0.18 * ( 1.0 - far ) );
  #endif

  #ifdef FIELDS
    ${fieldColour}
  #endif

  if ( dirtW > 0.0 ) {
    vec3 dirt = uForest * 0.8 + vec3( 0.1, 0.072, 0.044 ) * ( 0.4 + d1.b );
    #ifdef WORLD_PHOTO
      if ( far < 1.0 ) {
        // Two scales in two directions take turns, so that the photo doesn't repeat along the road.
        float sizeM = 3.0 * uPhS1.y;
        const mat2 turn = mat2( 0.8, -0.6, 0.6, 0.8 );
        float perM = 1.0 / ( 1.9 * sizeM );
        vec2 turned = placeUv( turn * vPlace.xz, turn * placeOrigin.xz, perM ) + 0.57;
        float share = smoothstep( 0.3, 0.7, 0.6 * d4.a + 0.4 * d1.a );
        float a = share < 1.0 ? readGround( tPhT, sizeM, 0.21 ).g : 0.0;
        float b = share > 0.0 ? readPlane( tPhT, turned, turn * photoDx.xz, turn * photoDy.xz, turn * photoMove.xz, perM ).g : 0.0;
        float v = 1.0 + ( mix( a, b, share ) / uPhT.g - 1.0 ) / sqrt( share * share + ( 1.0 - share ) * ( 1.0 - share ) );
        dirt *= mix( 1.0, photoDetail( v, 0.9 ), 1.0 - far );
      }
    #else
      dirt *= 0.72 + 0.56 * stretch( 0.5 * d1.g + 0.3 * d4.b + 0.2 * d2.r, 2.6 );
    #endif
    // Old leaves, moss and thin grass break up wide woods, also where a photo is too far away to be seen.
    dirt *= mix( vec3( 0.78, 0.8, 0.84 ), vec3( 1.25, 1.12, 0.95 ), stretch( 0.6 * d2.b + 0.4 * big, 2.4 ) );
    dirt = mix( dirt, 0.85 * ground, 0.7 * smoothstep( 0.5, 0.8, stretch( 0.5 * d4.r + 0.5 * d2.a, 2.4 ) ) );
    ground = mix( ground, dirt, dirtW * ( 1.0 - trodden ) );
  }

  if ( sandW > 0.0 ) {
    float grains = stretch( 0.5 * d1.b + 0.3 * d4.g + 0.2 * d2.b, 2.2 );
    vec2 at = vPlace.xz + placeOrigin.xz;
    float ripple = 0.5 + 0.5 * sin( 1.9 * at.x + 1.1 * at.y + 6.0 * d4.r );
    vec3 sand = uSand * ( 0.64 + 0.36 * grains );
    #if defined( SOIL_PHOTO )
      // Stones of the ground below show through thin sand.
      sand = mix( 0.9 * uSand * ( 0.86 + 0.28 * grains ), ground, 0.35 );
    #elif defined( SAND_PHOTO )
      float sandLight;
      if ( vergeGrit > 0.5 ) {
        #ifdef WORLD_PHOTO
          sandLight = ( 0.55 * readGround( tPhT, 1.3 * uPhS1.y, 0.31 ).g + 0.45 * readGround( tPhT, 3.1 * uPhS1.y, 0.0 ).g ) / uPhT.g;
        #else
          sandLight = 0.75 + 0.5 * stretch( d1.b, 2.2 );
        #endif
      } else {
        sandLight = luminance( 0.6 * readGround( tSandPhoto, 4.5 * uPhS2.y, 0.0 ).rgb + 0.4 * readGround( tSandPhoto, 19.0 * uPhS2.y, 0.31 ).rgb ) / uSandLum;
      }
      // Where one photo takes over from the other, neither shows.
      sandLight = mix( 1.0, sandLight, abs( 2.0 * vergeGrit - 1.0 ) );
      sand = mix( sand, uSand * sandLight * ( 0.84 + 0.32 * grains ), uSandPhoto );
      float drifts = smoothstep( 0.42, 0.58, 0.4 * d4.a + 0.35 * d1.b + 0.25 * d1.a ) * smoothstep( 4.7, 5.5, vRoad + 1.2 * ( d1.b - 0.5 ) );
      sand *= mix( vec3( 1.0 ), mix( vec3( 0.5, 0.49, 0.49 ), vec3( 0.9, 0.89, 0.88 ), drifts ), vergeGrit );
      sandW *= 1.0 - 0.75 * vergeGrit * smoothstep( 0.54, 0.64, 0.55 * d1.r + 0.45 * d4.b );
      ripple *= 1.0 - vergeGrit;
    #endif
    ground = mix( ground, sand * ( 1.0 - 0.09 * ripple * ( 1.0 - far ) ), sandW );
  }
  #if defined( SOIL_PHOTO ) && defined( WORLD_PHOTO )
    // The earth on the asphalt's broken edge lies beside it as well, wider here than there: otherwise, the road would
    // end along a ruler.
    float blown = vRoad > 0.0 ? 1.0 - smoothstep( 4.8, 5.5, vRoad + 0.9 * ( d1.b - 0.5 ) + 0.9 * ( d4.b - 0.5 ) + 0.2 * ( stones - 1.0 ) ) : 0.0;
    ground = mix( ground, uSand * vec3( 0.43, 0.37, 0.36 ) * ( 0.7 + 0.3 * stones ), blown );
  #endif
}

// Colour of grass, also below rock. Where all is rock, no grass was worked out, and a plain colour stands in for it.
vec3 sward = mix( uGrassC * ( 0.3 + 0.6 * d4.r ), ground, smoothstep( 0.0, 0.3, 1.0 - rockW ) );
vec3 stone = vec3( 0.0 );
float rockGrain = 1.0;
if ( rockW > 0.0 && snowW < 1.0 ) {
  float v = rockTone;
  #ifdef WORLD_PHOTO
    float near = rockFar < 1.0 ? mix( readTri( tPhT, triW, 6.0 * uPhS1.x, 0.0 ).r / uPhT.r, 1.0, rockFar ) : 1.0;
    float wide = readTri( tPhT, triW, 23.0 * uPhS1.x, 0.37 ).r / uPhT.r;
    float flank = readTri( tPhM, triW, 55.0, 0.0 ).g / uPhM.g;
    float strength = 0.7 - 0.4 * smoothstep( 0.02, 0.15, rockTexel );
    rockGrain = 0.5 * near + 0.3 * wide + 0.2 * flank;
    v = clamp( v + ( rockGrain - 1.0 ) * strength, 0.0, 1.0 );
  #endif
  stone = mix( uRock2, uRock, smoothstep( 0.25, 0.75, v ) ) * ( 0.62 + 0.6 * v );
  ground = mix( ground, stone, rockW );
}

if ( snowW > 0.0 ) {
  vec3 snow = uSnow * ( 0.8 + 0.12 * d1.g );
  #ifdef SNOW_PHOTO
    float snowPhoto = 0.4 * luminance( readTri( tSnowPhoto, triW, 27.0 * uPhS2.z, 0.41 ).rgb );
    snowPhoto += 0.6 * ( rockFar < 1.0 ? mix( luminance( readTri( tSnowPhoto, triW, 5.0 * uPhS2.z, 0.0 ).rgb ), uSnowLum, rockFar ) : uSnowLum );
    // Pixels of level snow are long and narrow: its grains would be combed fur.
    snowPhoto = mix( snowPhoto, uSnowLum, 0.85 * smoothstep( 0.55, 2.25, slant ) );
    snow = mix( snow, uSnow * snowPhoto / uSnowLum, uSnowPhoto );
  #endif
  #ifdef WORLD_PHOTO
    snow *= photoDetail( readGround( tPhM, 70.0, 0.29 ).r / uPhM.r, uSnowMacro );
  #endif
  // Sunlit snow stays below white.
  // Steep flanks see less of the sky, but the white valley lights them from below: otherwise, they would be grey as
  // concrete.
  snow *= 1.16 * ( 0.82 + 0.18 * big ) * mix( 1.15, 1.0, smoothstep( 0.5, 0.95, placeNormal.y ) );
  ground = mix( ground, snow, snowW );
}

// The shore: a wet band as wide on flat beaches as on steep banks, and a thin line of foam
float shoreWet = 0.0;
if ( uFoam > 0.0 && vWl > -3.0 && vWl < 1.2 ) {
  vec2 at = vPlace.xz + placeOrigin.xz;
  float lap = 0.05 * sin( 1.3 * uTime + 0.2 * at.x + 0.13 * at.y );
  float slope = max( length( placeNormal.xz ) / max( placeNormal.y, 0.2 ), 0.04 );
  float toWater = ( vWl - lap ) / slope;
  shoreWet = ( 1.0 - smoothstep( 0.3, 4.5 + 3.0 * ( d1.b - 0.5 ), toWater ) ) * ( 1.0 - smoothstep( 0.5, 1.1, vWl ) ) * uFoam;
  ground *= mix( vec3( 1.0 ), vec3( 0.46, 0.48, 0.52 ), shoreWet );
  float foam = uFoam * ( 1.0 - smoothstep( 0.0, 0.7, abs( toWater - 0.25 ) ) ) * smoothstep( 0.35, 0.75, 0.5 * d4.g + 0.5 * d1.r );
  // On a cliff, the line of foam would be a white curtain before the wet rock: waves wash its foot, here higher and
  // there lower.
  float washM = ( 0.3 + 0.25 * sin( 1.3 * uTime + 0.11 * at.x + 0.07 * at.y ) ) * d4.b;
  foam *= 1.0 - smoothstep( 0.6, 2.0, slope ) * smoothstep( washM, washM + 0.25, vWl );
  ground = mix( ground, vec3( 0.92, 0.95, 0.95 ), 0.65 * foam );
}
// Water swallows red light first, and what lies deep is no longer seen.
if ( uFoam > 0.0 && vWl < 0.0 ) {
  vec3 water = mix( vec3( 0.006, 0.05, 0.065 ), vec3( 0.045, 0.18, 0.14 ), exp( 0.5 * vWl ) );
  ground = mix( water, ground * exp( vWl * vec3( 1.2, 0.35, 0.45 ) ), exp( 0.9 * vWl ) );
}
float grassShare = ( 1.0 - max( max( rockW, snowW ), max( sandW, shoreWet ) ) ) * ( 1.0 - 0.5 * dirtW );
diffuseColor.rgb *= ground;`;
