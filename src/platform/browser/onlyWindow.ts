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

/** What windows without locks tell each other. Each window has a random number. */
interface Message {
  from: number;
  /** The window whose question this objects to. Missing in a question. */
  to?: number;
  /** Whether the sender has the app. */
  owns: boolean;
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
  let isLeaving = false;
  // The app asks before an open sale is left. Here a "no" would keep it open in two windows. Only a listener that is older
  // than the app's own can stop that question.
  window.addEventListener("beforeunload", (event) => isLeaving && event.stopImmediatePropagation());
  const leave = () => {
    isLeaving = true;
    location.reload();
  };
  const send = (message: Omit<Message, "from" | "owns">) =>
    channel.postMessage({ ...message, from: own, owns: hasApp });
  channel.onmessage = ({ data: { from, owns, to } }: MessageEvent<Message>) => {
    // Of two windows that ask at the same time, the one with the larger number gets the app.
    if (!to && (hasApp || from < own)) send({ to: from });
    if (to !== own) return;
    isFree = false;
    // The other window has the app, too: it was too busy to object in time.
    if (hasApp && owns) leave();
  };
  const ask = async () => {
    hasApp = false;
    isFree = true;
    send({});
    await new Promise((over) => setTimeout(over, ANSWER_LIMIT));
    hasApp = isFree;
    return isFree;
  };
  // While the browser had put this window to sleep, it could not object, and another one may have taken the app.
  document.addEventListener("resume", async () => {
    if (hasApp && !(await ask())) leave();
  });
  return take();

  async function take(): Promise<boolean> {
    if (await ask()) return true;
    if (!ifAvailable) return take();
    channel.close();
    return false;
  }
}
