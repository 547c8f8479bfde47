export const deviceTexts = {
  // The screen
  Geräte: "Devices",
  "Widerstand ist niedrig gestellt, weil ein Controller fehlt oder die App im Hintergrund war.":
    "The resistance is set low because a controller is missing or the app was in the background.",
  OK: "OK",
  "Deine Geräte": "Your devices",
  Trainer: "Trainer",
  "Gerade kommt er vom Trainer.": "Right now it comes from the trainer.",
  "Steuert den Widerstand": "Controls the resistance",
  "Dieses Gerät misst nur. Den Widerstand stellst du am Trainer selbst ein.":
    "This device only measures. Set the resistance on the trainer itself.",
  Controller: "Controllers",
  "Schalten, lenken, Menü bedienen": "Shift, steer, use the menu",
  "{n} von 2 verbunden": "{n} of 2 connected",
  "Zweiten verbinden": "Connect second",
  Vibrieren: "Vibrate",
  Pulsgurt: "Heart rate strap",
  "Optional. Ohne Gurt nutzt die App den Puls vom Trainer, falls vorhanden.":
    "Optional. Without a strap the app uses the trainer's heart rate, if there is one.",
  Trittsensor: "Cadence sensor",
  "Dein Trainer meldet keine Trittfrequenz. Die App schätzt sie aus Tempo und Übersetzung. Genauer wird es mit einem Trittsensor.":
    "Your trainer reports no cadence. The app estimates it from speed and gearing. A cadence sensor is more accurate.",
  Optional: "Optional",
  "U/min": "rpm",
  Verbinden: "Connect",
  Trennen: "Disconnect",
  Suchen: "Search",
  "Suche stoppen": "Stop search",
  "Gefundene Geräte": "Devices found",
  Sensor: "Sensor",
  links: "left",
  rechts: "right",
  "Suche läuft ...": "Searching ...",
  "Controller einschalten: eine Taste drücken, bis die Lampe blinkt.":
    "To switch a controller on, press a button until its light blinks.",
  "Statt eines Trainers geht auch ein Leistungsmesser, dann ohne Widerstandssteuerung.":
    "A power meter works in place of a trainer, too, but without control of the resistance.",
  Mehr: "More",
  "Ohne Geräte ausprobieren": "Try it without devices",
  "Simulierte Geräte zeigen, wie sich die App beim Fahren anfühlt.":
    "Simulated devices show how the app feels while you ride.",
  "Simulierter Trainer": "Simulated trainer",
  "Simulierte Controller": "Simulated controllers",
  Protokoll: "Log",
  "Hilft bei der Fehlersuche. Mit Kopieren kannst du es weitergeben.": "Helps to find faults. Copy it to pass it on.",
  Anhalten: "Pause",
  Weiter: "Continue",
  Kopieren: "Copy",
  Kopiert: "Copied",
  "Noch keine Einträge.": "No entries yet.",

  // Trying out the trainer
  Testen: "Test",
  Leistung: "Power",
  Trittfrequenz: "Cadence",
  "Trittfrequenz (geschätzt)": "Cadence (estimated)",
  "Tempo Trainer": "Trainer speed",
  Puls: "Heart rate",
  Modus: "Mode",
  Frei: "Free",
  ERG: "ERG",
  Steigung: "Grade",
  Stufe: "Level",
  Gänge: "Gears",
  "Zielleistung {w} W": "Target power {w} W",
  "Steigung {g} %": "Grade {g} %",
  "Widerstandsstufe {l}": "Resistance level {l}",
  Leichter: "Easier",
  Schwerer: "Harder",
  Gang: "Gear",
  "Tempo virtuell {v} km/h": "Virtual speed {v} km/h",
  "Steigung der Strecke {g} %": "Grade of the road {g} %",
  "Schalten mit den Controllern: rechts schwerer, links leichter.":
    "Shifting with the controllers: right harder, left easier.",
  Simulator: "Simulator",
  "Eigene Leistung {w} W": "Your power {w} W",
  "Trittfrequenz {c} U/min": "Cadence {c} rpm",
  Erweitert: "Advanced",
  "Gesendet:": "Sent:",
  bestätigt: "confirmed",
  "Ø Antwort {ms} ms": "Avg. response {ms} ms",
  "Reaktion messen": "Measure response",
  "Sprung auf {w} W läuft ...": "Step to {w} W is running ...",
  "90 % des Sprungs nach {ms} ms": "90 % of the step after {ms} ms",

  // What a trainer tells of itself
  Hersteller: "Manufacturer",
  Modell: "Model",
  Funktionen: "Functions",
  Leistungsbereich: "Power range",
  Widerstandsbereich: "Resistance range",
  Steuerung: "Control",
  nein: "no",
  Art: "Kind",
  Leistungsmesser: "Power meter",

  // Trying out the controllers
  "Drück die Tasten: Jede Taste leuchtet auf und bekommt einen Haken.":
    "Press the buttons: each one lights up and gets a tick.",
  "Simulator links": "Simulator left",
  "Simulator rechts": "Simulator right",
  "Seite unbekannt": "Side unknown",
  unverschlüsselt: "unencrypted",
  verschlüsselt: "encrypted",
  "Akku {p} %": "Battery {p} %",
  "Drück eine Taste, dann erkennt die App die Seite.": "Press a button, and the app recognises the side.",
  Paddel: "Paddle",
  Bremse: "Brake",
  "Controller links": "Left controller",
  "Controller rechts": "Right controller",
  Schaltknopf: "Shift button",
  "Menü bewegen": "Move in the menu",
  "Leichter schalten": "Shift easier",
  "Nach links lenken": "Steer left",
  "Ansicht wechseln": "Change view",
  halten: "hold",
  Spezial: "Special",
  "Schwerer schalten": "Shift harder",
  "Nach rechts lenken": "Steer right",
  "Alle Tasten geprüft": "All buttons checked",
  "{n} von {m} geprüft": "{n} of {m} checked",

  // The help card
  "Alles bereit": "All set",
  "1 Hinweis": "1 hint",
  "{n} Hinweise": "{n} hints",
  App: "App",
  "Bluetooth verfügbar": "Bluetooth available",

  // What keeps devices from working
  "Tarnwell ist doppelt offen": "Tarnwell is open twice",
  "Schließe die anderen Tabs mit Tarnwell. Sonst blockieren sich die Bluetooth-Verbindungen.":
    "Close the other tabs with Tarnwell, or they will block each other's Bluetooth connections.",
  "Kein Bluetooth auf iPhone und iPad": "No Bluetooth on iPhone and iPad",
  "Öffne Tarnwell in der kostenlosen App Bluefy, oder teste mit dem Simulator.":
    "Open Tarnwell in the free app Bluefy, or try it with the simulator.",
  "Dieser Browser kann kein Bluetooth": "This browser has no Bluetooth",
  "Öffne Tarnwell in Chrome oder Edge. Ohne Geräte geht der Simulator.":
    "Open Tarnwell in Chrome or Edge. The simulator works without devices.",
  "Unsichere Adresse": "Insecure address",
  "Bluetooth geht nur über eine sichere Adresse mit https.": "Bluetooth only works on a secure address with https.",
  "Bluetooth ist im Browser abgeschaltet": "Bluetooth is switched off in the browser",
  "In Brave die Adresse brave://flags öffnen, „Web Bluetooth“ einschalten und neu starten. Einfacher: Chrome oder Edge.":
    'In Brave open the address brave://flags, switch on "Web Bluetooth" and restart. Easier: Chrome or Edge.',
  "In Chrome die Adresse chrome://flags öffnen, „Experimental Web Platform features“ einschalten und neu starten.":
    'In Chrome open the address chrome://flags, switch on "Experimental Web Platform features" and restart.',
  "Bluetooth ist aus": "Bluetooth is off",
  "Schalte Bluetooth am Gerät ein.": "Switch on Bluetooth on this device.",
  "Trainer antwortet nicht": "The trainer does not answer",
  "Schließe andere Apps und Tabs, die den Trainer nutzen (auch am Handy). Schalte Bluetooth aus und wieder ein, nimm den Trainer kurz vom Strom und verbinde neu.":
    "Close other apps and tabs that use the trainer (on your phone, too). Switch Bluetooth off and on again, unplug the trainer for a moment, and connect again.",
  "Keine Messwerte vom Trainer": "No values from the trainer",
  "Tritt kurz in die Pedale. Kommt weiter nichts, trenne den Trainer und verbinde neu.":
    "Pedal for a moment. If still nothing comes, disconnect the trainer and connect again.",
  "Controller antwortet nicht": "The controller does not answer",
  "Drück eine Taste am Controller, bis das Licht blinkt. Dann neu wählen.":
    "Hold a button on the controller until its light blinks. Then choose it again.",
  "Verbindung bricht ab": "The connection keeps dropping",
  "Stell den Rechner oder das Handy näher an die Geräte und prüfe die Akkus. USB-3-Geräte und WLAN-Router in der Nähe stören Bluetooth.":
    "Move the computer or phone closer to the devices and check their batteries. USB 3 devices and Wi-Fi routers nearby disturb Bluetooth.",
  "Noch kein Puls": "No heart rate yet",
  "Feuchte die Elektroden des Gurts an und leg ihn eng an.": "Moisten the strap's electrodes and wear it tightly.",

  // What drivers say when something fails
  "Verbindung verloren": "Connection lost",
  "Trainer gibt keine Kontrolle frei. Andere App verbunden?":
    "The trainer does not hand over control. Is another app connected?",
  "Keine Trittfrequenz gefunden.": "No cadence found.",
  "Weder Leistung noch Trittfrequenz gefunden.": "Neither power nor cadence found.",
  "Bluetooth ist ausgeschaltet. Bitte einschalten.": "Bluetooth is switched off. Please switch it on.",
  "Die App darf Bluetooth nicht nutzen. Bitte in den Einstellungen erlauben.":
    "The app may not use Bluetooth. Please allow it in the settings.",
  "Das geht nur mit Maus, Finger oder Tastatur.": "This only works by mouse, touch or keyboard.",
  "Gerät antwortet nicht. Näher herangehen und erneut versuchen.":
    "The device does not answer. Move closer and try again.",
  "{step}: keine Antwort nach {n} s": "{step}: no answer after {n} s",
  Verbindung: "Connection",
  Dienste: "Services",
  Messwerte: "Values",
  Antwortkanal: "Answer channel",
  Tastenkanal: "Button channel",
  "Kontrolle anfordern": "Request for control",
  "Verbindung beendet": "Connection ended",
  "WebCrypto nicht verfügbar": "WebCrypto is not available",
  "Controller antwortet nicht. Controller einschalten (Taste drücken, LED blinkt).":
    "The controller does not answer. Switch it on (press a button, its light blinks).",
  "Controller-Dienst nicht gefunden. Controller kurz aus- und einschalten.":
    "Controller service not found. Switch the controller off and on again.",

  // What a trainer answers to a command
  "nicht verbunden": "not connected",
  "nur Messung": "measures only",
  "keine Antwort": "no answer",
  "nicht unterstützt": "not supported",
  "ungültiger Wert": "invalid value",
  fehlgeschlagen: "failed",
  "keine Kontrolle": "no control",
};
