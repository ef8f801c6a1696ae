import DOMPurify from "dompurify";
import { Component } from "preact";

interface Props {
  html: string;
}

/** A formatted text from outside, which can only be read: it runs no code, covers nothing else and has no links. */
export class RichHtml extends Component<Props> {
  override shouldComponentUpdate({ html }: Props): boolean {
    return html !== this.props.html;
  }

  render() {
    const __html = DOMPurify.sanitize(this.props.html, {
      ALLOWED_ATTR: ["src", "alt", "width", "height", "colspan", "rowspan"],
      FORBID_TAGS: ["a", "form", "style"],
    });
    return <div class="rich" dangerouslySetInnerHTML={{ __html }} />;
  }
}
