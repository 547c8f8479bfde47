import { membersOf } from "./values";

/** Error codes that the service sends as `{"error": …}`, each with its HTTP status. */
export const serviceErrors = {
  bad_request: 400,
  email_taken: 409,
  weak_password: 400,
  bad_credentials: 401,
  unauthorized: 401,
  token_expired: 401,
  not_found: 404,
  conflict: 409,
  too_large: 413,
  rate_limited: 429,
  server: 500,
} as const;

export type ServiceErrorCode = keyof typeof serviceErrors;
/** `offline`: no reply at all. `bad_reply`: a success that can't be read. */
export type AccountErrorCode = ServiceErrorCode | "offline" | "bad_reply";

export function errorCodeOf(status: number, body: unknown): ServiceErrorCode {
  const { error } = membersOf(body);
  if (typeof error === "string" && Object.hasOwn(serviceErrors, error)) return error as ServiceErrorCode;
  if (status >= 500) return "server";
  return codesByStatus[status] ?? "bad_request";
}

const codesByStatus: Partial<Record<number, ServiceErrorCode>> = {
  401: "unauthorized",
  404: "not_found",
  409: "conflict",
  413: "too_large",
  429: "rate_limited",
};

/** Message for the rider in German, ready for `translate`. */
export function accountErrorText(code: AccountErrorCode) {
  switch (code) {
    case "bad_request":
      return "Bitte prüfe deine Eingaben.";
    case "email_taken":
      return "Für diese E-Mail gibt es schon ein Konto.";
    case "weak_password":
      return "Dieses Passwort ist zu leicht zu erraten. Bitte ein anderes wählen.";
    case "bad_credentials":
      return "E-Mail oder Passwort stimmt nicht.";
    case "rate_limited":
      return "Zu viele Versuche. Bitte in 15 Minuten noch einmal.";
    case "offline":
      return "Keine Verbindung. Bitte prüfe dein Internet.";
    default:
      return "Das hat nicht geklappt. Bitte später noch einmal.";
  }
}
