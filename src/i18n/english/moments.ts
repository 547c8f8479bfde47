/** What a ride celebrates. */
export const momentTexts = {
  "Überraschung entdeckt!": "Surprise found!",
  "Letzte Runde": "Last lap",
  "Vor der Bestzeit!": "Ahead of your best!",
  "{s} s schneller": "{s} s faster",
  "Im Windschatten": "In the slipstream",
  "Spart Kraft": "Saves energy",
  "Abzweig gewählt": "Side road taken",
  "Überholt!": "Passed!",
  "Rundenrekord!": "Lap record!",
  "Schnellste Runde": "Fastest lap",
  "Runde {n}": "Lap {n}",
};
