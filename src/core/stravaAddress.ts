/** Address of Strava, unless a build or an installation sets another one. */
export const stravaAddress = "https://www.strava.com";
