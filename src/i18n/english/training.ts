export const trainingTexts = {
  // Zones
  "Erholung": "Recovery",
  "Grundlage": "Endurance",
  "Tempo": "Tempo",
  "Schwelle": "Threshold",
  "VO2max": "VO2max",
  "Anaerob": "Anaerobic",
  "Sprint": "Sprint",
  "Sehr leicht": "Very easy",
  "Leicht": "Easy",
  "Hart": "Hard",
  "Maximal": "Maximum",
};
