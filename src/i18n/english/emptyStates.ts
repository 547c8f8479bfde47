export const emptyStateTexts = {
};
