import { Check } from "lucide-preact";

/** Where the operator stands on a road of several screens. */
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

/** Those of a sale whose goods come back. */
export function ReturnSteps({ op, current }: { op: string; current: string }) {
  const steps = ["busca", "produto", "justificar"];
  return <Steps steps={op === "EXCHANGE" ? [...steps, "troca"] : steps} current={current} />;
}
