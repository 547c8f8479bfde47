// Runs before anything is drawn. Invitations and Strava's answers that arrive at the German page belong to the program.
if (document.documentElement.lang === "de" && /^#(strava=1|g=|f=)/.test(location.hash)) location.replace(`/app/${location.hash}`);
document.documentElement.classList.add("js");
// Without the page's own script, what waits for it would stay hidden.
addEventListener("error", ({ target }) => { if (target instanceof HTMLScriptElement) document.documentElement.classList.remove("js"); }, { capture: true });
