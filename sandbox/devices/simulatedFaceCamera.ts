import type { Clock } from "../../src/platform/clock";
import type { FaceCamera } from "../../src/platform/faceCamera";
import { faces } from "./faces";

/** Milliseconds until the camera has a good picture of the face. */
const LOOK = 2000;

/** A camera for faces. A test says who stands before it: `faceCamera.before = "stranger"`. */
export class SimulatedFaceCamera implements FaceCamera {
  readonly keeps = ["before"];
  before: keyof typeof faces | "fault" = "customer";
  /** The element in which the app shows the camera's picture; nothing while the camera is closed. */
  elementId: string | undefined;
  private stop = () => {};

  constructor(private readonly clock: Clock) {}

  /** The camera's picture. */
  get image(): string | undefined {
    return this.before === "fault" ? undefined : `data:image/jpeg;base64,${faces[this.before]}`;
  }

  async prepare(): Promise<void> {}

  capture(elementId: string, onOpen: () => void): Promise<string> {
    this.elementId = elementId;
    onOpen();
    return new Promise((resolve, reject) => {
      this.stop = this.clock.after(LOOK, () =>
        this.image ? resolve(this.image) : reject(new Error("Câmera com defeito")),
      );
    });
  }

  close(): void {
    this.stop();
    this.elementId = undefined;
  }
}
