export const cityRouteTexts = {
};
