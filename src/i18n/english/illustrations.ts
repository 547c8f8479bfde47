export const illustrationTexts = {
};
