export const coreTexts = {
  "Der lokale Dienst antwortet.": "The local service answers.",
  "Der lokale Dienst antwortet nicht.": "The local service does not answer.",
  "Suche den lokalen Dienst ...": "Looking for the local service ...",
};
