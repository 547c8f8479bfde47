export const trainingTexts = {
};
