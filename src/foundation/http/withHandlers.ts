/**
 * Runs the handler that fits the outcome of `work`, then settles in the same way. An error thrown by `onSuccess` fails
 * the result and never reaches `onError`. A caller who gives `onError` need not catch the result.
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
