import { chunkPatch } from "../../shaders/chunkPatch";
import { type ColorGrade, colorGradeFor } from "./colorGrade";
import { finiteColourChunk } from "./finiteGuard";

const placeholder = "vec3 CustomToneMapping( vec3 color ) { return color; }";

const vec3 = (values: readonly number[]) => `vec3( ${values.map((value) => value.toFixed(4)).join(", ")} )`;

/**
 * At night, what is grey turns blue and dull. Paint and all that a lamp lights keep their hue, as they do for eyes that
 * are used to moonlight. Otherwise an orange jersey would be pink, and bark below a lamp terracotta. Paint keeps some
 * strength as well; leaves, sky and what is nearly black don't, and lamps glare.
 */
const ownHue = /* glsl */ `
  vec3 hue = finite * vec3( 1.15, 1.08, 0.8 ) + 0.0001;
  hue = sqrt( hue / max( hue.r, max( hue.g, hue.b ) ) );
  float pale = min( hue.r, min( hue.g, hue.b ) );
  float paint = smoothstep( 0.35, 0.65, 1.0 - pale ) * ( 1.0 - min( hue.r, hue.g ) );
  float kept = max( paint, smoothstep( 0.4, 0.6, hue.r - hue.b ) );
  vec3 shown = sqrt( c );
  float top = max( shown.r, max( shown.g, shown.b ) );
  float low = min( shown.r, min( shown.g, shown.b ) );
  kept *= 1.0 - smoothstep( 0.55, 0.85, low );
  low = mix( low, min( low, top * pale ), paint * smoothstep( 0.2, 0.5, top ) );
  shown = mix( shown, low + ( top - low ) * ( hue - pale ) / max( 1.0 - pale, 0.001 ), kept );
  c = shown * shown;`;

/**
 * `fill` is how much light dark things gain, as a multiple of their own: 1 doubles it. They also lose colour, as all
 * eyes see little colour in the dark.
 */
type Toning = ColorGrade & { fill: number };

const lightenDarkness = (fill: number) => /* glsl */ `
  float own = max( dot( color, vec3( 0.2126, 0.7152, 0.0722 ) ), 0.0 );
  float dark = ${fill.toFixed(4)} * exp( -12.5 * toneMappingExposure * own );
  color = mix( own * vec3( 0.92, 1.02, 1.06 ), color, 1.0 / ( 1.0 + 0.5 * dark ) ) * ( 1.0 + dark );`;

/**
 * Film curve, contrast, colourfulness above all for dull colours, olive instead of neon greens, white instead of grey
 * clouds, warm lights over cool shadows, lifted blacks. Only greens with red in them turn olive, as leaves and grass
 * have: paint and lamps keep theirs.
 */
function gradedToneMapping({ saturation, vibrance, contrast, warmth: w, lift, tint, liftTint, fill }: Toning): string {
  // Only night grades give the darkest tones a colour.
  const isNight = liftTint !== undefined;
  return /* glsl */ `${finiteColourChunk}
vec3 CustomToneMapping( vec3 color ) {
  vec3 finite = finiteColour( color );
  color = finite;${fill > 0 ? lightenDarkness(fill) : ""}
  vec3 c = ACESFilmicToneMapping( color );
  vec3 p = sqrt( max( c, 0.0 ) );
  p = mix( p, p * p * ( 3.0 - 2.0 * p ), ${contrast.toFixed(4)} );
  c = p * p;
  float light = dot( c, vec3( 0.2126, 0.7152, 0.0722 ) );
  float chroma = max( c.r, max( c.g, c.b ) ) - min( c.r, min( c.g, c.b ) );
  vec2 others = c.rb / max( c.g, 0.0001 );
  float leaf = smoothstep( 0.05, 0.25, others.x ) * ( 1.0 - smoothstep( 0.9, 1.6, others.x ) ) * ( 1.0 - smoothstep( 0.7, 0.95, others.y ) );
  c = mix( vec3( light ), c, ${saturation.toFixed(4)} + ${vibrance.toFixed(4)} * ( 1.0 - smoothstep( 0.0, 0.6, chroma ) ) - 0.2 * leaf );
  c += vec3( 0.27, -0.48, 0.0 ) * leaf * max( c.g - max( c.r, c.b ), 0.0 );
  c += 0.6 * c * c * c * ( 1.0 - c );
  c *= mix( ${vec3([1 - 0.6 * w, 1 - 0.1 * w, 1 + w])}, ${vec3([1 + 0.7 * w, 1 + 0.15 * w, 1 - 0.8 * w])}, smoothstep( 0.04, 0.5, light ) );
  c = c * ( 1.0 - ${lift.toFixed(4)} * ( 1.0 - c ) ) + ${vec3((liftTint ?? [1, 1, 1]).map((factor) => 0.06 * lift * factor))};
  c = clamp( c * ${vec3(tint ?? [1, 1, 1])}, 0.0, 1.0 );${isNight ? ownHue : ""}
  return c;
}`;
}

const patchToneMapping = chunkPatch<Toning>("tone mapping", {
  edit: (chunk, grade) => chunk("tonemapping_pars_fragment").replace(placeholder, gradedToneMapping(grade)),
  samples: () =>
    [
      colorGradeFor("lake"),
      colorGradeFor("winter", { time: "night", weather: "rain", replaceSky: true, storm: 0.8 }),
    ].map((grade) => ({ ...grade, fill: 1 })),
});

let undo = () => {};

/**
 * The program's own tone mapping, for all materials compiled from now on. The renderer must be set to
 * `CustomToneMapping`.
 */
export function installToneMapping(grade: ColorGrade, fill = 0): void {
  const undoLast = undo;
  try {
    undo = patchToneMapping({ ...grade, fill });
  } catch (error) {
    console.warn("The picture keeps the renderer's own colours.", error);
    return;
  }
  undoLast();
}

export function restoreToneMapping(): void {
  undo();
  undo = () => {};
}
