/** File below assets/ → what makes its bytes. Each family has a table of these, `recipes`, in its file recipes.ts. */
export type Recipes = Readonly<Record<string, () => Uint8Array | Promise<Uint8Array>>>;
