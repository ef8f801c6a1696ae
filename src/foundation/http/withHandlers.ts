/**
 * The same outcome as the work's, after the handler that fits it has run. An error thrown by `onSuccess` fails
 * the outcome and never reaches `onError`. Who gives `onError` need not catch the outcome as well.
 */
export function withHandlers<T, F = unknown>(
  work: Promise<T>,
  onSuccess?: ((result: T) => void) | null,
  onError?: ((failure: F) => void) | null,
): Promise<T> {
  const outcome = work.then(
    (result) => {
      onSuccess?.(result);
      return result;
    },
    (failure) => {
      if (onError) outcome.catch(() => {});
      onError?.(failure);
      throw failure;
    },
  );
  return outcome;
}
