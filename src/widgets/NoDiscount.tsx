/** The button that goes on without a discount, at the foot of screens that offer some. */
export function NoDiscount({ onClick }: { onClick(): void }) {
  return (
    <div class="stack">
      <button type="button" onClick={onClick}>
        Seguir sem aplicar desconto
      </button>
    </div>
  );
}
