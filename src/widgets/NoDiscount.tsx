/** The foot of a screen that offers discounts: the way on without one. */
export function NoDiscount({ onClick }: { onClick(): void }) {
  return (
    <div class="stack">
      <button type="button" onClick={onClick}>
        Seguir sem aplicar desconto
      </button>
    </div>
  );
}
