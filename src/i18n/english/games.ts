export const gameTexts = {
  "{n} von 3 Sternen": "{n} of 3 stars",
};
