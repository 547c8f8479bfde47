export const settingsTexts = {
};
