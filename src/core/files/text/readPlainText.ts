/** UTF-8, or else Windows-1251, in which Russian office programs save their text files. */
export async function readPlainText(file: Blob): Promise<string> {
  const bytes = await file.arrayBuffer();
  try {
    // As a stream, since the bytes may be a slice that ends within a letter.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes, { stream: true });
  } catch {
    return new TextDecoder('windows-1251').decode(bytes);
  }
}
