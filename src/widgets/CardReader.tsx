import type { ComponentChildren } from "preact";
import type { CardDialogue } from "../eft/CardDialogue";
import { accepted, type CardField, type CardQuestion, isComplete } from "../eft/CardQuestion";
import { focus, secret } from "./bind";
import { QrCode } from "./QrCode";

interface Props {
  dialogue: CardDialogue;
  /** The text under the picture. */
  label: string;
  /** The picture: one icon or more. */
  children: ComponentChildren;
}

/** The card reader's messages and questions. They fill the screen down to the bar with the message. */
export function CardReader({ dialogue: { message, question, qrCode }, label, children }: Props) {
  return (
    <div class="card-reader">
      {question && <Question key={question} question={question} />}
      {qrCode && (
        <figure>
          <QrCode key={qrCode} data={qrCode} width={200} height={200} />
          <figcaption>Aponte o celular para o QR Code</figcaption>
        </figure>
      )}
      {!question && !qrCode && (
        <figure>
          <div>{children}</div>
          <figcaption>{label}</figcaption>
        </figure>
      )}
      <p role="status">{message}</p>
    </div>
  );
}

function Question({ question }: { question: CardQuestion }) {
  const { heading, options = [], field } = question;
  return (
    <section class="stack">
      <h2>{heading}</h2>
      {options.map((option) => (
        <button type="button" key={option} onClick={() => question.answer(option)}>
          {option.label}
        </button>
      ))}
      {field && <Field question={question} field={field} />}
    </section>
  );
}

function Field({ question, field }: { question: CardQuestion; field: CardField }) {
  const { kind, label } = field;
  const input = {
    ref: focus,
    inputMode: kind === "text" ? "text" : "tel",
    autoComplete: "off",
    placeholder: label,
    "aria-label": label,
    value: question.typed,
    onInput({ currentTarget }: { currentTarget: HTMLInputElement }) {
      question.typed = accepted(field, currentTarget.value);
      currentTarget.value = question.typed;
    },
  } as const;
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        if (isComplete(field, question.typed)) question.answer(question.typed);
      }}
    >
      {kind === "password" ? <input {...input} {...secret} /> : <input {...input} />}
      <button type="submit" disabled={!isComplete(field, question.typed)}>
        Confirmar
      </button>
    </form>
  );
}
