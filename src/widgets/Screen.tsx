import { type ComponentChildren, createContext } from "preact";

interface Props {
  title: string;
  /** Buttons of the bar, before and after the title. */
  before?: ComponentChildren;
  after?: ComponentChildren;
  /** Gives a window its button "Fechar", which Escape taps too. */
  onClose?(): void;
  /** What scrolls. */
  children?: ComponentChildren;
  /** Stays in sight at the foot: the main action, a total. */
  footer?: ComponentChildren;
  /** Makes the screen one form: the main action and the Enter key submit it. */
  onSubmit?(): void;
}

/** What the shell puts first into the bar of the screen inside it. */
export const ShellBar = createContext<ComponentChildren>(null);

/** The frame of a screen or window. */
export function Screen({ title, before, after, onClose, children, footer, onSubmit }: Props) {
  const content = (
    <>
      <header>
        <ShellBar.Consumer>{(buttons) => buttons}</ShellBar.Consumer>
        {before}
        <h1 ref={nameWindow}>{title}</h1>
        {after}
        {onClose && (
          <button type="button" data-cancel onClick={onClose}>
            Fechar
          </button>
        )}
      </header>
      <main>{children}</main>
      {footer && <footer>{footer}</footer>}
    </>
  );
  if (!onSubmit) return <div class="screen">{content}</div>;
  return (
    <form
      class="screen"
      onSubmit={(event) => {
        event.preventDefault();
        onSubmit();
      }}
    >
      {content}
    </form>
  );
}

/** A window is called what its title says. */
function nameWindow(title: HTMLElement | null): void {
  title?.closest("dialog")?.setAttribute("aria-label", title.textContent);
}
