export const routeChoiceTexts = {
};
