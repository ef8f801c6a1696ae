/** The kit that photographs faces. It finds them by itself, and takes the picture once one is well in sight. */
export interface FaceCamera {
  /** Loads the models that recognise a face. */
  prepare(): Promise<void>;
  /**
   * Shows the camera's picture in this element of the page. `onPhoto` gets the photograph as
   * "data:image/jpeg;base64,…".
   */
  capture(
    elementId: string,
    onOpen: () => void,
    onPhoto: (image: string) => void,
    onFailure: (message?: string) => void,
  ): void;
  close(): Promise<void>;
}
