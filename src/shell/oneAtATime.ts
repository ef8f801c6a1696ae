/** Makes a function that runs one piece of work at a time. While one runs, further taps are ignored. */
export function oneAtATime(): <T>(work: () => Promise<T>) => Promise<T | undefined> {
  let isBusy = false;
  return async (work) => {
    if (isBusy) return undefined;
    isBusy = true;
    try {
      return await work();
    } finally {
      isBusy = false;
    }
  };
}
