export const rideTalkTexts = {
  // Greetings and phrases
  Grüßen: "Greet",
  "Grüßen geht ab dem Start": "You can greet from the start on",
  Sprüche: "Phrases",
  "Grüße und Sprüche": "Greetings and phrases",
  "{name} grüßt dich": "{name} greets you",
  "Gruß an {name}": "Greeting to {name}",
  "Gruß an {n} Fahrer": "Greeting to {n} riders",
  "Gleich wieder": "In a moment",
  "Niemand in der Nähe": "Nobody nearby",
  // Fixed watts and the mini map
  "Feste Watt": "Fixed watts",
  "Feste Watt an": "Fixed watts on",
  "Feste Watt aus": "Fixed watts off",
  "jetzt aus": "now off",
  "Feste Leistung": "Fixed power",
  "{w} W weniger": "{w} W less",
  "{w} W mehr": "{w} W more",
  Menü: "Menu",
  Karte: "Map",
  Minikarte: "Mini map",
};
