import { randomBytes, scrypt, timingSafeEqual } from "node:crypto";

const cost = { logN: 15, r: 8, p: 3 };
const keyBytes = 32;
/** Hash for accounts that don't exist: checking it takes as long as for a real one, and no password fits. */
const nobodys = `scrypt ${cost.logN} ${cost.r} ${cost.p} ${"A".repeat(22)} ${"A".repeat(43)}`;

/**
 * Returns a hash for storage, with all that is needed to repeat it. Whoever tries passwords pays a third of a second
 * for each.
 */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, cost);
  return ["scrypt", cost.logN, cost.r, cost.p, salt.toString("base64url"), key.toString("base64url")].join(" ");
}

/** Whether a password fits the stored hash. Takes as long for a missing account as for a wrong password. */
export async function fitsPassword(password: string, stored = nobodys): Promise<boolean> {
  const [, logN, r, p, salt, key] = stored.split(" ");
  const found = await derive(password, Buffer.from(salt, "base64url"), {
    logN: Number(logN),
    r: Number(r),
    p: Number(p),
  });
  return timingSafeEqual(found, Buffer.from(key, "base64url"));
}

async function derive(password: string, salt: Buffer, { logN, r, p }: typeof cost): Promise<Buffer> {
  const options = { N: 2 ** logN, r, p, maxmem: 256 * r * 2 ** logN };
  // Keyboards write the same letter in different ways.
  const text = password.normalize("NFKC");
  return oneOfTwo(
    () =>
      new Promise((resolve, reject) => {
        scrypt(text, salt, keyBytes, options, (error, key) => {
          if (error) reject(error);
          else resolve(key);
        });
      }),
  );
}

/** Node has four threads for slow work. Two stay free for files. */
const lanes = [Promise.resolve(), Promise.resolve()];
let next = 0;

function oneOfTwo<T>(work: () => Promise<T>): Promise<T> {
  const lane = next++ % lanes.length;
  const result = lanes[lane].then(work);
  lanes[lane] = result.then(
    () => {},
    () => {},
  );
  return result;
}
