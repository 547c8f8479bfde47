export const eventTexts = {
  // The list
  Abendrennen: "Evening race",
  Probefahrt: "Test ride",
  Ausfahrt: "Event ride",
  "Feste Termine": "Fixed times",
  "Gemeinsam an den Start": "Start together",
  "Alle starten gleichzeitig, im Ziel gibt es eine Ergebnisliste.":
    "Everyone starts at the same time, and there is a list of results at the finish.",
  "Events gibt es hier ohne Mitfahrer. Du fährst mit Begleitern.":
    "Events have no other riders here. You ride with companions.",
  "Online fahren ist ausgeschaltet. Du fährst mit Begleitern.":
    "Online riding is switched off. You ride with companions.",
  "Gerade keine Verbindung. Ohne Verbindung fährst du mit Begleitern.":
    "No connection right now. Without one you ride with companions.",
  "Nächste Termine": "Next events",
  "Gerade keine Termine": "No events right now",
  "Neue Termine erscheinen hier von selbst.": "New events appear here by themselves.",
  "Der Wartebereich öffnet 15 Minuten vor dem Start. Einsteigen geht bis 10 Minuten nach dem Start.":
    "The waiting area opens 15 minutes before the start. You can join until 10 minutes after the start.",
  "{km} km": "{km} km",
  "in {t}": "in {t}",
  "Start in {t}": "Start in {t}",
  "Läuft seit {m} min, Einstieg noch möglich": "Started {m} min ago, you can still join",
  "{r} angemeldet, {h} da": "{r} registered, {h} here",
  Einsteigen: "Jump in",
  Angemeldet: "Registered",
  Anmelden: "Register",
  // Waiting for the start, and the finish
  "Gruppe {a} bis {b} W/kg": "Group {a} to {b} W/kg",
  Rennen: "Race",
  "Alle starten gleichzeitig.": "Everyone starts at the same time.",
  "Die Fahrt läuft schon, du steigst gleich ein.": "The ride is under way, you will join in a moment.",
  "Noch niemand sonst da": "Nobody else here yet",
  "Begleiter vom Computer: {names}": "Computer companions: {names}",
  "{n} weitere da": "{n} more here",
  "Ohne Verbindung: du fährst mit Begleitern.": "No connection: you ride with companions.",
  "Gruppe kommt im Ziel an": "A group arrives at the finish",
  Ergebnis: "Results",
  Bot: "Bot",
  "Noch unterwegs": "Still on their way",
  "Mit dabei": "Rode along",
  später: "later",
  Fertig: "Done",
  "Später eingestiegen: deine Zeit läuft ab deinem Start.": "Joined late: your time runs from your own start.",
  "Ohne Verbindung gibt es nur deine Zeit.": "Without a connection there is only your own time.",
  "Die anderen sind noch unterwegs. Die Liste füllt sich von selbst.":
    "The others are still on their way. The list fills by itself.",
  "Event ist nicht mehr offen": "The event is no longer open",
  "Allein fahren": "Ride alone",
};
