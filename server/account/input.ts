import { serviceErrors, type ServiceErrorCode } from "../../src/account/client/errors";
import { isValidEmail, normEmail } from "../../src/account/client/inputRules";
import { membersOf } from "../../src/account/client/values";
import type { Reply } from "../http/route";

export function refused(error: ServiceErrorCode): Reply {
  return { status: serviceErrors[error], body: { error } };
}

/** Returns these members of a JSON object, or undefined unless all of them are texts. */
export function textsOf<Name extends string>(body: unknown, ...names: Name[]): Record<Name, string> | undefined {
  const members = membersOf(body);
  const found = names.map((name) => [name, members[name]] as const);
  return found.every(([, value]) => typeof value === "string")
    ? (Object.fromEntries(found) as Record<Name, string>)
    : undefined;
}

/** Returns the address in the form in which it is stored, or undefined if it isn't valid. */
export function emailOf(text: string): string | undefined {
  return isValidEmail(text) ? normEmail(text) : undefined;
}
