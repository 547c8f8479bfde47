/**
 * Makes a queue that runs steps one after the other, whoever adds them. A step that fails doesn't hold up the others.
 */
export function oneByOne(): <T>(step: () => T | Promise<T>) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return (step) => {
    const done = last.then(step);
    last = done.catch(() => {});
    return done;
  };
}
