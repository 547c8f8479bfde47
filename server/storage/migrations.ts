/**
 * The SQL that leads from an empty database to today's tables. A database counts how many of these it has behind it:
 * new ones go to the end, whichever folder they serve, and one that has been released never changes.
 */
export const migrations: readonly string[] = [
  // Accounts, and what hangs on them. Times are ms since 1970; of every token only the hash is kept.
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
];
