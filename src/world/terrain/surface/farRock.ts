import { rockNoiseChunk, rockReliefChunk } from "../../shaders/rockRelief";
import { sandstoneReliefChunk } from "../../shaders/sandstoneRelief";
import type { PatchedShader } from "../../shaders/shaderPatch";

/**
 * Distance at which rock walls begin to be reshaped. Nearer land stays as it is built, since people ride, trees stand
 * and cameras move there.
 */
const builtM = 330;

/**
 * Gives far rock walls ribs, gullies and layers, with snow or grass on the ledges, and a rugged outline. The ground's
 * mesh is smooth there, and its photos are finer than a pixel: walls would look like wax. Table lands of a desert
 * mostly keep their outline, which would become a saw where walls end in level ground.
 */
export function addFarRock({ vertex, fragment }: PatchedShader, isDesert: boolean): void {
  vertex.declare(rockNoiseChunk);
  vertex.after(
    "#include <begin_vertex>",
    /* glsl */ `
{
  vec3 from = ( modelMatrix * vec4( transformed, 1.0 ) ).xyz;
  float wall = ( 1.0 - smoothstep( 0.35, 0.62, landNormal.y ) ) * smoothstep( ${builtM.toFixed(1)}, ${(1.8 * builtM).toFixed(1)}, distance( from.xz, cameraPosition.xz ) ) * smoothstep( 0.2, 0.6, landMix.x + landMix.w );
  if ( wall > 0.0 ) {
    float rib = rockNoise( from / vec3( 95.0, 120.0, 95.0 ) ).x;
    transformed.xz += normalize( landNormal.xz + 0.0001 ) * wall * ( ${isDesert ? "14.0 * rib" : "46.0 * rib - 4.0"} );
  }
}`,
  );
  fragment.declare(`${rockReliefChunk}\n#ifndef LOWLAND${sandstoneReliefChunk}\n#endif`);
  fragment.after("#include <aomap_fragment>", farRockShade);
}

/** Far rock of mountains and deserts. */
const highRock = /* glsl */ `
{
  #ifdef SOIL_PHOTO
    // Tells the foot of a wall from its rim: at the foot, land grows steeper with its height.
    vec2 ups = vec2( photoDx.y, photoDy.y );
    float foot = smoothstep( 0.0, 0.02, - dot( vec2( dFdx( placeNormal.y ), dFdy( placeNormal.y ) ), ups ) / ( dot( ups, ups ) + 1e-6 ) );
  #else
    const float foot = 0.0;
  #endif
  float isFar = smoothstep( 0.02, 0.1, rockTexel );
  crag = max( rockW, snowW * steep ) * isFar;
  float rubble = isFar * smoothstep( 0.12, 0.3, vMix.x ) * ( 1.0 - smoothstep( 0.5, 0.9, vMix.x ) ) * ( 1.0 - snowW );
  // No rubble on a road's verge, where it would look like a patch of asphalt.
  if ( vRoad > 0.0 ) rubble *= smoothstep( 8.0, 14.0, vRoad );
  #ifdef SOIL_PHOTO
    // Reddens the terraces of a desert's walls, which are covered with rubble from these: pale sand would look like
    // slits in the rock.
    diffuseColor.rgb *= mix( vec3( 1.0 ), vec3( 0.8, 0.6, 0.48 ), isFar * ( 1.0 - rockW ) * ( 1.0 - smoothstep( 0.93, 0.985, placeNormal.y ) ) );
  #endif
  if ( max( crag, rubble ) > 0.0 ) {
    vec3 at = vPlace + placeOrigin;
    float pixelM = 0.5 * rockTexel;
    vec4 forms = rockForms( at );
    float bareW = rockW * ( 1.0 - snowW );
    // Only red sandstone breaks into blocks and shows its beds from afar.
    float red = smoothstep( 0.5, 0.8, 1.0 - uRock.b / uRock.r );
    float bedded = 0.85 * bareW * red;
    // Scree from the walls lies on terraces, in sand, and in fans that reach up from a wall's foot. Where it covers
    // all, the rock below isn't worked out.
    float lie = placeNormal.y + foot * ( 0.05 + 0.5 * ( forms.x - 0.4 ) );
    float wall = 1.0 - smoothstep( 0.5, 0.6, lie );
    float scree = red * ( 1.0 - wall );
    vec4 blocks = vec4( 1.0, 0.0, 0.0, 0.0 );
    if ( red <= 0.0 ) {
      blocks = rockFacets( at + mix( 4.0, 18.0, rockFar ) * ( rockNoise - 0.5 ), pixelM, 60.0 );
    } else if ( scree < 1.0 ) {
      blocks = rockLedges( at + 1.2 * ( rockNoise - 0.5 ), placeNormal, pixelM );
    }
    // Level rock is worn smooth: cracks would look like a pavement, and on slopes of sandstone like stripes.
    blocks = mix( vec4( 1.0, 0.0, 0.0, 0.0 ), blocks, smoothstep( 0.08, mix( 0.3, 0.6, red ), 1.0 - placeNormal.y ) );
    // Without the stone's own grain, broken faces would be scraps of paper.
    if ( red < 1.0 ) blocks = mix( vec4( clamp( 1.0 + 3.0 * ( rockGrain - 1.0 ), 0.4, 1.6 ), 0.0, 0.0, 0.0 ), blocks, 0.85 );
    if ( bedded > 0.0 ) {
      #ifdef WORLD_PHOTO
        float thin = thinBeds( at, pixelM );
      #else
        const float thin = 0.0;
      #endif
      // Sun and rain have bleached the colours of the beds, and the air between evens them out.
      float clear = 1.0 - 0.55 * smoothstep( 400.0, 1400.0, length( vViewPosition ) );
      float share = 0.55 + 0.65 * ( rockBeds( at, forms.x, pixelM ) + thin - 0.5 ) * clear;
      vec3 beds = mix( 0.85 * uRock2, 0.9 * uSand, clamp( share, 0.0, 1.0 ) ) * ( 0.55 + 0.7 * rockTone ) * clamp( 1.0 + 2.2 * ( rockGrain - 1.0 ), 0.4, 1.6 );
      if ( wall > 0.0 ) {
        // Water that ran down has left a dark skin.
        beds *= mix( vec3( 1.0 ), vec3( 0.72, 0.58, 0.54 ), rockStreaks( at, pixelM ) * wall * clear );
      }
      if ( scree > 0.0 ) {
        blocks = mix( blocks, mix( vec4( 1.0, 0.0, 0.0, 0.0 ), rockFacets( at, pixelM, 3.0 ), 0.75 * smoothstep( 0.02, 0.25, 1.0 - placeNormal.y ) ), scree );
        forms = mix( forms, vec4( 0.52, 0.0, 0.0, 0.0 ), 0.6 * scree );
        // Rain has washed the scree down in rills.
        float rills = rockRills( at ) * smoothstep( 0.03, 0.2, 1.0 - placeNormal.y ) + 0.5 * d4.a;
        beds = mix( beds, mix( uRock2, 0.8 * uSand, 0.2 + 0.4 * rills ) * ( 0.6 + 0.5 * rockTone ) * clamp( 1.0 + 2.0 * ( rockGrain - 1.0 ), 0.5, 1.5 ), scree );
      }
      diffuseColor.rgb = mix( diffuseColor.rgb, beds, bedded * crag );
    }
    // Snow and grass lie on ledges and in gullies, and the ribs between them are bare. On gentle slopes snow buries the
    // broken faces: otherwise, it would end along their straight edges.
    float buried = snowW * smoothstep( 0.5, 0.8, placeNormal.y );
    float held = placeNormal.y + 1.2 * ( 0.5 - forms.x ) - 0.28 * ( 1.0 - buried ) * blocks.z + 0.4 * ( 0.5 - rockNoise );
    float fallen = snowW * ( 1.0 - smoothstep( 0.56, 0.7, held ) );
    float snowy = snowW - fallen;
    diffuseColor.rgb = mix( diffuseColor.rgb, mix( uRock2, uRock, rockTone ) * ( 0.55 + 0.5 * rockTone ), fallen * crag );
    vec3 cover = mix( mix( 0.5 * uGrassC, 0.5 * uSand, red ), 0.8 * uSnow, smoothstep( 0.0, 0.12, vMix.w ) );
    diffuseColor.rgb = mix( diffuseColor.rgb, cover, 0.6 * bareW * smoothstep( 0.76, 0.88, held ) * crag );
    // Grey rock ends where tufts hang over it, not in a haze of both. Snow and water cover it in their own ways.
    float grassy = isFar * ( 1.0 - red ) * ( 1.0 - snowW ) * ( 1.0 - smoothstep( 0.0, 0.12, vMix.w ) ) * smoothstep( 0.6, 1.2, vWl );
    float bald = 0.66 - held + 0.4 * ( rockW - 0.8 );
    float outcrop = smoothstep( -0.03, 0.03, bald ) * smoothstep( 0.0, 0.15, rockW );
    diffuseColor.rgb = mix( diffuseColor.rgb, mix( sward, stone, outcrop ), grassy );
    crag = mix( crag, outcrop, grassy );
    // Fallen blocks stay where a slope is neither a wall nor level.
    float strewn = red * max( crag, rubble ) * smoothstep( 0.4, 0.54, lie ) * smoothstep( 0.01, 0.06, 1.0 - placeNormal.y );
    if ( strewn > 0.0 ) {
      vec2 debris = rockDebris( at.xz, normalize( placeNormal.xz ), sqrt( length( cross( photoDx, photoDy ) ) ) );
      diffuseColor.rgb = mix( diffuseColor.rgb, 0.5 * ( uRock + uRock2 ), 0.6 * strewn * debris.x ) * mix( 1.0, debris.y, 0.8 * strewn );
    }
    // Below walls, what fell from them lies in fans under the gullies.
    rubble *= 1.0 - smoothstep( 0.43, 0.53, forms.x );
    diffuseColor.rgb = mix( diffuseColor.rgb, ( uRock + uRock2 ) * ( 0.42 + 0.25 * rockTone ), rubble );
    crag *= 1.0 - 0.7 * rubble;
    float light = ( 1.0 + ( 2.6 - 1.7 * bedded ) * ( forms.x - 0.52 ) ) * blocks.x;
    diffuseColor.rgb *= mix( 1.0, light, crag * ( 1.0 - 0.75 * snowy ) );
    farRise = crag * ( forms.yzw * mix( 85.0 - 55.0 * bedded, 30.0, snowy ) + blocks.yzw * ( 1.0 - snowy ) );
  }
}`;

/** Far rock of low land: small cliffs and outcrops without snow, and with grass on every ledge. */
const lowRock = /* glsl */ `
float isFar = smoothstep( 0.02, 0.08, rockTexel ) * smoothstep( 0.3, 0.9, vWl );
if ( rocky > 0.03 && isFar > 0.0 ) {
  // Chips the worn edges of rock, but less so on a wall that one looks along, where small patches would be upright
  // strokes.
  float aslant = 1.0 - 0.85 * smoothstep( 1.5, 4.0, length( photoDx ) / length( photoDy ) );
  vec3 chips = vec3( rockNoise, rockTone, rockEdge ) - 0.5;
  // 1 where land breaks off. No grass grows there: it would hang over the edge in the shape of the mesh's triangles.
  float edge = 1.0 - smoothstep( 0.45, 0.6, face.y - 0.3 * brink );
  float wall = max( edge, 1.0 - smoothstep( 0.4, 0.65, placeNormal.y ) );
  // On slopes that are no walls, grass grows on each ledge and in every hollow. It ends in tufts, not in a haze of both.
  float slope = 1.0 - wall;
  float bald = max( rocky, 0.6 * edge ) - 0.18 + 0.4 * aslant * chips.x + slope * ( 1.2 * ( big - 0.5 ) - 0.4 - smoothstep( 0.8, 0.92, placeNormal.y ) );
  #ifdef TERRACES
    bald -= 0.6 * terraced * slope;
  #elif !defined( WORLD_PHOTO )
    // Less bare rock on slopes: without photos of the stone's grain, it would be a patchwork.
    bald -= 0.7 * slope;
  #endif
  vec3 cover = sward * mix( 1.0, 0.6, wall );
  // Most slopes are green whatever lies below: there, no rock is worked out.
  if ( bald + 0.8 * slope > -0.05 ) {
    #ifdef WORLD_PHOTO
      const float thinnestM = 0.5;
    #else
      const float thinnestM = 2.0;
    #endif
    vec3 at = vPlace + placeOrigin + aslant * mix( 0.25, 0.8, rockFar ) * chips;
    // Sea cliffs lean back. Moves the pattern with them, or its upright joints would run aslant across them.
    if ( vWl < 49.0 ) at.xz += vWl * ( 1.0 - smoothstep( 0.5, 0.68, face.y ) ) * face.y / max( dot( face.xz, face.xz ), 0.1 ) * face.xz;
    vec4 beds = rockStrata( at, face, 0.5 * rockTexel, thinnestM );
    float outcrop = smoothstep( -0.05, 0.05, bald + slope * min( 1.6 * ( beds.x - 1.0 ) + 0.5 * beds.z, 0.8 ) );
    #ifdef WORLD_PHOTO
      // Beds are seen on walls. Gentler rock is weathered, with cracks in it.
      float worn = smoothstep( 0.62, 0.76, lie.y );
      beds = mix( beds, vec4( 0.4 + 0.75 * rockTone, 0.0, 0.0, 0.0 ), worn );
    #endif
    // Rain has washed some of it pale and left the rest dark.
    float tone = clamp( 0.55 + aslant * 0.4 * chips.x + 1.4 * ( big - 0.5 ), 0.0, 1.0 );
    vec3 rock = mix( uRock2 * vec3( 0.72, 0.72, 0.75 ), uRock * vec3( 1.15, 1.11, 1.04 ), tone ) * beds.x * clamp( 1.0 + aslant * ( rockGrain - 1.0 ), 0.7, 1.3 );
    #ifdef WORLD_PHOTO
      // Sand has gathered in the rock's hollows.
      rock = mix( rock, 0.6 * uSand, 0.3 * worn * smoothstep( 0.48, 0.6, d4.a ) );
    #endif
    // Waves wet the foot of the rock.
    float wet = 1.0 - smoothstep( 2.4, 4.2, vWl - 4.0 * ( rockNoise - 0.3 ) );
    rock *= mix( vec3( 1.0 ), vec3( 0.36, 0.38, 0.4 ), wet * uFoam );
    cover = mix( cover, rock, outcrop );
    crag = outcrop * isFar;
    farRise = 0.85 * crag * beds.yzw;
  }
  diffuseColor.rgb = mix( diffuseColor.rgb, cover, isFar );
}
#ifdef TERRACES
  farRise += ( 1.0 - crag ) * terraceRise;
#endif`;

/** Colours far rock. Goes after `groundColour`, which sets the shares of rock and snow. */
export const farRockColour = /* glsl */ `
vec3 farRise = vec3( 0.0 );
float crag = 0.0;
#ifdef LOWLAND
  ${lowRock}
#else
  ${highRock}
#endif`;

export const farRockNormal = "\nnormal = rockNormal( normal, farRise );";

const farRockShade = /* glsl */ `
#if NUM_DIR_LIGHTS > 0
{
  // What stands out of a wall that faces away from the sun is in its shade.
  float sunSide = smoothstep( -0.05, 0.2, dot( nonPerturbedNormal, directionalLights[ 0 ].direction ) );
  reflectedLight.directDiffuse *= mix( 1.0, sunSide, crag );
  reflectedLight.directSpecular *= mix( 1.0, sunSide, crag );
  #ifdef SOIL_PHOTO
    // A low sun behind a wall would draw its outline in white.
    reflectedLight.directSpecular *= mix( 1.0, 0.7 * smoothstep( 0.1, 0.8, dot( nonPerturbedNormal, geometryViewDir ) ), crag );
    // A desert's floor lies in the sun before walls that don't, and lights them from below.
    if ( crag > 0.0 ) {
      vec3 up = viewMatrix[ 1 ].xyz;
      vec3 sun = directionalLights[ 0 ].direction;
      float sunUp = dot( sun, up );
      vec3 fromFloor = normalize( up * sunUp - sun - 0.5 * up );
      vec3 floorLight = directionalLights[ 0 ].color * mix( uSand, vec3( luminance( uSand ) ), 0.7 );
      totalEmissiveRadiance += 0.2 * crag * smoothstep( 0.0, 0.2, sunUp ) * max( dot( normal, fromFloor ), 0.0 ) * floorLight * BRDF_Lambert( diffuseColor.rgb );
    }
  #endif
}
#endif
// Snowy flanks see less of the sky, but the white valley lights them from below.
reflectedLight.indirectDiffuse *= 1.0 + 0.8 * snowW * ( 1.0 - smoothstep( 0.75, 1.0, placeNormal.y ) );`;
