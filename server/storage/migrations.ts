/**
 * The SQL that leads from an empty database to today's tables. A database counts how many of these it has behind it:
 * new ones go to the end, whichever folder they serve, and one that has been released never changes.
 */
export const migrations: readonly string[] = [];
