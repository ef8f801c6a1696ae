/** Photographs faces. It finds them by itself, and takes the picture once one is well in sight. */
export interface FaceCamera {
  /** Loads what recognises a face. Fails where there is no camera. */
  prepare(): Promise<void>;
  /**
   * Shows the camera's picture in this element of the page, and returns the photograph as "data:image/jpeg;base64,…".
   * When it fails with a message, the operator reads it.
   */
  capture(elementId: string, onOpen: () => void): Promise<string>;
  /** Ends the capture. */
  close(): void;
}
