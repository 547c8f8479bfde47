import { animals } from "./animals";
import { propModels } from "./propModels";
import type { PropSpec } from "./propSpec";
import { sceneryCatalog } from "./sceneryCatalog";

/** All of the catalog, and the light forms of its animals. */
export const catalogPropSpecs: ReadonlyMap<string, PropSpec> = new Map([
  ...animals.flatMap(({ lowName, heightM }) => (lowName ? [[lowName, { name: lowName, h: heightM }] as const] : [])),
  ...sceneryCatalog.map(({ name, heightM }) => [name, { name, h: heightM }] as const),
]);

const props = new Map<string, PropSpec>(Object.values(propModels).map((spec) => [spec.name, spec]));
const variants = new Map<string, PropSpec>();

/** A model in other colours, such as a person in other clothes. Variant 0 looks as the model was made. */
export function variantSpec(name: string, variant: number, heightM: number): PropSpec {
  const full = `${name}#${variant}`;
  const known = variants.get(full);
  if (known?.h === heightM) return known;
  const spec = { name: full, h: heightM };
  variants.set(full, spec);
  return spec;
}

export function baseModelName(name: string): string {
  return name.split("#", 1)[0];
}

/** In which size a model is placed; undefined for one that nobody places. */
export function modelSpec(name: string): PropSpec | undefined {
  return props.get(name) ?? catalogPropSpecs.get(name) ?? variants.get(name);
}
