/** Reports files that are deleted from a folder, by their names. */
export interface FileWatch {
  watch(folder: string, onDelete: (name: string) => void, onError: (error: unknown) => void): void;
}
