// Add your screen's texts to the table of its area, sorted as the screen shows them. The German text is the key,
// written out in one piece where it is used. The English text holds the same {placeholders}, and has plain "quotes" for
// „these“.
import { accountTexts } from "./account";
import { coreTexts } from "./core";
import { deviceTexts } from "./devices";
import { eventTexts } from "./events";
import { gameTexts } from "./games";
import { groupTexts } from "./groups";
import { momentTexts } from "./moments";
import { progressTexts } from "./progress";
import { rideTalkTexts } from "./rideTalk";
import { ridingTexts } from "./riding";
import { routeChoiceTexts } from "./routeChoice";
import { settingsTexts } from "./settings";
import { skyTexts } from "./skies";
import { trainingTexts } from "./training";
import { trainingLoadTexts } from "./trainingLoad";

/**
 * All English texts, by their German ones. A text may stand in two tables if both translate it alike. A word that means
 * something else in another place also has an entry in `englishMeanings`.
 */
export const englishTexts = {
  ...coreTexts, // connection states, names of screens, home, navigation, popups
  ...deviceTexts, // devices and controllers, trying them out, hints when they don't work, what drivers say
  ...ridingTexts, // routes, what the ride shows, laps, drafting, climbs, start and finish, views
  ...momentTexts, // what a ride celebrates
  ...gameTexts,
  ...trainingTexts, // zones, workouts, FTP tests, analysis of a ride, Strava
  ...eventTexts, // rides at fixed times
  ...groupTexts, // group rides, friends, invitations, reminders
  ...skyTexts, // times of day and weather
  ...rideTalkTexts, // greetings and phrases during a ride, fixed watts, mini map
  ...progressTexts, // timed sprints and climbs, badges, points, levels, cosmetics
  ...accountTexts, // sign-in, registration, account card, administration
  ...routeChoiceTexts, // choice of a route, options and controls of a ride
  ...settingsTexts, // sections of the settings, setting up devices
  ...trainingLoadTexts, // training load, charts, history, files of rides and sharing them
};

/** What the program shows is written in German; that text is the key of its English form. */
export type TextKey = keyof typeof englishTexts;
