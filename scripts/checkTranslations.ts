import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type ESTree, parseSync, Visitor } from 'vite';

/**
 * Finds texts that an English user would see in Russian: literal arguments of `tx(…)`, messages of errors, the texts of
 * exported tables whose name says that they are shown (STATUS_LABELS, REFUSAL_TEXTS …), and the labels in all other
 * exported tables.
 */
const TEXT_TABLE = /(^|_)(LABELS?|TITLES?|TEXTS?|MESSAGES?|HINTS?|NAMES|UNITS|OPTIONS|CAPTIONS?)$/;
const SHOWN_FIELD = /^(label|title|caption|hint|placeholder)$/;
const DICTIONARIES = 'src/core/i18n/en';
const CYRILLIC = /[а-яё]/i;

interface Found {
  text: string;
  place: string;
}

const translations = new Map<string, string>();
const faults: string[] = [];

for (const file of listFiles(DICTIONARIES)) readDictionary(file);
const texts = listFiles('src')
  .filter((file) => !file.startsWith('src/core/i18n/') && !/\.test\.tsx?$/.test(file))
  .flatMap(collectTexts);
const missing = new Map(texts.filter(({ text }) => !translations.has(text)).map(({ text, place }) => [text, place]));
for (const [text, place] of missing) faults.push(`${place}: no English for ${JSON.stringify(text)}`);

for (const fault of faults) console.error(fault);
console.log(`Translations: ${translations.size} entries, ${faults.length} faults`);
process.exitCode = faults.length > 0 ? 1 : 0;

function listFiles(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name))
    .map((name) => join(folder, name));
}

function readDictionary(file: string): void {
  visit(file, {
    Property(property, place) {
      const key = property.key.type === 'Identifier' ? property.key.name : literalText(property.key)[0];
      const english = literalText(property.value)[0];
      if (key === undefined || english === undefined) return;
      const earlier = translations.get(key);
      if (earlier !== undefined && earlier !== english) {
        faults.push(`${place}: ${JSON.stringify(key)} is translated twice: ${earlier} / ${english}`);
      }
      if (placeholders(key) !== placeholders(english)) {
        faults.push(`${place}: ${JSON.stringify(key)} and its English have other placeholders`);
      }
      translations.set(key, english);
    },
  });
}

function collectTexts(file: string): Found[] {
  const source = readFileSync(file, 'utf8');
  if (!CYRILLIC.test(source)) return [];
  const found: Found[] = [];
  const add = (node: ESTree.Node, place: string, context = '') => {
    for (const text of literalText(node)) if (CYRILLIC.test(text)) found.push({ text: text + context, place });
  };
  visit(file, {
    CallExpression(call, place) {
      if (call.callee.type === 'Identifier' && call.callee.name === 'tx' && call.arguments[0]) {
        add(call.arguments[0], place, contextOf(call.arguments[1]));
      }
    },
    NewExpression(creation, place) {
      const isError = creation.callee.type === 'Identifier' && /(Error|Refusal)$/.test(creation.callee.name);
      if (isError && creation.arguments[0]) add(creation.arguments[0], place);
    },
    ExportNamedDeclaration(declaration, place) {
      if (declaration.declaration?.type !== 'VariableDeclaration') return;
      for (const { id, init } of declaration.declaration.declarations) {
        if (id.type !== 'Identifier' || !init) continue;
        if (TEXT_TABLE.test(id.name)) add(init, place);
        // A whole document in Russian (…_RU) has its English one beside it.
        else if (/^[A-Z_]+$/.test(id.name) && !id.name.endsWith('_RU'))
          for (const label of labelsIn(init)) add(label, place);
      }
    },
  });
  return found;
}

function contextOf(params: ESTree.Node | undefined): string {
  if (params?.type !== 'ObjectExpression') return '';
  const context = params.properties.find(
    (property) => property.type === 'Property' && property.key.type === 'Identifier' && property.key.name === 'context',
  );
  return context?.type === 'Property' ? `|${literalText(context.value)[0]}` : '';
}

/** The texts that an expression can give: a literal, both branches of a choice, the values of a table. */
function literalText(node: ESTree.Node): string[] {
  switch (node.type) {
    case 'Literal':
      return typeof node.value === 'string' ? [node.value] : [];
    case 'TemplateLiteral':
      return node.expressions.length === 0 ? [node.quasis[0].value.cooked ?? ''] : [];
    case 'ConditionalExpression':
      return [...literalText(node.consequent), ...literalText(node.alternate)];
    case 'LogicalExpression':
      return [...literalText(node.left), ...literalText(node.right)];
    case 'TSAsExpression':
    case 'TSSatisfiesExpression':
    case 'ParenthesizedExpression':
      return literalText(node.expression);
    case 'ObjectExpression':
      return node.properties.flatMap((property) => (property.type === 'Property' ? literalText(property.value) : []));
    case 'ArrayExpression':
      return node.elements.flatMap((element) => (element ? literalText(element) : []));
    default:
      return [];
  }
}

/** The values of a table's fields that are drawn, however deep they stand. */
function labelsIn(node: ESTree.Node): ESTree.Node[] {
  switch (node.type) {
    case 'ObjectExpression':
      return node.properties.flatMap((property) => {
        if (property.type !== 'Property') return [];
        const isShown = property.key.type === 'Identifier' && SHOWN_FIELD.test(property.key.name);
        return isShown ? [property.value] : labelsIn(property.value);
      });
    case 'ArrayExpression':
      return node.elements.flatMap((element) => (element ? labelsIn(element) : []));
    case 'TSAsExpression':
    case 'TSSatisfiesExpression':
      return labelsIn(node.expression);
    default:
      return [];
  }
}

type Hear<Node> = (node: Node, place: string) => void;

function visit(
  file: string,
  hear: {
    Property?: Hear<ESTree.ObjectProperty>;
    CallExpression?: Hear<ESTree.CallExpression>;
    NewExpression?: Hear<ESTree.NewExpression>;
    ExportNamedDeclaration?: Hear<ESTree.ExportNamedDeclaration>;
  },
): void {
  const source = readFileSync(file, 'utf8');
  const place = (node: { start: number }) => `${file}:${source.slice(0, node.start).split('\n').length}`;
  const { program } = parseSync(file, source);
  new Visitor({
    Property: (node) => hear.Property?.(node as ESTree.ObjectProperty, place(node)),
    CallExpression: (node) => hear.CallExpression?.(node, place(node)),
    NewExpression: (node) => hear.NewExpression?.(node, place(node)),
    ExportNamedDeclaration: (node) => hear.ExportNamedDeclaration?.(node, place(node)),
  }).visit(program);
}

function placeholders(text: string): string {
  return (text.match(/\{\w+\}/g) ?? []).sort().join();
}
