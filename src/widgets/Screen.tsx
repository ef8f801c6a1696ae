import { type ComponentChildren, createContext } from "preact";

interface Props {
  title: string;
  /** Buttons of the bar, before and after the title. */
  before?: ComponentChildren;
  after?: ComponentChildren;
  /** Gives a window its button "Fechar". */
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

/** What the page puts between the content of its screen and the foot. */
export const AboveFoot = createContext<ComponentChildren>(null);

/** The frame of a screen or window. */
export function Screen({ title, before, after, onClose, children, footer, onSubmit }: Props) {
  const content = (
    <>
      <header>
        <div>
          <ShellBar.Consumer>{(buttons) => buttons}</ShellBar.Consumer>
          {before}
        </div>
        <h1 ref={announce} tabIndex={-1}>
          {title}
        </h1>
        <div>
          {after}
          {onClose && (
            <button type="button" onClick={onClose}>
              Fechar
            </button>
          )}
        </div>
      </header>
      <main>{children}</main>
      <AboveFoot.Consumer>{(note) => note}</AboveFoot.Consumer>
      {footer && (
        <footer role="contentinfo" aria-label="Ações">
          {footer}
        </footer>
      )}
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

/** Who hears the screen hears where he is, unless a field takes the focus. A window is called by its title. */
function announce(title: HTMLElement | null): void {
  title?.closest("dialog")?.setAttribute("aria-label", title.textContent);
  title?.focus();
}
