// Runs before anything is drawn. Invitations and Strava's answers that arrive at the German page belong to the program.
if (document.documentElement.lang === "de" && /^#(strava=1|g=|f=)/.test(location.hash)) location.replace(`/app/${location.hash}`);
document.documentElement.classList.add("js");
// Without the page's own script, what waits for it would stay hidden. Virus scanners and filters add others, which the page refuses.
addEventListener("error", ({ target }) => { if (target instanceof HTMLScriptElement && target.type === "module") document.documentElement.classList.remove("js"); }, { capture: true });
