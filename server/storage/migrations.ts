/**
 * The SQL that leads from an empty database to today's tables. A database counts how many of these it has behind it:
 * new ones go to the end, whichever part of the service they are for, and one that has been released never changes.
 */
export const migrations: readonly string[] = [
  // Accounts, and what hangs on them. Times are ms since 1970. Of the service's own tokens only the hash is kept; those
  // of Strava are encrypted.
  `
  CREATE TABLE accounts (
    id TEXT PRIMARY KEY, email TEXT NOT NULL UNIQUE, name TEXT NOT NULL, password TEXT NOT NULL, language TEXT NOT NULL,
    verified INTEGER NOT NULL DEFAULT 0, createdAt INTEGER NOT NULL, activeAt INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE sessions (
    id TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, client TEXT NOT NULL, usedAt INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE refreshTokens (
    hash BLOB PRIMARY KEY, session TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE, shown INTEGER NOT NULL DEFAULT 0
  ) STRICT;
  CREATE TABLE accessTokens (
    hash BLOB PRIMARY KEY, session TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE, endsAt INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE mailLinks (
    hash BLOB PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, purpose TEXT NOT NULL, endsAt INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE documents (
    account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, key TEXT NOT NULL, rev INTEGER NOT NULL, value TEXT NOT NULL,
    PRIMARY KEY (account, key)
  ) STRICT;
  CREATE TABLE stravaLinks (
    account TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE, athlete TEXT NOT NULL, tokens BLOB NOT NULL
  ) STRICT;
  CREATE INDEX sessionsOfAccount ON sessions (account);
  CREATE INDEX sessionsByUse ON sessions (usedAt);
  CREATE INDEX refreshTokensOfSession ON refreshTokens (session);
  CREATE INDEX accessTokensOfSession ON accessTokens (session);
  CREATE INDEX accessTokensByEnd ON accessTokens (endsAt);
  CREATE INDEX mailLinksOfAccount ON mailLinks (account);
  CREATE INDEX mailLinksByEnd ON mailLinks (endsAt);
  `,
  // Group rides. Riders are known by the hash of a key that their program made up, as text; nothing leads to an
  // account.
  `
  CREATE TABLE groupMembers (key TEXT PRIMARY KEY, code TEXT NOT NULL UNIQUE, name TEXT NOT NULL, usedAt INTEGER NOT NULL) STRICT;
  CREATE TABLE groupRides (
    code TEXT PRIMARY KEY, organiser TEXT NOT NULL REFERENCES groupMembers ON DELETE CASCADE, title INTEGER NOT NULL, route TEXT NOT NULL,
    start INTEGER NOT NULL, laps INTEGER NOT NULL, lowWkg REAL, highWkg REAL, bots INTEGER
  ) STRICT;
  CREATE TABLE groupRiders (
    ride TEXT NOT NULL REFERENCES groupRides ON DELETE CASCADE, member TEXT NOT NULL REFERENCES groupMembers ON DELETE CASCADE, joinedAt INTEGER NOT NULL,
    PRIMARY KEY (ride, member)
  ) STRICT;
  CREATE TABLE groupLines (
    id INTEGER PRIMARY KEY, ride TEXT NOT NULL REFERENCES groupRides ON DELETE CASCADE, member TEXT NOT NULL REFERENCES groupMembers ON DELETE CASCADE,
    phrase INTEGER NOT NULL, saidAt INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE groupFinishes (
    room TEXT NOT NULL, token TEXT NOT NULL, peer TEXT NOT NULL, name TEXT NOT NULL, timeS REAL NOT NULL, late INTEGER NOT NULL, start INTEGER NOT NULL,
    PRIMARY KEY (room, token)
  ) STRICT;
  CREATE TABLE eventRegistrations (event TEXT NOT NULL, token TEXT NOT NULL, start INTEGER NOT NULL, PRIMARY KEY (event, token)) STRICT;
  CREATE INDEX groupMembersByUse ON groupMembers (usedAt);
  CREATE INDEX groupRidesOfOrganiser ON groupRides (organiser);
  CREATE INDEX groupRidesByStart ON groupRides (start);
  CREATE INDEX groupRidersByMember ON groupRiders (member);
  CREATE INDEX groupLinesOfRide ON groupLines (ride);
  CREATE INDEX groupLinesByMember ON groupLines (member);
  CREATE INDEX groupFinishesByStart ON groupFinishes (start);
  CREATE INDEX eventRegistrationsByStart ON eventRegistrations (start);
  `,
];
