import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** Recognises a face only by exactly the picture that was registered. */
export function biometrics(routes: Routes, office: BackOffice): void {
  routes.post("/v1/biometrics/face/recognition", (call) => {
    const { id, image } = call.var.body;
    const customer = office.data.customers.find(({ biometrics }) => biometrics?.id === id);
    return call.json({ recognized: customer?.biometrics?.faceImage === image });
  });
}
