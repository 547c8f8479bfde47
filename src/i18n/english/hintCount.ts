export const hintCountTexts = {
};
