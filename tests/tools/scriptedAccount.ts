import type { Fetch } from "../../src/account/client/exchange";

/** Status and body, "nothing" for a request that fails without an answer, or a function for each request. */
export type Answer = readonly [status: number, body?: unknown] | "nothing" | ((init: RequestInit) => Promise<Response>);

/**
 * A simulated account service. `answers` are listed by method and path, such as "POST /login"; `asked` notes all
 * requests.
 */
export function scriptedAccount(answers: Record<string, Answer>) {
  const asked: string[] = [];
  const fetch: Fetch = async (url, init) => {
    const request = `${init.method} ${url}`;
    asked.push(request);
    const answer = answers[request] ?? [404];
    if (answer === "nothing") throw new TypeError("Failed to fetch");
    if (typeof answer === "function") return answer(init);
    const [status, body] = answer;
    return new Response(body === undefined ? null : typeof body === "string" ? body : JSON.stringify(body), { status });
  };
  return { answers, asked, fetch };
}

export const sessionOf = (name: string, fields: object = {}) => ({
  me: { id: name, email: `${name}@tarnwell.test`, name, emailVerified: true, createdAt: 1_700_000_000_000 },
  accessToken: `access-${name}`,
  refreshToken: `refresh-${name}`,
  ...fields,
});
