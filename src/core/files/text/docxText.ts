/** What a Word file says, without its looks. The reader is large and comes with the first such file. */
export async function extractDocxText(file: Blob): Promise<string> {
  const { default: mammoth } = await import('mammoth');
  const { value } = await mammoth.extractRawText({ arrayBuffer: await file.arrayBuffer() });
  return value.trim();
}
