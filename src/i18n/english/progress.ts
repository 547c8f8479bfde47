export const progressTexts = {
};
