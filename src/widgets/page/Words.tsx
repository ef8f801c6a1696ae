import { RichText, type Text } from "../../shell/text";

/** A text with its bold words. Line breaks are visible only where the style keeps white space. */
export function Words({ text }: { text: Text }) {
  if (!(text instanceof RichText)) return text;
  return text.runs.map((run) => (run.bold ? <b>{run.text}</b> : run.text));
}
