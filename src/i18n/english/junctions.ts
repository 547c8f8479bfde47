export const junctionTexts = {
};
