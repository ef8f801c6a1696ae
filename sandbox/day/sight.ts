import { type ComponentChildren, type Context, h, type VNode } from "preact";
import type { App } from "../../src/app";
import { Page } from "../../src/widgets/page/Page";
import { RichHtml } from "../../src/widgets/RichHtml";

/** Something that a finger can do on the screen. */
export interface Control {
  kind: "button" | "field" | "choice" | "box";
  /** What stands on it, or beside it. */
  name: string;
  /** Of a field what is typed into it, of a choice what is chosen. */
  value: string;
  /** Of a choice. */
  options: string[];
  /** Taps it, or types or chooses this. */
  use(text?: string): void;
}

/** What lies on top: the rest can't be touched. */
export interface Sight {
  /** Everything that can be read there. */
  text: string;
  controls: Control[];
}

type Props = Record<string, unknown> & { children?: ComponentChildren };
type Component = ((props: Props, context?: unknown) => ComponentChildren) & {
  prototype?: { render?: unknown };
  Provider?: unknown;
  contextType?: Context<unknown>;
  displayName?: string;
};

/** What the elements around a node have to say to it. */
interface Around {
  contexts: Map<unknown, unknown>;
  submit?: (() => void) | undefined;
  sight: Sight;
}

/**
 * The screen as its operator sees it, without a browser: what draws it are functions of plain state. What needs a page, as
 * focus or scrolling, does not happen.
 */
export function look(app: App): Sight {
  const layers: Sight[] = [{ text: "", controls: [] }];
  const see = (node: ComponentChildren, around: Around): void => {
    if (Array.isArray(node)) for (const each of node) see(each, around);
    else if (typeof node === "string" || typeof node === "number") around.sight.text += node;
    else if (node && typeof node === "object") seeNode(node as VNode<Props>, around);
  };

  const seeNode = ({ type, props, ref }: VNode<Props>, around: Around): void => {
    if (typeof type !== "string") see(...drawn(type as Component, props, around));
    else if (type === "dialog") {
      if (props.class === "menu" && !isOpen(ref ?? props.ref)) return;
      const sight = { text: "", controls: [] };
      layers.push(sight);
      see(props.children, { contexts: around.contexts, sight });
    } else if (type !== "svg" && type !== "option" && !isHidden(props)) seeElement(type, props, around);
  };

  const seeElement = (type: string, props: Props, around: Around): void => {
    const { sight } = around;
    const start = sight.text.length;
    const place = sight.controls.length;
    const submit = type === "form" ? () => call(props.onSubmit) : around.submit;
    see(props.children, { ...around, submit });
    if (props.readOnly) sight.text += ` ${props.value}`;
    const text = sight.text.slice(start).trim();
    if (type === "label") for (const each of sight.controls.slice(place)) each.name ||= text;
    else if (!props.disabled && !props.readOnly) {
      const control = controlOf(type, props, text, submit);
      if (control) sight.controls.push(control);
    }
    if (text) sight.text += " ";
  };

  see(h(Page, { app }), { contexts: new Map(), sight: layers[0] as Sight });
  return layers[layers.length - 1] as Sight;
}

/** What a component draws, and with which contexts. */
function drawn(type: Component, props: Props, around: Around): [ComponentChildren, Around] {
  const { contexts } = around;
  if (type.Provider === type)
    return [props.children, { ...around, contexts: new Map(contexts).set(type, props.value) }];
  if (type.contextType) return [type(props, contexts.get(type.contextType)), around];
  // Only a browser can tell what of it is safe.
  if ((type as unknown) === RichHtml) return [`${props.html}`.replace(/<[^>]*>/g, " "), around];
  // Icons have nothing to read or touch.
  if (type.displayName) return [null, around];
  if (!type.prototype?.render) return [type(props), around];
  const made = new (
    type as never as new (
      props: Props,
    ) => { props: Props; render(props: Props): ComponentChildren }
  )(props);
  made.props = props;
  return [made.render(props), around];
}

function isHidden({ class: names, style }: Props): boolean {
  return /^snackbar(?!.*visible)/.test(`${names}`) || /hidden/.test(`${style}`);
}

function isOpen(ref: unknown): boolean {
  const dialog = { open: false, showModal: () => Object.assign(dialog, { open: true }), close: () => {} };
  if (typeof ref === "function") ref(dialog);
  return dialog.open;
}

function controlOf(type: string, props: Props, text: string, submit?: () => void): Control | undefined {
  const name = String(props["aria-label"] ?? text);
  const control = { name, value: String(props.value ?? ""), options: [] as string[] };
  if (type === "button")
    return {
      ...control,
      kind: "button",
      use() {
        call(props.onClick);
        if (props.type !== "button") submit?.();
      },
    };
  if (type === "select") {
    const options = optionsOf(props.children);
    return { ...control, kind: "choice", options, use: (value = "") => call(props.onChange, { value }) };
  }
  if (type !== "input" && type !== "textarea") return undefined;
  if (props.type === "checkbox" || props.type === "radio") {
    const use = () => call(props.onChange ?? props.onClick, { checked: !props.checked });
    return { ...control, kind: "box", value: String(props.checked), use };
  }
  const use = (value = "") => {
    const field = { value, selectionStart: value.length };
    call(props.onFocus, field);
    call(props.onInput ?? props.onChange, field);
    call(props.onBlur, field);
  };
  return { ...control, name: String(props["aria-label"] ?? ""), kind: "field", use };
}

function optionsOf(node: ComponentChildren): string[] {
  if (Array.isArray(node)) return node.flatMap(optionsOf);
  const { type, props } = (node ?? {}) as Partial<VNode<Props>>;
  if (type === "option") return [String(props?.value ?? props?.children)];
  return props ? optionsOf(props.children) : [];
}

/** Anything that the page could tell of an element: nothing comes of it. */
const nothing: object = new Proxy(() => {}, {
  get: (_, name) => (name === Symbol.toPrimitive ? () => 0 : nothing),
  apply: () => nothing,
});

function call(handler: unknown, element: object = {}): void {
  if (typeof handler !== "function") return;
  const target = new Proxy(element, { get: (own, name) => (name in own ? Reflect.get(own, name) : nothing) });
  const page = { document: nothing, window: nothing, HTMLElement: class {} };
  Object.assign(globalThis, page);
  try {
    handler({ currentTarget: target, target, preventDefault() {}, stopPropagation() {} });
  } finally {
    for (const name of Object.keys(page)) Reflect.deleteProperty(globalThis, name);
  }
}
