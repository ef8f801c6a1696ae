import { Component, type ComponentChildren, createRef } from "preact";

interface Props<T> {
  items: T[];
  /** Draws one of them. */
  row(item: T): ComponentChildren;
}

const ROWS_IN_PIECE = 8;
const TYPICAL_ROW_HEIGHT = 130;

/** A list of any length in a scrolling `main`: only what is near the visible part is drawn, the rest keeps its place. */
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
  /** What begins with a single row has just been added, and is looked for. */
  private isNear = this.props.start === 0 || this.props.items.length === 1;
  private height = this.props.items.length * TYPICAL_ROW_HEIGHT;
  private observer?: IntersectionObserver;

  override componentDidMount(): void {
    const list = this.list.current;
    if (!list) return;
    const look = ([entry]: IntersectionObserverEntry[]) => {
      if (!entry || entry.isIntersecting === this.isNear) return;
      // What is typed into stays.
      if (!entry.isIntersecting && list.contains(document.activeElement)) return;
      this.height = list.offsetHeight;
      this.isNear = entry.isIntersecting;
      // Scrolling changes nothing else on the screen.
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
