export const coreTexts = {
  Zurück: "Back",
  "Nicht verbunden": "Not connected",
  "Verbinde ...": "Connecting ...",
  Verbunden: "Connected",
  "Verbinde neu ...": "Reconnecting ...",
  Fehler: "Error",

  // Navigation and its popups
  Auswahl: "Selection",
  Eingabe: "Input",
  Abbrechen: "Cancel",
  Fertig: "Done",
  Umschalten: "Shift",
  Leerzeichen: "Space",
  Löschen: "Delete",
  Bewegen: "Move",
  "Wert ändern": "Change value",
  "Große Schritte": "Big steps",
  Ändern: "Change",
  Uhrzeit: "Time",
  Tag: "Day",
  Woche: "Week",
  "Liste öffnen": "Open list",
  Tastatur: "Keyboard",
  Taste: "Key",
  Übernehmen: "Apply",
  Auswählen: "Select",
  Blättern: "Page",

  // Names of screens
  Radwelt: "Ride world",
  Training: "Training",
  Verlauf: "History",
  Minispiele: "Mini-games",
  Ausfahrten: "Event rides",
  Gruppenfahrten: "Group rides",
  Fortschritt: "Progress",
  Einstellungen: "Settings",
  "Dieser Bereich lässt sich gerade nicht öffnen.": "This area can't be opened right now.",
  "Tarnwell antwortet noch nicht. Versuche es gleich noch einmal.":
    "Tarnwell doesn't answer yet. Try again in a moment.",

  // Home
  "Controller {n}/2": "Controllers {n}/2",
  "Deine letzte Fahrt steht im Verlauf.": "Your last ride is in your history.",
  "Deine letzte Fahrt wurde unterbrochen. Du findest sie im Verlauf.":
    "Your last ride was interrupted. You will find it in your history.",
  "Verbinde dein Rad": "Connect your bike",
  "Trainer, Controller und Pulsgurt einmal verbinden. Danach verbindet sich die App von selbst.":
    "Connect trainer, controllers and heart rate strap once. After that, the app connects by itself.",
  "Trainer, Controller und Pulsgurt verbinden, dann kann es losgehen.":
    "Connect trainer, controllers and heart rate strap, and you are ready to go.",
  "Geräte verbinden": "Connect devices",
  "Strecken und freie Fahrt": "Routes and free ride",
  "Fahre durch eine offene Welt mit Steigungen, Sammelobjekten und deinem Geist.":
    "Ride through an open world with climbs, things to collect and your ghost.",
  Losfahren: "Start riding",
  "Gemeinsam fahren": "Ride together",
  "Ausfahrten zu festen Zeiten. Alle starten zusammen.": "Rides at fixed times. Everyone starts together.",
  "Termine ansehen": "See upcoming rides",
  "Freie Fahrt, feste Watt, Workouts und FTP-Test.": "Free ride, fixed watts, workouts and FTP test.",
  "Deine Fahrten, Bestwerte und Export für Strava.": "Your rides, personal bests and export for Strava.",
  Mehr: "More",
  "Mit Freunden verabreden": "Plan a ride with friends",
  "Fahrten und Bestwerte": "Rides and personal bests",
  "Kurze Spiele für zwischendurch": "Short games for in between",
  "Verbinden und testen": "Connect and test",
  "Fahrer, Anzeige und Klang": "Rider, display and sound",
  "Training auf eigene Verantwortung. Bei Schwindel oder Schmerzen sofort aufhören.":
    "Train at your own risk. If you feel dizzy or have pain, stop at once.",
};
