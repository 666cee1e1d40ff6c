import { type ESTree, parseSync, Visitor } from 'vite';
import { writtenText } from './syntax.ts';

/** Looking back, and flags within a pattern: Safari has them since 16.4 and later. */
const NEWER = /\(\?(?:<[=!]|[ims-]+:)/;
/** Most files need no closer look. The flag "v" is newer, too. */
const PERHAPS_NEWER = new RegExp(`${NEWER.source}|/[dgimsy]*v[dgimsy]*[^\\w/]`);

/**
 * The patterns that break a whole file on the oldest browsers that we support. The build translates newer syntax for
 * them, but no pattern: a literal is refused before the first line runs, and so is one that is made outside of functions.
 */
export function findUnreadablePatterns(path: string, code: string): string[] {
  if (!PERHAPS_NEWER.test(code)) return [];
  const faults: string[] = [];
  const refuse = (pattern: string) => faults.push(`${path}: older browsers cannot read /${pattern.slice(0, 100)}/`);
  let depth = 0;
  const enter = () => {
    depth += 1;
  };
  const leave = () => {
    depth -= 1;
  };
  const checkMade = ({ callee, arguments: [first] }: ESTree.CallExpression | ESTree.NewExpression) => {
    if (depth > 0 || callee.type !== 'Identifier' || callee.name !== 'RegExp' || !first) return;
    const pattern = writtenText(first);
    if (pattern && NEWER.test(pattern)) refuse(pattern);
  };
  new Visitor({
    FunctionDeclaration: enter,
    'FunctionDeclaration:exit': leave,
    FunctionExpression: enter,
    'FunctionExpression:exit': leave,
    ArrowFunctionExpression: enter,
    'ArrowFunctionExpression:exit': leave,
    CallExpression: checkMade,
    NewExpression: checkMade,
    Literal(node) {
      if (!('regex' in node)) return;
      const { pattern, flags } = node.regex;
      if (NEWER.test(pattern) || flags.includes('v')) refuse(pattern);
    },
  }).visit(parseSync(path, code).program);
  return faults;
}
