/** German words that mean several things. What is asked for by its meaning reads like this, everything else as in the tables. */
export const englishMeanings = {
  Anstieg: { climb: "Climb" },
  Belastung: { effort: "Effort" },
  Mittel: { average: "Average" },
  Punkte: { earned: "points" },
  Steuerung: { controls: "Controls" },
  Strecke: { route: "Route" },
  Tempo: { pace: "Pace", speed: "Speed" },
};
