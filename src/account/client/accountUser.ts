import { maxEmailLength, maxNameLength } from "./inputRules";
import { cutText, isPlainObject, visibleText } from "./values";

/**
 * The rider as the service sends it and as devices remember it. A new member has to be optional, or get a default in
 * `parseAccountUser`: devices remember riders without it, and an older service doesn't send it.
 */
export interface AccountUser {
  id: string;
  email: string;
  name: string;
  emailVerified: boolean;
  /** ms since 1970, 0 when unknown */
  createdAt: number;
  /** Set for administrators only. */
  admin?: true;
  /** Set only where the service sends no mails. Whoever runs it then hands on the links that the mails would hold. */
  mails?: false;
}

/** A user as received or stored, null when it is unusable. */
export function parseAccountUser(value: unknown): AccountUser | null {
  if (!isPlainObject(value)) return null;
  const { email, name, emailVerified, createdAt, admin, mails } = value;
  const id = cleanAccountId(value.id);
  if (id === null || typeof email !== "string" || email.length > maxEmailLength || typeof name !== "string")
    return null;
  return {
    id,
    email,
    name: cutText(visibleText(name), maxNameLength),
    emailVerified: emailVerified === true,
    createdAt: parseTime(createdAt),
    ...(admin === true && { admin }),
    ...(mails === false && { mails }),
  };
}

function cleanAccountId(value: unknown): string | null {
  const id = Number.isSafeInteger(value) && Number(value) >= 0 ? String(value) : value;
  return typeof id === "string" && /^[\w-]{1,64}$/.test(id) ? id : null;
}

/** Returns a positive number as it is and a date text as ms since 1970; 0 for anything else. */
export function parseTime(value: unknown): number {
  const time = typeof value === "string" ? Date.parse(value) : value;
  return typeof time === "number" && Number.isFinite(time) && time > 0 ? time : 0;
}
