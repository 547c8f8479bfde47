export const rideTalkTexts = {
  // Fixed watts and the mini map
  "Feste Watt": "Fixed watts",
  "Feste Watt an": "Fixed watts on",
  "Feste Watt aus": "Fixed watts off",
  "Feste Leistung": "Fixed power",
  "{w} W weniger": "{w} W less",
  "{w} W mehr": "{w} W more",
  "Menü": "Menu",
  "Karte": "Map",
  "Minikarte": "Mini map",
};
