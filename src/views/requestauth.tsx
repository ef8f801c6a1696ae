import type { SupervisorForm } from "../shell/SupervisorForm";
import { SupervisorFields } from "../widgets/SupervisorFields";

export default function RequestAuth({ ctrl }: { ctrl: SupervisorForm }) {
  return (
    <>
      <h2>Para prosseguir, é necessário autorização</h2>
      <SupervisorFields form={ctrl} />
    </>
  );
}
