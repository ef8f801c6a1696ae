/** Covers a part of the screen while it waits. The rest can still be used. */
export function Loading({ text = "Por favor, aguarde..." }: { text?: string }) {
  return (
    <div class="loading" role="status">
      <p aria-busy="true">{text}</p>
    </div>
  );
}
