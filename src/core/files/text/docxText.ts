import mammoth from 'mammoth';
import { refuseSwollenArchive } from './swollenArchive.ts';

/** What a Word file says, without its looks. */
export async function extractDocxText(file: Blob): Promise<string> {
  const arrayBuffer = await file.arrayBuffer();
  await refuseSwollenArchive(arrayBuffer);
  return (await mammoth.extractRawText({ arrayBuffer })).value.trim();
}
