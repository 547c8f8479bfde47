export const hintCountTexts = {
  "1 Hinweis": "1 hint",
};
