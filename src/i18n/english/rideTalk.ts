export const rideTalkTexts = {
};
