// Runs before anything is drawn. Invitations and Strava's answers that arrive at the German page belong to the program.
if (document.documentElement.lang === "de" && /^#(strava=1|g=|f=)/.test(location.hash)) location.replace(`/app/${location.hash}`);
document.documentElement.classList.add("js");
