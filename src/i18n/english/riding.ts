export const ridingTexts = {
};
