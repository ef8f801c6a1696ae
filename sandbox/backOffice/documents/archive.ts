import { gzipSync } from "node:zlib";

const BLOCK = 512;

/** Packs these texts as files into one ".tar.gz". */
export function archive(files: Record<string, string>, date: Date): Buffer<ArrayBuffer> {
  const parts = Object.entries(files).flatMap(([name, text]) => {
    const content = Buffer.from(text);
    const rest = Buffer.alloc((BLOCK - (content.length % BLOCK)) % BLOCK);
    return [headerOf(name, content.length, date), content, rest];
  });
  return gzipSync(Buffer.concat([...parts, Buffer.alloc(2 * BLOCK)]));
}

/**
 * The header of one file. Its numbers are octal. The checksum is the sum of all bytes, with blanks in its own place.
 */
function headerOf(name: string, size: number, date: Date): Buffer {
  const header = Buffer.alloc(BLOCK);
  const number = (value: number, digits: number) => `${value.toString(8).padStart(digits, "0")}\0`;
  header.write(name);
  header.write(number(0o644, 7), 100);
  header.write(number(0, 7), 108);
  header.write(number(0, 7), 116);
  header.write(number(size, 11), 124);
  header.write(number(Math.floor(date.getTime() / 1000), 11), 136);
  header.write("        0", 148);
  header.write("ustar\x0000", 257);
  const sum = header.reduce((total, byte) => total + byte, 0);
  header.write(number(sum, 6), 148);
  return header;
}
