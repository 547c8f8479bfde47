export const trainingLoadTexts = {
  // What a ride is called and what is said about it where it is shared
  "Freie Fahrt": "Free ride",
  "Nachtfahrt": "Night ride",
  "Morgenrunde": "Morning ride",
  "Mittagsrunde": "Lunch ride",
  "Nachmittagsrunde": "Afternoon ride",
  "Abendrunde": "Evening ride",
  "{km} km in {time}": "{km} km in {time}",
  "Ø Leistung {w} W · NP {np} W · {kj} kJ": "Avg. power {w} W · NP {np} W · {kj} kJ",
  "IF {if} · TSS {tss} · VI {vi}": "IF {if} · TSS {tss} · VI {vi}",
  "{m} Höhenmeter": "{m} m climbed",
  "Ø Puls {bpm}": "Avg. heart rate {bpm}",
  "Effizienz {ef}": "Efficiency {ef}",
  "Entkopplung {pct} %": "Decoupling {pct}%",
  "Ø Trittfrequenz {rpm}": "Avg. cadence {rpm}",
  "Meiste Zeit: {list}": "Most time: {list}",
  "Neue Bestwerte: {list}": "New personal bests: {list}",
  "Beste Werte: {list}": "Best values: {list}",
  "Gefahren mit Tarnwell": "Ridden with Tarnwell",

  // Ride files
  "Datei gespeichert. Jetzt bei Strava hochladen.": "File saved. Now upload it to Strava.",
  "Datei geteilt.": "File shared.",
  "Abgebrochen.": "Cancelled.",
  "Dateien speichern geht in dieser App-Version noch nicht. Titel und Text kannst du schon kopieren.": "This version of the app can't save files yet. You can already copy title and text.",
};
