import type { IUniform, MeshStandardMaterial } from "three";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { declareRoadSmear } from "../../shaders/motionSmear";
import { materialPatch } from "../../shaders/shaderPatch";
import { bothMaps } from "./surfaceSmear";

interface Setts {
  smear: IUniform<number>;
  mapPerM: number;
  normalPerM: number;
  /** Mean brightness of the map. */
  mean: number;
}

const width = (2 * roadHalfWidthM).toFixed(1);
/** How much of paving is joints, on average. */
const jointShare = 0.3;

const declarations = /* glsl */ `
// Two waves along the road, from -1 to 1, which repeat after 'periodM'. Periods have to fit into the length after which
// texture coordinates begin anew.
vec2 settsWave( float alongM, vec2 periodM, vec2 from ) { return sin( 6.2832 * ( fract( alongM / periodM ) + from ) ); }
// Metres by which stones are moved out of straight rows: into six arcs side by side, and not along a ruler.
vec2 settsOffM( vec2 m ) {
  float arc = 2.0 * fract( 6.0 * m.x / ${width} ) - 1.0;
  vec2 wave = settsWave( m.y, vec2( 1.6, 3.6 ), vec2( 0.31, 0.19 ) * m.x );
  vec2 cross = settsWave( m.y, vec2( 2.4, 0.9 ), vec2( 0.57, -0.43 ) * m.x );
  return vec2( 0.016 * wave.x + 0.008 * cross.y, 0.17 * arc * arc + 0.014 * wave.y + 0.012 * cross.x );
}
// Stones are worn round, not bevelled: their slopes are read a little blurred, and are half as steep.
vec4 settsSlopes( sampler2D tex, vec2 uv, float perM ) {
  vec2 gx = dFdx( uv );
  vec2 gy = dFdy( uv );
  smearGrads( vec2( 0.0, uSmearM * perM ), gx, gy );
  return mix( vec4( 0.5, 0.5, 1.0, 1.0 ), textureGrad( tex, uv, gx + vec2( 0.008, 0.0 ), gy + vec2( 0.0, 0.008 ) ), 0.55 );
}
// Where two arcs meet, a seam leads away from the rider: far off, it is as wide as a pixel, and fainter.
float settsSeam( float x, float pixelM ) {
  float halfM = 0.06 + pixelM;
  float besideM = ${width} / 6.0 * ( 0.5 - abs( fract( 6.0 * x / ${width} ) - 0.5 ) );
  return 0.06 / halfM * ( 1.0 - smoothstep( 0.4 * halfM, 1.6 * halfM, besideM ) );
}`;

const colour = (mapPerM: string, mean: string) => /* glsl */ `
vec2 settsM = vMapUv / ${mapPerM};
vec2 settsOff = settsOffM( settsM );
vec2 settsPixelM = vec2( length( vec2( dFdx( settsM.x ), dFdy( settsM.x ) ) ), length( vec2( dFdx( settsM.y ), dFdy( settsM.y ) ) ) + uSmearM );
vec2 settsUv = vMapUv + ${mapPerM} * settsOff;
vec3 setts = smearTex( map, settsUv, ${mapPerM} ).rgb;
// Seen along the road, a stone is soon lower than a pixel. There, one row stands for three: otherwise, paving would look as plain as asphalt from a few metres ahead on.
vec3 settsRows = smearTex( map, settsUv * vec2( 1.0, 1.0 / 3.0 ), ${mapPerM} / 3.0 ).rgb;
setts = mix( setts, settsRows, smoothstep( 0.025, 0.07, settsPixelM.y ) );
float settsGrey = dot( setts, vec3( 0.2126, 0.7152, 0.0722 ) );
float besideM = abs( settsM.x - 0.5 * ${width} );
float blurred = smoothstep( 0.09, 0.36, settsPixelM.y );
// Large, soft spots. They get fainter where stones can't be told apart: there, they would be smears.
vec2 settsSpots = ( 1.0 - 0.6 * blurred ) * settsWave( settsM.y, vec2( 14.4, 4.8 ), vec2( 0.11, -0.23 ) * settsM.x + 0.5 * settsOff.yx );
float spots = 0.5 + 0.25 * ( settsSpots.x + settsSpots.y );
// Tyres polish two tracks on either side, here more and there less. Only a little: where single stones blur, pale tracks look like spilled milk.
vec2 toTrack = ( besideM + 0.12 * settsSpots.x - vec2( 1.35, 2.95 ) ) / 0.45;
float polished = dot( exp( - toTrack * toTrack ), vec2( 0.25 + 0.75 * spots ) );
// Sand lies between the stones, and moss where no wheel comes.
float joint = 1.0 - smoothstep( 0.56, 0.72, settsGrey / ${mean} );
// Farther off, each pixel has its share of joints.
joint = mix( joint, ${jointShare}, blurred );
float mossy = clamp( smoothstep( 0.4, 0.8, spots + 0.4 * smoothstep( 3.2, 4.6, besideM ) ) - polished, 0.0, 1.0 );
setts = mix( setts, vec3( settsGrey ) * vec3( 1.03, 1.0, 0.95 ), 0.5 ) * mix( 1.12, 1.2, polished ) * ( 0.92 + 0.16 * spots );
setts = mix( setts, ${mean} * mix( vec3( 1.3, 1.12, 0.84 ), vec3( 0.72, 0.86, 0.34 ), mossy ), 0.85 * joint );
setts *= 1.0 - 0.25 * smoothstep( 0.03, 0.12, settsPixelM.y ) * settsSeam( settsM.x, settsPixelM.x );
diffuseColor.rgb *= setts;`;

const lay = materialPatch<Setts>("setts", {
  key: ({ mapPerM, normalPerM, mean }) => `tw-setts-${mapPerM.toFixed(6)}-${normalPerM.toFixed(6)}-${mean.toFixed(4)}`,
  edit(shader, { smear, mapPerM, normalPerM, mean }) {
    declareRoadSmear(shader, smear);
    shader.fragment.declare(declarations);
    shader.fragment.replace("#include <map_fragment>", colour(mapPerM.toFixed(6), mean.toFixed(4)));
    shader.fragment.after(
      "#include <roughnessmap_fragment>",
      "roughnessFactor = min( 1.0, mix( 1.15, 1.05, polished ) * roughnessFactor );",
    );
    const perM = normalPerM.toFixed(6);
    shader.fragment.replace(
      "texture2D( normalMap, vNormalMapUv )",
      `settsSlopes( normalMap, vNormalMapUv + ${perM} * settsOff, ${perM} )`,
    );
  },
  samples: () => [addSetts(bothMaps(), { value: 0 }, 2.4, 0.2)],
});

/**
 * Draws paving of rows in arcs, with sand and moss between worn stones. Like `addStoneSmear`, it blurs along the road
 * and has to be applied again after the textures were replaced. `mean` is the map's mean luminance.
 */
export function addSetts<M extends MeshStandardMaterial>(
  material: M,
  smear: IUniform<number>,
  unitM: number,
  mean: number,
): M {
  return lay(material, {
    smear,
    mapPerM: (material.map?.repeat.y ?? 1) / unitM,
    normalPerM: (material.normalMap?.repeat.y ?? 1) / unitM,
    mean,
  });
}
