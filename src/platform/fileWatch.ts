/** The maker's file-watch plugin: it reports files that are deleted from a folder. */
export interface FileWatch {
  watch(
    id: number,
    folder: string,
    event: "DELETE",
    onEvent: (event: { path?: string }) => void,
    onError: (error: unknown) => void,
  ): void;
}
