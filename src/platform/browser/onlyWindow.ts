/**
 * Waits until no other window has the app open, and says so. Two of them would write over each other's payments
 * and give out the same sale numbers.
 */
export async function onlyWindow(): Promise<void> {
  // Browsers offer locks to pages that came over a safe connection.
  if (!("locks" in navigator) || (await takeLock({ ifAvailable: true }))) return;
  document.body.textContent = "O aplicativo já está aberto em outra janela.";
  await takeLock();
}

/** Whether this window has it now; then it keeps it until it closes. */
function takeLock(options: LockOptions = {}): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const taken = (lock: Lock | null) => {
      resolve(lock !== null);
      return lock && new Promise<never>(() => {});
    };
    navigator.locks.request("nervatolmo", options, taken).catch(reject);
  });
}
