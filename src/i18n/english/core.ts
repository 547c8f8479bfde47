export const coreTexts = {
  "Der lokale Dienst antwortet.": "The local service answers.",
  "Der lokale Dienst antwortet nicht.": "The local service does not answer.",
  "Suche den lokalen Dienst ...": "Looking for the local service ...",
  "Zurück": "Back",
  "Nicht verbunden": "Not connected",
  "Verbinde ...": "Connecting ...",
  "Verbunden": "Connected",
  "Verbinde neu ...": "Reconnecting ...",
  "Fehler": "Error",
};
