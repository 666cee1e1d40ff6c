/*
 * Renders marked text as React elements: `parseBlocks` splits it into blocks, `Block` picks the
 * element for each kind, and `Spans` runs `parseSpans` over the text inside. No HTML string is
 * injected, so tags in the content show up as characters.
 */
import { useMemo } from 'react';
import { parseBlocks, parseSpans, type TextBlock } from './parseBlocks.ts';

interface FormattedTextProps {
  content: string;
  className?: string;
}

/** An answer of the assistant with its headings, lists, quotes, bold words and code. */
export function FormattedText({ content, className = '' }: FormattedTextProps) {
  // A new `className` alone reuses the parsed blocks.
  const blocks = useMemo(() => parseBlocks(content), [content]);
  return (
    <div className={`flex flex-col gap-2 wrap-anywhere ${className}`}>
      {blocks.map((block, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the blocks of a text only change together
        <Block key={index} block={block} />
      ))}
    </div>
  );
}

/**
 * Indexed by level minus 1, so '## x' with level 2 takes 'text-title'. The parser gives levels 1
 * to 4, hence four entries.
 */
const HEADING_SIZES = ['text-heading', 'text-title', 'text-body', 'text-body'];

/**
 * Headings are bold paragraphs, so they do not enter the page's outline of headings.
 */
function Block({ block }: { block: TextBlock }) {
  switch (block.kind) {
    case 'heading':
      return (
        <p className={`font-bold leading-tight ${HEADING_SIZES[block.level - 1]}`}>
          <Spans text={block.content} />
        </p>
      );
    case 'list': {
      // The browser numbers the items afresh, since the parser drops the written numbers: '1.' and
      // '3.' come out as 1 and 2.
      const List = block.ordered ? 'ol' : 'ul';
      return (
        <List className={`pl-6 leading-[1.6] ${block.ordered ? 'list-decimal' : 'list-disc'}`}>
          {block.items.map((item, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the items of a text only change together
            <li key={index}>
              <Spans text={item} />
            </li>
          ))}
        </List>
      );
    }
    // Quotes and paragraphs arrive with their lines joined by '\n', which `whitespace-pre-line`
    // turns into visible breaks.
    case 'quote':
      return (
        <blockquote className="whitespace-pre-line border-accent border-l-2 pl-3 text-muted italic">
          <Spans text={block.content} />
        </blockquote>
      );
    case 'paragraph':
      return (
        <p className="whitespace-pre-line leading-[1.65]">
          <Spans text={block.content} />
        </p>
      );
  }
}

function Spans({ text }: { text: string }) {
  return parseSpans(text).map((span, index) => {
    // The spans of a text only change together.
    const key = `${index}`;
    if (span.kind === 'bold') {
      return (
        <strong key={key} className="font-semibold text-text">
          {span.text}
        </strong>
      );
    }
    if (span.kind === 'code') {
      return (
        <code key={key} className="rounded-[6px] bg-accent/12 px-1 py-0.5 font-mono text-[0.85em] text-accent-text">
          {span.text}
        </code>
      );
    }
    // A bare string needs no key in a list.
    return span.text;
  });
}
