import { type ESTree, parseSync, Visitor } from 'vite';
import { writtenText } from './syntax.ts';

/** Looking back, and flags within a pattern: Safari has them since 16.4 and later. The flag "v" is newer, too. */
const NEWER = /\(\?(?:<[=!]|[ims]*-?[ims]+:)/;
/** Newer still: a name that two groups share. */
const NAMED_TWICE = /\(\?<(\w+)>.*\(\?<\1>/s;

/** Stands in a library and never runs: `docx` finds the placeholders of a template with it, and we have none. */
const UNUSED = '(?<=\u0024{})(?:(?!\u0024{}).)+?(?=\u0024{})';

/**
 * The patterns that older browsers refuse, and with a literal its whole file. The build translates newer syntax for
 * them, but no pattern. Many are made from texts, so these are looked through as well.
 */
export function findUnreadablePatterns(path: string, code: string): string[] {
  const faults: string[] = [];
  const refuse = (pattern: string) => faults.push(`${path}: older browsers cannot read /${pattern.slice(0, 100)}/`);
  const checkText = (text = '') => {
    if (NEWER.test(text) && text !== UNUSED) refuse(text);
  };
  // The build makes a call of a literal with a newer flag.
  const checkFlags = ({ callee, arguments: [pattern, flags] }: ESTree.CallExpression | ESTree.NewExpression) => {
    if (callee.type !== 'Identifier' || callee.name !== 'RegExp' || !flags) return;
    if (writtenText(flags)?.includes('v')) refuse(writtenText(pattern) ?? '…');
  };
  new Visitor({
    CallExpression: checkFlags,
    NewExpression: checkFlags,
    TemplateLiteral: (node) => checkText(writtenText(node)),
    Literal(node) {
      if (!('regex' in node)) return checkText(writtenText(node));
      const { pattern, flags } = node.regex;
      if (NEWER.test(pattern) || NAMED_TWICE.test(pattern) || flags.includes('v')) refuse(pattern);
    },
  }).visit(parseSync(path, code).program);
  return faults;
}
