import { Check } from "lucide-preact";

/** Shows how far the operator is in a task of several screens. */
export function Steps({ steps, current }: { steps: string[]; current: string }) {
  const place = steps.indexOf(current);
  return (
    <ol class="steps">
      {steps.map((step, index) => (
        <li key={step} aria-current={index === place ? "step" : undefined}>
          <span>{index < place ? <Check aria-label="feito" /> : index + 1}</span>
          {step}
        </li>
      ))}
    </ol>
  );
}

/** The steps of a return or an exchange. */
export function ReturnSteps({ op, current }: { op: string; current: string }) {
  const steps = ["busca", "produto", "justificar"];
  return <Steps steps={op === "EXCHANGE" ? [...steps, "troca"] : steps} current={current} />;
}
