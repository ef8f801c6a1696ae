/** Films with the camera on the back of the device. The size is a wish, in pixels. */
export function openFilm(width: number, height: number): Promise<MediaStream> {
  const video = {
    facingMode: "environment",
    width: { ideal: width },
    height: { ideal: height },
    // Otherwise the browser squeezes a picture that stands upright.
    resizeMode: "none",
  };
  return navigator.mediaDevices.getUserMedia({ video });
}

export function endFilm(film: MediaStream): void {
  for (const track of film.getTracks()) track.stop();
}
