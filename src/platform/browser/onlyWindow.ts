/** How long a window waits for the answer of another one, in milliseconds. */
const ANSWER_LIMIT = 500;

/**
 * Waits until the app is open in no other window, and tells the operator so. Two windows would overwrite each other's
 * payments and use the same sale numbers.
 */
export async function onlyWindow(): Promise<void> {
  // Browsers offer locks only to pages that came over a safe connection.
  const take = "locks" in navigator ? takeLock : askWindows;
  if (await take({ ifAvailable: true })) return;
  document.body.textContent =
    "O aplicativo já está aberto em outra janela. Continue nela ou feche-a para usar esta.";
  await take({});
}

/** Returns whether this window got the lock. It keeps the lock until it closes. */
function takeLock(options: LockOptions): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const taken = (lock: Lock | null) => {
      resolve(lock !== null);
      return lock && new Promise<never>(() => {});
    };
    navigator.locks.request("nervatolmo", options, taken).catch(reject);
  });
}

/**
 * Like `takeLock`, for pages without locks: asks the other windows, and takes the app when none objects. From then on
 * this window objects.
 */
function askWindows({ ifAvailable }: LockOptions): Promise<boolean> {
  const channel = new BroadcastChannel("nervatolmo");
  const own = Math.random();
  let hasApp = false;
  let isFree = true;
  // Of two windows that ask at the same time, the one with the larger number gets the app.
  channel.onmessage = ({ data }) => {
    if (data === "taken") isFree = false;
    else if (hasApp || data < own) channel.postMessage("taken");
  };
  return new Promise((resolve) => {
    const ask = () => {
      isFree = true;
      channel.postMessage(own);
      setTimeout(() => {
        hasApp = isFree;
        if (hasApp || ifAvailable) resolve(hasApp);
        else ask();
        if (!hasApp && ifAvailable) channel.close();
      }, ANSWER_LIMIT);
    };
    ask();
  });
}
