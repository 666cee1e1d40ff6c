/*
 * Lays out document blocks as an A4 PDF and returns it as a file. The orientation is settled
 * first, because the content width follows from it, and from that the column widths, picture
 * limits and header line. The fonts that the title and blocks need are loaded before rendering.
 * The blocks are then walked in order, and a table may take back the node pushed before it, either
 * to absorb its heading or to stay together with a short table.
 */
import type { Content, ContentText, TDocumentDefinitions } from 'pdfmake/interfaces';
import { APP_WEB_HOST } from '../../../core/appIdentity.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { logoSvg } from '../../html/logo.ts';
import { appDisplayName } from '../../html/pieces.ts';
import {
  blockText,
  type DocumentBlock,
  documentFile,
  type GeneratedDocumentFile,
  type ImageBlock,
  needsLandscape,
  type TextBlock,
} from '../documentBlocks.ts';
import { DOCUMENT_PALETTE, documentStamp } from '../exportStyles.ts';
import { drawingMarkup } from '../images.ts';
import { keepFigures } from '../plainText.ts';
import { spareFontsFor, splitByFont } from './fontRuns.ts';
import { loadPdfFonts, type PdfFonts } from './pdfFonts.ts';
import { fitPdfTables, type PdfPage, pdfTable } from './pdfTables.ts';

const SIDE_MARGIN = 44;
const PICTURE_HEIGHT = 330;
/**
 * Counted in rows, header rows included: a table of 12 is kept together with the signatures below
 * it, one of 13 is not.
 */
const SHORT_TABLE = 12;
const { ink, text: textColor, muted, line } = DOCUMENT_PALETTE;

export async function writePdfDocument(
  title: string,
  blocks: DocumentBlock[],
  storedContent: string,
): Promise<GeneratedDocumentFile> {
  const landscape = needsLandscape(blocks);
  // A4 in points: less two margins of 44, an upright page leaves 507.28 and a landscape one
  // 753.89.
  const page: PdfPage = { landscape, contentWidth: (landscape ? 841.89 : 595.28) - 2 * SIDE_MARGIN };
  // The texts are joined just to find the spare fonts. Block text that gets split by font has to
  // be covered by textOf, because a run can't name a font that was not registered.
  const fonts = await loadPdfFonts(spareFontsFor([title, ...blocks.map(textOf)].join(' ')));
  const definition: TDocumentDefinitions = {
    pageSize: 'A4',
    pageOrientation: landscape ? 'landscape' : 'portrait',
    pageMargins: [SIDE_MARGIN, 68, SIDE_MARGIN, 46],
    info: { title, author: appDisplayName(), creator: 'Doroz', subject: title },
    defaultStyle: { font: 'Roboto', fontSize: 10, lineHeight: 1.2 },
    header: pageHeader(page.contentWidth),
    footer: pageFooter,
    // A heading never stands last on a page, nor do several below each other.
    pageBreakBefore: (node, nodes) =>
      node.headlineLevel !== undefined &&
      nodes.getFollowingNodesOnPage().every(({ headlineLevel }) => headlineLevel !== undefined),
    content: [
      { text: splitByFont({ text: title }), fontSize: 21, bold: true, color: `#${textColor}`, margin: [0, 4, 0, 8] },
      { text: documentStamp(), fontSize: 9, color: `#${muted}`, margin: [0, 0, 0, 18] },
      ...pageContent(blocks, page),
    ],
  };
  return documentFile(await render(definition, fonts), title, 'pdf', 'application/pdf', storedContent);
}

function textOf(block: DocumentBlock): string {
  if (block.kind === 'text') return blockText(block);
  return block.kind === 'table' ? block.rows.flatMap((row) => row.map((cell) => cell.text)).join(' ') : '';
}

function pageContent(blocks: DocumentBlock[], page: PdfPage): Content[] {
  const content: Content[] = [];
  const fits = fitPdfTables(blocks, page);
  // After each round the last node in content belongs to the block just handled. Both pops below
  // rely on this, so a block must not push a second node after its own.
  for (const [index, block] of blocks.entries()) {
    const above = blocks[index - 1];
    if (block.kind === 'text') content.push(paragraph(block, blocks[index + 1]?.kind === 'table'));
    else if (block.kind === 'image') content.push(picture(block, page.contentWidth));
    else {
      // Only a real heading moves into the table. A plain line above it stays a paragraph and is
      // held to the table by its headlineLevel.
      const headed = above?.kind === 'text' && above.level > 0;
      const table = pdfTable(
        block,
        fits.get(block)!,
        page,
        headed ? withoutHeadline(content.pop() as ContentText) : undefined,
      );
      // Can't coincide with a heading being taken, as that needs text above and this needs a
      // table.
      const closesShortTable = block.signature && above?.kind === 'table' && above.rows.length <= SHORT_TABLE;
      // The pop runs before the push, so the joined pair replaces the earlier table instead of
      // repeating it.
      content.push(closesShortTable ? keptTogether(content.pop() as Content, table) : table);
    }
  }
  return endAtLastLine(content);
}

/** Nobody signs a page that holds nothing but the places to sign. */
const keptTogether = (...stack: Content[]): Content => ({ stack, unbreakable: true, margin: [0, 0, 0, 0] });

/** Space below the last block could open an empty page. */
function endAtLastLine(content: Content[]): Content[] {
  const last = content.at(-1);
  if (!last) return content;
  // Relies on each node from pageContent having a margin of four numbers, which is why
  // keptTogether sets one of zeros. A table's [0, 3, 0, 12] becomes [0, 3, 0, 0].
  const [left, top, right] = (last as { margin: number[] }).margin;
  return [...content.slice(0, -1), { ...(last as ContentText), margin: [left, top, right, 0] }];
}

/** What stands right above a table is its name: like a heading it never ends a page. */
function paragraph(block: TextBlock, aboveTable: boolean): ContentText {
  const heading = block.level > 0;
  // Plain text above a table gets a headlineLevel too, even when its level is 0. pageBreakBefore
  // compares with undefined, so 0 counts as a headline there; a test for truthiness would let such
  // a line end a page.
  return {
    text: block.runs.flatMap((run) => splitByFont({ ...run, text: keepFigures(run.text) })),
    fontSize: block.level === 1 ? 17 : heading ? 12 : 10,
    bold: heading,
    color: `#${heading ? ink : textColor}`,
    margin: [0, heading ? 12 : 0, 0, 7],
    ...(heading || aboveTable ? { headlineLevel: block.level } : {}),
  };
}

/**
 * Inside the table the header row settings hold the heading in place, so it must no longer take
 * part in pageBreakBefore.
 */
function withoutHeadline({ headlineLevel: _, ...heading }: ContentText): ContentText {
  return heading as ContentText;
}

function picture(block: ImageBlock, width: number): Content {
  const margin: [number, number, number, number] = [0, 8, 0, 12];
  // embedPictures makes the same test for PDF and loads no picture for such a block, so the two
  // have to agree.
  const svg = drawingMarkup(block.source);
  if (svg) return { svg, fit: [width, PICTURE_HEIGHT], margin };
  // A picture of 200 by 100 gets exactly that as its box. One of 1800 by 900 gets the content
  // width by 330, and pdfmake keeps its proportions within it.
  const { dataUrl = '', ...size } = block.picture ?? { width, height: PICTURE_HEIGHT };
  // Pictures are made smaller, never larger.
  return { image: dataUrl, fit: [Math.min(width, size.width), Math.min(PICTURE_HEIGHT, size.height)], margin };
}

/**
 * Drawn inside the top page margin of 68 points without pushing the body down, so a taller header
 * would run into the text.
 */
function pageHeader(width: number): Content {
  return {
    margin: [SIDE_MARGIN, 23, SIDE_MARGIN, 0],
    stack: [
      {
        columns: [
          { svg: logoSvg(24), width: 24 },
          { text: appDisplayName(), bold: true, fontSize: 14, color: `#${ink}`, margin: [8, 3, 0, 0] },
          { text: APP_WEB_HOST, alignment: 'right', fontSize: 8, color: `#${muted}`, margin: [0, 7, 0, 0] },
        ],
      },
      { canvas: [{ type: 'line', x1: 0, y1: 9, x2: width, y2: 9, lineWidth: 1, lineColor: `#${line}` }] },
    ],
  };
}

/**
 * Handed over as a function, because pdfmake calls it for each page once the total is known.
 */
function pageFooter(current: number, pages: number): Content {
  return {
    margin: [SIDE_MARGIN, 14, SIDE_MARGIN, 0],
    fontSize: 8,
    color: `#${muted}`,
    columns: [`${appDisplayName()} · ${tx('Документы')}`, { text: `${current} / ${pages}`, alignment: 'right' }],
  };
}

async function render(definition: TDocumentDefinitions, fonts: PdfFonts): Promise<BlobPart> {
  const { default: pdfMake } = await import('pdfmake/build/pdfmake.js');
  pdfMake.addVirtualFileSystem(fonts.files);
  // Files and families have to be registered before createPdf. The family names must match
  // "Roboto" in defaultStyle and the font names that splitByFont puts on runs.
  pdfMake.addFonts(fonts.families);
  return new Uint8Array(await pdfMake.createPdf(definition).getBuffer());
}
