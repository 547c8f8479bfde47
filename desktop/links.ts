/**
 * Finds Strava's answer among these start arguments. Returns its query, which may be empty, or undefined without an
 * answer.
 */
export function stravaLink(argv: readonly string[]): string | undefined {
  const link = argv.find((argument) => argument.startsWith("tarnwell://strava") && argument.length < 4096);
  return link && URL.canParse(link) ? new URL(link).search.slice(1) : undefined;
}

const invitation = /^(tarnwell:\/\/(group|friend)\/([A-Za-z0-9-]{6,12}))\/?$/;

/** The invitation to a ride or a friendship among these start arguments, without a slash at the end. */
export function groupLink(argv: readonly string[]): string | undefined {
  return firstInvitation(argv)?.[1];
}

/** What the page reads behind "#" when a link has started the program. */
export function startFragment(argv: readonly string[]): string | undefined {
  const strava = stravaLink(argv);
  if (strava) return strava;
  const [, , kind, code] = firstInvitation(argv) ?? [];
  return kind && `${kind === "group" ? "g" : "f"}=${code}`;
}

function firstInvitation(argv: readonly string[]): RegExpExecArray | undefined {
  for (const argument of argv) {
    const found = invitation.exec(argument);
    if (found) return found;
  }
  return undefined;
}
