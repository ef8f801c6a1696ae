/** The kit that photographs faces. It finds them by itself, and takes the picture once one is well in sight. */
export interface FaceCamera {
  /** Loads the models by which it knows a face. */
  prepare(): Promise<void>;
  /** What the camera sees is shown in an element of the page. The picture comes as "data:image/jpeg;base64,…". */
  capture(
    elementId: string,
    onOpen: () => void,
    onPhoto: (image: string) => void,
    onFailure: (message?: string) => void,
  ): void;
  close(): Promise<void>;
}
