interface Props {
  /** What the main button says, which submits the form. */
  action?: string;
  disabled?: boolean;
  onCancel(): void;
}

/** The foot of a form that can be given up. */
export function FormBar({ action = "Confirmar", disabled, onCancel }: Props) {
  return (
    <div class="bar">
      <button type="button" onClick={onCancel}>
        Cancelar
      </button>
      <button type="submit" disabled={disabled}>
        {action}
      </button>
    </div>
  );
}
