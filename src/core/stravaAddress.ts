/** Where Strava is, unless a build or an installation is told otherwise. */
export const stravaAddress = "https://www.strava.com";
