/**
 * German words with several meanings. `translateAs` finds them here by their meaning; `translate` takes them from the
 * usual tables.
 */
export const englishMeanings = {
  Anstieg: { climb: "Climb" },
  Belastung: { effort: "Effort" },
  Mittel: { average: "Average" },
  Punkte: { earned: "points" },
  Steuerung: { controls: "Controls" },
  Strecke: { route: "Route" },
  Tempo: { pace: "Pace", speed: "Speed" },
};
