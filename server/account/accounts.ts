import { randomUUID } from "node:crypto";
import type { AccountUser } from "../../src/account/client/accountUser";
import type { Database } from "../storage/database";

export type Language = "de" | "en";

export interface Account {
  id: string;
  email: string;
  name: string;
  /** Hash of the password, as `hashPassword` returns it. */
  password: string;
  language: Language;
  verified: 0 | 1;
  createdAt: number;
}

export function openAccounts(database: Database) {
  const byId = database.prepare<Account>("SELECT * FROM accounts WHERE id = ?");
  const byEmail = database.prepare<Account>("SELECT * FROM accounts WHERE email = ?");
  const add = database.prepare(`INSERT INTO accounts (id, email, name, password, language, createdAt, activeAt)
    VALUES (?, ?, ?, ?, ?, ?, ?) ON CONFLICT (email) DO NOTHING`);
  const rename = database.prepare("UPDATE accounts SET name = ? WHERE id = ?");
  const verify = database.prepare("UPDATE accounts SET verified = 1 WHERE id = ?");
  const setPassword = database.prepare("UPDATE accounts SET password = ? WHERE id = ?");
  const remove = database.prepare("DELETE FROM accounts WHERE id = ?");
  return {
    byId: (id: string) => byId.get(id),
    byEmail: (email: string) => byEmail.get(email),

    /** Returns undefined if the address already has an account. */
    add(
      { email, name, password, language }: Pick<Account, "email" | "name" | "password" | "language">,
      now: number,
    ): Account | undefined {
      const id = randomUUID();
      const added = add.run(id, email, name, password, language, now, now).changes > 0;
      return added ? { id, email, name, password, language, verified: 0, createdAt: now } : undefined;
    },

    rename(id: string, name: string): void {
      rename.run(name, id);
    },
    verify(id: string): void {
      verify.run(id);
    },
    setPassword(id: string, password: string): void {
      setPassword.run(password, id);
    },
    /** Deletes an account with everything that belongs to it. */
    remove(id: string): void {
      remove.run(id);
    },
  };
}

/** What riders learn about this installation together with their account. */
export interface Installation {
  /** E-mail addresses whose owners may see the service's figures, once they have confirmed them. */
  administrators: readonly string[];
  /** Whether mails reach riders. Without a mail server, only whoever runs the service gets them. */
  sendsMails: boolean;
}

/** An account as its rider sees it. */
export function userOf(
  { id, email, name, verified, createdAt }: Account,
  { administrators, sendsMails }: Installation,
): AccountUser {
  const isAdmin = verified === 1 && administrators.includes(email);
  return {
    id,
    email,
    name,
    emailVerified: verified === 1,
    createdAt,
    ...(isAdmin && { admin: true }),
    ...(!sendsMails && { mails: false }),
  };
}
