interface Props {
  /** The text of the main button, which submits the form. */
  action?: string;
  disabled?: boolean;
  onCancel(): void;
}

/** The buttons at the foot of a form that can be cancelled. */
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
