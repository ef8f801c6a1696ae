import { render } from "preact";
import type { Devices } from "../devices/simulatedDevices";
import { FaceChoice } from "./FaceChoice";

const view = document.createElement("div");
view.className = "face-view";

/**
 * Shows the picture of the camera for faces. Without a desk beside the app, the person before it is chosen there, too.
 */
export function drawFaceView({ faceCamera }: Devices, besideDesk: boolean): void {
  const { elementId = "", image } = faceCamera;
  const place = document.getElementById(elementId);
  if (!place) {
    view.remove();
    return;
  }
  if (view.parentNode !== place) place.append(view);
  render(
    <>
      {image && <img src={image} alt="O que a câmera vê" />}
      {!besideDesk && <FaceChoice faceCamera={faceCamera} />}
    </>,
    view,
  );
}
