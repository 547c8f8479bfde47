export const illustrationTexts = {
  "Radfahrer jubelt nach dem Training": "Cyclist cheering after training",
};
