export const skyTexts = {
};
