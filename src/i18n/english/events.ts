export const eventTexts = {
  // Waiting for the start, and the finish
  "Gruppe {a} bis {b} W/kg": "Group {a} to {b} W/kg",
  "Rennen": "Race",
  "Alle starten gleichzeitig.": "Everyone starts at the same time.",
  "Noch niemand sonst da": "Nobody else here yet",
  "{n} weitere da": "{n} more here",
  "Ohne Verbindung: du fährst mit Begleitern.": "No connection: you ride with companions.",
  "Gruppe kommt im Ziel an": "A group arrives at the finish",
  "Ergebnis": "Results",
  "Bot": "Bot",
  "später": "later",
  "Fertig": "Done",
  "Später eingestiegen: deine Zeit läuft ab deinem Start.": "Joined late: your time runs from your own start.",
  "Ohne Verbindung gibt es nur deine Zeit.": "Without a connection there is only your own time.",
  "Die anderen sind noch unterwegs. Die Liste füllt sich von selbst.": "The others are still on their way. The list fills by itself.",
  "Event ist nicht mehr offen": "The event is no longer open",
};
