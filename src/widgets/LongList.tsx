import { Component, type ComponentChildren, createRef } from "preact";

interface Props<T> {
  items: T[];
  /** Draws one item. */
  row(item: T): ComponentChildren;
}

const ROWS_IN_PIECE = 8;
const TYPICAL_ROW_HEIGHT = 130;

/** A list of any length in a scrolling `main`. Only rows near the visible part are drawn; the others keep their space. */
export function LongList<T extends object>({ items, row }: Props<T>) {
  const pieces = [];
  for (let start = 0; start < items.length; start += ROWS_IN_PIECE)
    pieces.push(
      <Piece key={start} start={start} items={items.slice(start, start + ROWS_IN_PIECE)} row={row} />,
    );
  return pieces;
}

class Piece<T extends object> extends Component<Props<T> & { start: number }> {
  private readonly list = createRef<HTMLUListElement>();
  /** Drawn at once: a piece with a single row begins with a row that was just added, and the operator wants to see it. */
  private isNear = this.props.start === 0 || this.props.items.length === 1;
  private height = this.props.items.length * TYPICAL_ROW_HEIGHT;
  private observer?: IntersectionObserver;

  override componentDidMount(): void {
    const list = this.list.current;
    if (!list) return;
    const look = ([entry]: IntersectionObserverEntry[]) => {
      if (!entry || entry.isIntersecting === this.isNear) return;
      // Keeps the rows while the operator types into one of them.
      if (!entry.isIntersecting && list.contains(document.activeElement)) return;
      this.height = list.offsetHeight;
      this.isNear = entry.isIntersecting;
      // Draws only this piece again: scrolling changes nothing else on the screen.
      this.forceUpdate();
    };
    this.observer = new IntersectionObserver(look, { root: list.closest("main"), rootMargin: "1000px 0px" });
    this.observer.observe(list);
  }

  override componentWillUnmount(): void {
    this.observer?.disconnect();
  }

  render() {
    const { items, row } = this.props;
    return (
      <ul class="rows" ref={this.list} style={this.isNear ? "" : `height: ${this.height}px`}>
        {this.isNear && items.map((item) => <li key={item}>{row(item)}</li>)}
      </ul>
    );
  }
}
