export const gameTexts = {
};
