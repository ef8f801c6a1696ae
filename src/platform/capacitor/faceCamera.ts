import { Capacitor, registerPlugin } from "@capacitor/core";
import type { FaceCamera } from "../faceCamera";

/** In points of the page. */
type Place = Pick<DOMRect, "left" | "top" | "width" | "height">;

/** How the kit takes the picture, and the colours and texts that it shows meanwhile. */
const configuration = {
  TYPE: 2,
  FACE_MODE: 1,
  LABEL_DOCUMENT_TYPE_OTHERS: "doc",
  cameraType: { code: 2 },
  layout: {
    silhouette: { primary: "#0bbd26", secondary: "#bd0b0b", neutral: "#fff" },
    captureButton: { background: "#0bbd26", text: "#fff" },
    loadingText: "Aguarde...",
    messageBox: { background: "#fff", text: "#000" },
    documentBox: { background: "#fff", text: "#000" },
  },
};

/** The plugin of the face kit. Its first callback says that the camera is open. `capture` may follow `close`. */
interface FaceCapturePlugin {
  prepare(): Promise<void>;
  capture(
    options: { place: Place; configuration: object },
    callback: (event: { image?: string } | null, error?: { message?: string }) => void,
  ): Promise<string>;
  close(): Promise<void>;
}

const plugin = registerPlugin<FaceCapturePlugin>("FaceCapture");

/** Undefined on a device without the kit. */
export function faceCameraOfDevice(): FaceCamera | undefined {
  if (!Capacitor.isPluginAvailable("FaceCapture")) return undefined;
  return {
    prepare: () => plugin.prepare(),
    capture(elementId, onOpen, onPhoto, onFailure) {
      const start = async () => {
        const place = await placeOf(elementId);
        await plugin.capture({ place, configuration }, (event, error) => {
          if (!event) onFailure(error?.message);
          else if (event.image) onPhoto(event.image);
          else onOpen();
        });
      };
      start().catch((failure: { message?: string }) => onFailure(failure.message));
    },
    close: () => plugin.close(),
  };
}

/** Waits for the element, whose window may not be drawn yet, and then until this window has slid to its place. */
async function placeOf(elementId: string): Promise<Place> {
  for (;;) {
    const element = document.getElementById(elementId);
    if (element) {
      const movements = element.closest("dialog")?.getAnimations() ?? [];
      await Promise.all(movements.map(({ finished }) => finished));
      return element.getBoundingClientRect();
    }
    await new Promise(requestAnimationFrame);
  }
}
