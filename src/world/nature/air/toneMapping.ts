import { chunkPatch } from "../../shaders/chunkPatch";
import { type ColorGrade, colorGradeFor } from "./colorGrade";
import { finiteColourChunk } from "./finiteGuard";

const placeholder = "vec3 CustomToneMapping( vec3 color ) { return color; }";

const vec3 = (values: readonly number[]) => `vec3( ${values.map((value) => value.toFixed(4)).join(", ")} )`;

/** Where a grade asks for more contrast, only its lights get it: asphalt beside snow would be black. */
const mostInShadow = 0.45;

/** Off every grade's saturation. The film curve strengthens colours by itself. */
const calmer = 0.18;

/**
 * At night, what is grey turns blue and dull. Paint and all that a lamp lights keep their hue, as eyes see it that are used to moonlight: else an orange
 * jersey is pink, and bark below a lamp terracotta. Paint keeps some strength as well; leaves, sky and what is nearly black don't, and lamps glare.
 */
const ownHue = /* glsl */`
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

/** `fill` is how much of their own light dark things get again. They lose colour, as in all eyes. */
type Toning = ColorGrade & { fill: number };

/**
 * Film curve, contrast, colourfulness but for greys and what glares already, olive instead of emerald greens, clearer whites, warm lights over cool shadows, lifted blacks.
 * Only greens with red in them turn olive, as leaves and grass have: paint and lamps keep theirs.
 */
function gradedToneMapping({ saturation, vibrance, contrast, warmth: w, lift, tint, liftTint, fill }: Toning): string {
  // Only then do the darkest tones have a colour.
  const isNight = liftTint !== undefined;
  return /* glsl */`${finiteColourChunk}
vec3 CustomToneMapping( vec3 color ) {
  vec3 finite = finiteColour( color );
  color = finite;
  float own = max( dot( color, vec3( 0.2126, 0.7152, 0.0722 ) ), 0.0 );
  float dark = ${fill.toFixed(4)} * exp( -12.5 * toneMappingExposure * own );
  color = mix( own * vec3( 0.92, 1.02, 1.06 ), color, 1.0 / ( 1.0 + 0.5 * dark ) ) * ( 1.0 + dark );
  vec3 c = ACESFilmicToneMapping( color );
  vec3 p = sqrt( max( c, 0.0 ) );
  p = mix( p, p * p * ( 3.0 - 2.0 * p ), mix( vec3( ${Math.min(contrast, mostInShadow).toFixed(4)} ), vec3( ${contrast.toFixed(4)} ), step( 0.5, p ) ) );
  c = p * p;
  float light = dot( c, vec3( 0.2126, 0.7152, 0.0722 ) );
  float most = max( c.r, max( c.g, c.b ) );
  float chroma = ( most - min( c.r, min( c.g, c.b ) ) ) / max( most, 0.0001 );
  c = mix( vec3( light ), c, ${(saturation - calmer).toFixed(4)} + ${vibrance.toFixed(4)} * ( 1.0 - smoothstep( 0.0, 0.6, chroma ) ) * smoothstep( 0.04, 0.24, chroma ) - 0.06 * smoothstep( 0.6, 0.95, chroma ) );
  float leaf = max( c.g - max( c.r, c.b ), 0.0 ) * smoothstep( 0.1, 0.45, c.r / max( c.g, 0.0001 ) );
  c += vec3( 0.17, -0.3, 0.0 ) * leaf;
  c += 0.6 * c * c * c * ( 1.0 - c );
  c *= mix( ${vec3([1 - 0.3 * w, 1, 1 + 0.3 * w])}, ${vec3([1 + 0.35 * w, 1 + 0.15 * w, 1 - 0.4 * w])}, smoothstep( 0.04, 0.5, light ) );
  c = c * ${(1 - 0.06 * lift).toFixed(4)} + ${vec3((liftTint ?? [1, 1, 1]).map((factor) => 0.06 * lift * factor))};
  c = clamp( c * ${vec3(tint ?? [1, 1, 1])}, 0.0, 1.0 );${isNight ? ownHue : ""}
  return c;
}`;
}

const patchToneMapping = chunkPatch<Toning>("tone mapping", {
  edit: (chunk, grade) => chunk("tonemapping_pars_fragment").replace(placeholder, gradedToneMapping(grade)),
  samples: () => [colorGradeFor("lake"), colorGradeFor("winter", { time: "night", weather: "rain", replaceSky: true, storm: 0.8 })].map((grade) => ({ ...grade, fill: 1 })),
});

let undo = () => {};

/** The program's own tone mapping, for all materials compiled from now on. The renderer must be set to `CustomToneMapping`. */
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
