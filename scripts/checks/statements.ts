import { type ESTree, parseSync, Visitor } from 'vite';
import { writtenText } from './syntax.ts';

const STATEMENT = /^\s*(?:with|select|insert into|update|delete from)\s+\w/i;

/** The SQL statements that stand in a source, with 1 for each inserted value. One that is told its table is left out. */
export function findStatements(path: string, source: string): { place: string; sql: string }[] {
  const found: { place: string; sql: string }[] = [];
  const keep = (node: ESTree.Node) => {
    const text = writtenText(node);
    if (!text || !STATEMENT.test(text)) return;
    const line = source.slice(0, node.start).split('\n').length;
    found.push({ place: `${path}:${line}`, sql: text.replaceAll('\u0024{}', '1') });
  };
  new Visitor({ TemplateLiteral: keep, Literal: keep }).visit(parseSync(path, source).program);
  return found;
}
