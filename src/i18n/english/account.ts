export const accountTexts = {
};
