export const eventTexts = {
};
