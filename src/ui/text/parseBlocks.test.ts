/*
 * Compares inputs with the exact output expected. The first table fixes where a line counts as
 * heading, list or quote and where it stays a paragraph; the second flattens spans to 'kind:text'
 * strings and shows that links and HTML stay plain.
 */
import { expect, test } from 'vitest';
import { parseBlocks, parseSpans } from './parseBlocks.ts';

// Near misses stand beside the hits: five hashes, or a mark with no space after it, give a
// paragraph with the mark left in.
test.each([
  ['## Итог', [{ kind: 'heading', level: 2, content: 'Итог' }]],
  ['##### Итог', [{ kind: 'paragraph', content: '##### Итог' }]],
  ['#склад', [{ kind: 'paragraph', content: '#склад' }]],
  ['1. Цемент\n3. Песок', [{ kind: 'list', ordered: true, items: ['Цемент', 'Песок'] }]],
  [
    'Осталось:\n- цемент\n* песок\nВсё',
    [
      { kind: 'paragraph', content: 'Осталось:' },
      { kind: 'list', ordered: false, items: ['цемент', 'песок'] },
      { kind: 'paragraph', content: 'Всё' },
    ],
  ],
  ['> раз\n> два', [{ kind: 'quote', content: 'раз\nдва' }]],
  ['>раз', [{ kind: 'paragraph', content: '>раз' }]],
  [
    'Один\nдва\n\nТри',
    [
      { kind: 'paragraph', content: 'Один\nдва' },
      { kind: 'paragraph', content: 'Три' },
    ],
  ],
])('%j', (text, blocks) => expect(parseBlocks(text)).toEqual(blocks));

// In '2 * 3 = 6' the asterisk has no partner, so the whole text is one plain span.
test.each([
  ['**Три** мешка `Лесная`', ['bold:Три', 'plain: мешка ', 'code:Лесная']],
  ['*Срочно* и __важно__', ['bold:Срочно', 'plain: и ', 'bold:важно']],
  ['[ссылка](javascript:alert(1)) <b>x</b>', ['plain:[ссылка](javascript:alert(1)) <b>x</b>']],
  ['2 * 3 = 6', ['plain:2 * 3 = 6']],
])('%j', (text, spans) => expect(parseSpans(text).map((span) => `${span.kind}:${span.text}`)).toEqual(spans));
