export const trainingLoadTexts = {
};
