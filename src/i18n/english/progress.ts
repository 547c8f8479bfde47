export const progressTexts = {
  // Marks on a course
  "Wertungen": "Classifications",
  "Sprintwertung": "Sprint",
  "Bergwertung": "Climb",
  "Sprinttrikot": "Sprint jersey",
  "Bergtrikot": "Mountain jersey",
  "Erste Zeit": "First time",
  "Bestzeit {t}": "Best time {t}",
  "Noch keine Zeit": "No time yet",
  "{n} mal gefahren": "Ridden {n} times",
};
