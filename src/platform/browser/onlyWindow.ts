/**
 * Waits until no other window has the app open, and says so. Two of them would write over each other's payments
 * and give out the same sale numbers.
 */
export function onlyWindow(): Promise<void> {
  // Browsers offer locks to pages that came over a safe connection.
  if (!("locks" in navigator)) return Promise.resolve();
  return new Promise((resolve, reject) => {
    const hold = () => {
      document.body.textContent = "";
      resolve();
      return new Promise<never>(() => {});
    };
    navigator.locks
      .request("nervatolmo", { ifAvailable: true }, (lock) => {
        if (lock) return hold();
        document.body.textContent = "O aplicativo já está aberto em outra janela.";
        navigator.locks.request("nervatolmo", hold).catch(reject);
      })
      .catch(reject);
  });
}
