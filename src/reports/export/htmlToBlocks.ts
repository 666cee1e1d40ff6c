/*
 * Turns a page of HTML into a flat list of texts, pictures and tables in reading order. The parsed
 * body is first rid of what belongs to the screen or the report's frame, and then walked from the
 * top. An element with blocks inside is split at them, while one without becomes a single
 * paragraph of styled runs. The cleaning changes the parsed copy in place, so it has to be
 * finished before the reading starts.
 */
import type { DocumentBlock, DocumentCell, DocumentRun } from './documentBlocks.ts';
import { isHidden } from './hiddenElements.ts';
import { elementPlainText, removeControlCharacters } from './plainText.ts';
import { tableToBlock } from './tableGrid.ts';

/**
 * Elements that end the paragraph around them. Others, such as span or b, are read as part of the
 * running text.
 */
const BLOCK_ELEMENT = /^(div|section|article|main|table|p|h[1-6]|ul|ol|li|img|svg)$/i;
const REPORT_FURNITURE = '.doc-footer, .doc-brand, .brand, .brand-sub, .doc-e2ee, .doc-qr';
/** Captions of the application around older stored documents; they are no part of the text. */
const SCREEN_CAPTION = new RegExp(
  '^(E2EE(-валидация · подтверждено|-validation · confirmed)?|DUROZ // ЭКОСИСТЕМА|DOROZ // ECOSYSTEM' +
    '|Попробуйте|Try|Doroz онлайн|Doroz online)$',
);
const XHTML = 'http://www.w3.org/1999/xhtml';

/** Prepared HTML as the flat list that every writer reads. */
export function htmlToDocumentBlocks(html: string): DocumentBlock[] {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  replaceMastheads(body);
  for (const element of [...body.querySelectorAll(REPORT_FURNITURE)]) element.remove();
  removeUnseen(body);
  return readElement(body);
}

/** Of a report's masthead only the period survives; the writers print brand and stamp themselves. */
function replaceMastheads(body: HTMLElement): void {
  for (const masthead of [...body.querySelectorAll('.doc-masthead')]) {
    const meta = masthead.querySelector('.doc-report-meta');
    // Without the meta part the paragraph stays empty, and an empty paragraph yields no block.
    const paragraph = body.ownerDocument.createElement('p');
    if (meta) {
      // Everything from the stamp's label on is cut off. «Период отчёта», a line break and «5
      // марта 2026» become «Период отчёта: 5 марта 2026».
      const pairs = elementPlainText(meta).split(/Сформировано|Generated|Created/)[0];
      paragraph.textContent = pairs.trim().replace(/\n+/, ': ').replace(/\n/g, ' ');
    }
    masthead.replaceWith(paragraph);
  }
}

/** A cell is emptied, never removed: its row would shift. */
function removeUnseen(body: HTMLElement): void {
  // The list is made before anything is removed, so taking elements out doesn't upset the loop.
  for (const element of [...body.querySelectorAll('*')]) {
    const isCell = /^t[dh]$/i.test(element.tagName);
    // Captions are looked for only in elements without children and outside cells: a cell that
    // says «Try» is data.
    if (isHidden(element)) {
      if (isCell) element.textContent = '';
      else element.remove();
    } else if (!isCell && element.children.length === 0 && SCREEN_CAPTION.test(element.textContent?.trim() ?? '')) {
      element.remove();
    }
  }
}

/**
 * The order of the cases matters: a metrics strip has to be caught before it is split like an
 * ordinary container, and a heading stays one text even if it holds block elements.
 */
function readElement(element: Element): DocumentBlock[] {
  const tag = element.tagName.toLowerCase();
  if (tag === 'svg') return [drawingBlock(element)];
  if (element.hasAttribute('data-doc-metrics')) return metricsTable(element);
  // A table that yields no block is left out.
  if (tag === 'table') return [tableToBlock(element)].filter((table) => table !== null);
  if (tag === 'img') {
    return [{ kind: 'image', source: element.getAttribute('src') ?? '', alt: element.getAttribute('alt') ?? '' }];
  }
  if (/^h[1-6]$/.test(tag)) return textBlock([...element.childNodes], Number(tag[1]));
  if (![...element.children].some(isBlockElement)) {
    const mark = tag === 'li' ? [{ text: listMark(element) }] : [];
    return textBlock([...element.childNodes], isSectionTitle(element) ? 2 : 0, mark);
  }
  return splitAtBlocks(element);
}

function isBlockElement(element: Element): boolean {
  return BLOCK_ELEMENT.test(element.tagName);
}

/** Reports write the titles of their sections as bold capitals. */
function isSectionTitle(element: Element): boolean {
  const style = element.getAttribute('style') ?? '';
  // Only a weight in figures counts: «bold» gives NaN, which is never 600 or more.
  const weight = Number(style.match(/(?:^|;)\s*font-weight\s*:\s*(\d+)/i)?.[1]);
  return /(?:^|;)\s*text-transform\s*:\s*uppercase/i.test(style) && weight >= 600;
}

/**
 * Loose text between blocks gets paragraphs of its own: «a», a p with «b», then «c» give three
 * blocks in that order.
 */
function splitAtBlocks(element: Element): DocumentBlock[] {
  const blocks: DocumentBlock[] = [];
  let inline: ChildNode[] = [];
  for (const node of element.childNodes) {
    if (node.nodeType === 1 && isBlockElement(node as Element)) {
      blocks.push(...textBlock(inline, 0), ...readElement(node as Element));
      inline = [];
    } else inline.push(node);
  }
  return [...blocks, ...textBlock(inline, 0)];
}

/**
 * The mark is added after trimming, so an empty list item leaves no lone bullet.
 */
function textBlock(nodes: ChildNode[], level: number, mark: DocumentRun[] = []): DocumentBlock[] {
  const runs = trimRuns(nodes.flatMap((node) => readRuns(node, {})));
  return runs.length > 0 ? [{ kind: 'text', runs: [...mark, ...runs], level }] : [];
}

function readRuns(node: Node, style: Omit<DocumentRun, 'text'>): DocumentRun[] {
  if (node.nodeType === 3) {
    // Any run of whitespace becomes one space, no-break spaces included.
    const text = removeControlCharacters(node.textContent ?? '').replace(/\s+/g, ' ');
    return text ? [{ ...style, text }] : [];
  }
  if (node.nodeType !== 1) return [];
  const element = node as Element;
  // Skips drawings inside running text, as their labels would otherwise be read as words.
  if (element.namespaceURI !== XHTML || isHidden(element)) return [];
  const tag = element.tagName.toLowerCase();
  if (tag === 'br') return [{ text: '\n' }];
  // A copy, so that bold or a link ends with its element and doesn't reach the siblings.
  const inner = { ...style };
  if (tag === 'b' || tag === 'strong') inner.bold = true;
  if (tag === 'i' || tag === 'em') inner.italics = true;
  const address = tag === 'a' ? element.getAttribute('href') : null;
  // Other addresses, relative ones among them, lose the link but keep their text.
  if (address && /^(https?|mailto):/i.test(address)) inner.link = address;
  return [...element.childNodes].flatMap((child) => readRuns(child, inner));
}

/** The source's line breaks and indentation around a text are no part of it. */
function trimRuns(runs: DocumentRun[]): DocumentRun[] {
  // Copied because the trimming below writes into the runs.
  const trimmed = runs.map((run) => ({ ...run }));
  // A run that is nothing but whitespace is dropped and the next one trimmed in its place, so line
  // breaks at the start go too; the second loop does the same from the end.
  while (trimmed.length > 0) {
    trimmed[0].text = trimmed[0].text.trimStart();
    if (trimmed[0].text) break;
    trimmed.shift();
  }
  while (trimmed.length > 0) {
    const last = trimmed[trimmed.length - 1];
    last.text = last.text.trimEnd();
    if (last.text) break;
    trimmed.pop();
  }
  return trimmed;
}

function listMark(item: Element): string {
  const list = item.parentElement;
  if (list?.tagName.toLowerCase() !== 'ol') return '• ';
  const start = Number.parseInt(list.getAttribute('start') ?? '', 10);
  // In a list that starts at 5 the second item has index 1 and gets «6. ». The check for NaN lets
  // a start of 0 count.
  return `${[...list.children].indexOf(item) + (Number.isNaN(start) ? 1 : start)}. `;
}

/**
 * The drawing travels as an SVG data address, so that the writers can treat it like any other
 * picture.
 */
function drawingBlock(drawing: Element): DocumentBlock {
  const markup = new XMLSerializer().serializeToString(drawing);
  return {
    kind: 'image',
    source: `data:image/svg+xml;charset=utf-8,${encodeURIComponent(markup)}`,
    alt: drawing.getAttribute('aria-label') ?? '',
  };
}

function metricsTable(strip: Element): DocumentBlock[] {
  // A metric is a pair of label and value; children of another shape are passed over. Three
  // metrics make a table of three columns, with the labels as header row and the values below.
  const metrics = [...strip.children].filter((metric) => metric.children.length === 2);
  if (metrics.length === 0) return [];
  const cell = (element: Element, header: boolean): DocumentCell => {
    return { text: elementPlainText(element), colSpan: 1, rowSpan: 1, header, numeric: true };
  };
  return [
    {
      kind: 'table',
      rows: [
        metrics.map((metric) => cell(metric.children[0], true)),
        metrics.map((metric) => cell(metric.children[1], false)),
      ],
      columns: metrics.length,
      headerRows: 1,
      signature: false,
    },
  ];
}
