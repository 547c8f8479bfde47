export const cityRouteTexts = {
  "Domrunde": "Cathedral Loop",
  "Durch Köln: Altstadt, Dom und Hohenzollernbrücke, Rheinpark, Kranhäuser und die Rampe hinauf zur Severinsbrücke.": "Through Cologne: old town, cathedral and Hohenzollern Bridge, Rheinpark, the Crane Houses and the ramp up to Severin Bridge.",
};
