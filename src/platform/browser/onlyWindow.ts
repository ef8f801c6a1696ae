/** How long a window waits for the answer of another one, in milliseconds. */
const ANSWER_LIMIT = 500;

/**
 * Waits until no other window has the app open, and says so. Two of them would write over each other's payments
 * and give out the same sale numbers.
 */
export async function onlyWindow(): Promise<void> {
  // Browsers offer locks only to pages that came over a safe connection.
  const take = "locks" in navigator ? takeLock : askWindows;
  if (await take({ ifAvailable: true })) return;
  document.body.textContent =
    "O aplicativo já está aberto em outra janela. Continue nela ou feche-a para usar esta.";
  await take({});
}

/** Whether this window has the lock now; then it keeps it until it closes. */
function takeLock(options: LockOptions): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const taken = (lock: Lock | null) => {
      resolve(lock !== null);
      return lock && new Promise<never>(() => {});
    };
    navigator.locks.request("nervatolmo", options, taken).catch(reject);
  });
}

/** Like `takeLock`, but by agreement: the app is free when no window objects. From then on this one objects. */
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
