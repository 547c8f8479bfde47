import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { buffer } from "node:stream/consumers";
import { stravaExchange } from "../../server/strava/exchange";

export const stravaProgram = { id: "4711", secret: "strava-secret" };

/**
 * How it treats a rider's uploads. The moods up to `forgets` only show when a device asks what became of its upload,
 * all others at the upload itself.
 */
export type StravaMood =
  | "well"
  | "slow"
  | "duplicate"
  | "old duplicate"
  | "unreadable"
  | "deleted"
  | "forgets"
  | "refuses"
  | "revoked"
  | "too many"
  | "down"
  | "silent"
  | "cut off"
  | "talks nonsense";

interface Answer {
  status: number;
  body: unknown;
}
export interface StravaUpload {
  fields: Record<string, string>;
  file: File;
}

const fault = (
  status: number,
  message: string,
  ...errors: { resource: string; field: string; code: string }[]
): Answer => ({ status, body: { message, errors } });
const upload = (
  id: number,
  status: string,
  { error = null, activity = null }: { error?: string | null; activity?: number | null } = {},
): Answer => ({
  status: 200,
  body: { id, id_str: String(id), external_id: "ride.fit", error, status, activity_id: activity },
});

/** Strava on a port of its own: its page for riders, its tokens, and uploads. `mood` may change at any time. */
export async function startFakeStrava() {
  const uploads = new Map<number, StravaUpload>();
  const asked: string[] = [];
  const tokens = new Set<string>();
  let count = 0;
  let held: { path: string; arrive: () => void; released: Promise<void> } | undefined;
  const fake = {
    url: "",
    mood: "well" as StravaMood,
    /** How often a program has to ask until an upload is ready. */
    questions: 1,
    /** Method and path of every request. */
    asked,
    uploads,
    /** Lets the next answer to this method and path wait. */
    hold(path: string) {
      let release = () => {};
      const released = new Promise<void>((resolve) => {
        release = resolve;
      });
      const arrived = new Promise<void>((resolve) => {
        held = { path, arrive: resolve, released };
      });
      return { arrived, release };
    },
    close: () => {
      server.close();
      server.closeAllConnections();
    },
  };

  function grant(form: URLSearchParams): Answer {
    const isOurs = form.get("client_id") === stravaProgram.id && form.get("client_secret") === stravaProgram.secret;
    if (!isOurs) return fault(401, "Authorization Error", { resource: "Application", field: "", code: "invalid" });
    const isCode = form.get("grant_type") === "authorization_code";
    if (!(isCode ? /^code-\d+$/ : /^refresh-\d+$/).test(form.get(isCode ? "code" : "refresh_token") ?? "")) {
      return fault(400, "Bad Request", {
        resource: isCode ? "AuthorizationCode" : "RefreshToken",
        field: "code",
        code: "invalid",
      });
    }
    const token = `access-${++count}`;
    tokens.add(token);
    return {
      status: 200,
      body: {
        token_type: "Bearer",
        access_token: token,
        refresh_token: `refresh-${count}`,
        expires_at: Math.floor(Date.now() / 1000) + 21_600,
        expires_in: 21_600,
        ...(isCode && { athlete: { id: 9, firstname: "Ada", lastname: "Berg" } }),
      },
    };
  }

  async function take(request: IncomingMessage): Promise<Answer> {
    const form = await new Response(new Uint8Array(await buffer(request)), {
      headers: { "content-type": request.headers["content-type"] ?? "" },
    }).formData();
    if (fake.mood === "refuses") return fault(400, "Bad Request", { resource: "Upload", field: "data", code: "empty" });
    const id = 1000 + ++count;
    const fields = Object.fromEntries(
      [...form].filter((entry): entry is [string, string] => typeof entry[1] === "string"),
    );
    uploads.set(id, { fields, file: form.get("file") as File });
    return { ...upload(id, "Your activity is still being processed."), status: 201 };
  }

  function progress(id: number): Answer {
    const times = asked.filter((line) => line.endsWith(`/uploads/${id}`)).length;
    const failed = (error: string) => upload(id, "There was an error processing your activity.", { error });
    if (fake.mood === "forgets" || !uploads.has(id))
      return fault(404, "Record Not Found", { resource: "Upload", field: "id", code: "invalid" });
    if (fake.mood === "slow" || times < fake.questions) return upload(id, "Your activity is still being processed.");
    switch (fake.mood) {
      case "duplicate":
        return failed("1717000000000.fit duplicate of <a href='/activities/12345678'>Ride</a>");
      case "old duplicate":
        return failed("1717000000000.fit duplicate of activity 12345678");
      case "unreadable":
        return failed("The file is malformed.");
      case "deleted":
        return upload(id, "The created activity has been deleted.");
      default:
        return upload(id, "Your activity is ready.", { activity: 70_000_000 + id });
    }
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname, searchParams } = new URL(request.url ?? "", fake.url);
    response.setHeader("Access-Control-Allow-Origin", "*").setHeader("Access-Control-Allow-Headers", "Authorization");
    if (request.method === "OPTIONS") return void response.writeHead(204).end();
    asked.push(`${request.method} ${pathname}`);
    const page = (html: string, status = 200) =>
      void response
        .writeHead(status, { "Content-Type": "text/html" })
        .end(`<!doctype html><title>Strava</title>${html}`);
    const reply = ({ status, body }: Answer) =>
      void response.writeHead(status, { "Content-Type": "application/json" }).end(JSON.stringify(body));

    if (held && `${request.method} ${pathname}`.startsWith(held.path)) {
      const { arrive, released } = held;
      held = undefined;
      arrive();
      await released;
    }
    if (/^\/oauth\/(mobile\/)?authorize$/.test(pathname)) return page(consent(searchParams, `code-${++count}`));
    if (pathname === "/oauth/token") return reply(grant(new URLSearchParams((await buffer(request)).toString())));
    if (pathname.startsWith("/activities/")) return page("<h1>Ride</h1>");
    if (fake.mood === "down") return page("<h1>Temporarily unavailable</h1>", 500);
    if (fake.mood === "silent") return void request.socket.destroy();
    if (fake.mood === "cut off")
      return void response.writeHead(200, { "Content-Length": 500 }).write('{"id":', () => request.socket.destroy());
    if (fake.mood === "talks nonsense") return reply({ status: 200, body: [null] });
    if (fake.mood === "too many")
      return reply(
        fault(429, "Rate Limit Exceeded", { resource: "Application", field: "overall rate limit", code: "exceeded" }),
      );
    if (fake.mood === "revoked" || !tokens.has(request.headers.authorization?.replace(/^Bearer /, "") ?? "")) {
      return reply(fault(401, "Authorization Error", { resource: "Athlete", field: "access_token", code: "invalid" }));
    }
    if (pathname === "/api/v3/uploads" && request.method === "POST") return reply(await take(request));
    const [, id] = /^\/api\/v3\/uploads\/(\d+)$/.exec(pathname) ?? [];
    reply(id ? progress(Number(id)) : fault(404, "Not Found"));
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => response.destroy(error as Error));
  });
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  fake.url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  /** For the service that is to trade its tokens here. */
  return Object.assign(fake, { exchange: stravaExchange({ ...stravaProgram, address: fake.url }) });
}

/** The page on which a rider says what the program may do. */
function consent(asked: URLSearchParams, code: string): string {
  const back = (answer: Record<string, string>) => {
    const url = new URL(asked.get("redirect_uri") ?? "");
    url.search = String(new URLSearchParams({ state: asked.get("state") ?? "", ...answer }));
    return url.href.replaceAll("&", "&amp;");
  };
  return `<a href="${back({ code, scope: `read,${asked.get("scope")}` })}">Authorize</a>
    <a href="${back({ code, scope: "read" })}">Authorize without uploads</a>
    <a href="${back({ error: "access_denied" })}">Cancel</a>`;
}
