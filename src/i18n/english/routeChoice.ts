export const routeChoiceTexts = {
  "Strecke wählen": "Choose a route",
  Hm: "m",
  "{hm} Hm": "{hm} m up",
  Bergauf: "Uphill",
  "Noch keine Bestzeit": "No best time yet",
  Keine: "None",
  Länge: "Length",
  Anstieg: "Ascent",
  Rundkurs: "Loop course",
  "{n} Runden": "{n} laps",
  "Kein Trainer verbunden": "No trainer connected",
  "Ohne Rad testen": "Try without a bike",
  "Trainer verbinden": "Connect trainer",
  "Simulator verbunden": "Simulator connected",
  Schwer: "Hard",

  // Landscapes
  Seen: "Lakes",
  Hügel: "Hills",
  Berge: "Mountains",
  Küste: "Coast",
  Weinland: "Wine country",
  Canyon: "Canyon",
  Winter: "Winter",
  Felder: "Fields",
  Stadt: "City",

  // Options
  Fahrt: "Ride",
  Welt: "World",
  Runden: "Laps",
  Begleiter: "Companions",
  Geist: "Ghost",
  Sammelringe: "Rings",

  // Controls
  "Lenken, Abzweig wählen": "Steer, choose a turn-off",
  Schalten: "Shift gears",
  "Verlauf ein/aus": "History on/off",
  "Zeitraum 5 oder 10 min": "Time span 5 or 10 min",
  "Feste Watt an/aus": "Fixed watts on/off",
  "Watt ändern (feste Watt)": "Change watts (fixed watts)",
  "Ohne Controller: links oder rechts ins Bild halten zum Lenken, auf „Gang“ oben oder unten tippen zum Schalten. Die Ansicht wechselst du in der Pause.":
    'Without a controller: hold the left or right of the picture to steer, tap the top or bottom of "Gear" to shift. Change the view during a pause.',
};
