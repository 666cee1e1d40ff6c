import { type ESTree, Visitor } from 'vite';
import { isTestCode, type Sources } from './sources.ts';
import {
  entries,
  type Module,
  nameOf,
  openModules,
  outcomes,
  topConstants,
  type Value,
  writtenText,
} from './syntax.ts';

/** Tables whose name says that all their texts are shown (STATUS_LABELS, REFUSAL_TEXTS …). */
const TEXT_TABLE = /(^|_)(LABELS?|TITLES?|TEXTS?|MESSAGES?|HINTS?|NAMES|UNITS|OPTIONS|CAPTIONS?)$/;
const SHOWN_FIELD = /^(label|title|caption|hint|placeholder|description)$/;
/** Properties that hold stored values or keys, which stay Russian in every language. */
const DATA_PROPERTY = /^(key|value|defaultValue|unit|data-.*)$/;
const DICTIONARIES = 'src/core/i18n/en/';
const CYRILLIC = /[а-яё]/i;
/** English has one word for each of these, however many people write its texts. A phone lists the app as "Duroz". */
const ENGLISH_WORDS: readonly [wrong: RegExp, right: string][] = [
  [/(?<!\{)\bspaces?\b/i, 'workspace'],
  [/e-mail/i, 'email'],
  [/(?<!Apps → )(Duroz|Dudov|Dudedu|Dirud|Zerud)/, 'Doroz'],
];

/** What procedures refuse with, and what their notices say. */
const DATABASE_TEXTS = /(?:raise exception|notify_people\(|notify_workspace_members\()[\s\S]*?;\n/gi;

/**
 * Texts that an English user would see in Russian: those without English, and those that are shown without `tx`. `schema`
 * is the SQL of the database.
 */
export function findTranslationFaults(sources: Sources, schema = ''): string[] {
  const open = openModules(sources);
  const paths = [...sources.keys()].filter((path) => !isTestCode(path));
  const faults = new Set<string>();
  const english = readDictionaries(paths.filter((path) => path.startsWith(DICTIONARIES)).map(open), faults);

  for (const path of paths.filter((path) => !path.startsWith('src/core/i18n/'))) {
    const module = open(path);
    const { translated, shownRaw } = collectTexts(module);
    for (const { text, place } of translated) {
      if (!english.has(text)) faults.add(`${place}: no English for ${JSON.stringify(text)}`);
    }
    for (const { text, place } of shownRaw) faults.add(`${place}: ${JSON.stringify(text)} is shown without tx`);
  }

  const sentences = new Set([...english.keys()].map((text) => text.replace(/\{\w+\}/g, '%')));
  for (const text of databaseTexts(schema)) {
    if (!sentences.has(text)) faults.add(`The database says ${JSON.stringify(text)}, which has no English`);
  }
  return [...faults];
}

/** With a % for each value that is filled in. */
function databaseTexts(schema: string): string[] {
  const literals = [...schema.matchAll(DATABASE_TEXTS)].flatMap(([call]) => call.match(/'(?:[^']|'')*'/g) ?? []);
  return literals
    .filter((literal) => CYRILLIC.test(literal))
    .map((literal) => literal.slice(1, -1).replaceAll("''", "'").replace(/%s/g, '%'));
}

function readDictionaries(dictionaries: Module[], faults: Set<string>): Map<string, string> {
  const english = new Map<string, string>();
  for (const module of dictionaries) {
    const tables = topConstants(module.program).flatMap(({ node }) => outcomes({ node, module }));
    for (const { name: key = '', node } of tables.flatMap(entries)) {
      const text = writtenText(node) ?? '';
      const earlier = english.get(key) ?? text;
      const entry = () => `${module.place(node)}: ${JSON.stringify(key)}`;
      if (earlier !== text) faults.add(`${entry()} is translated twice: ${earlier} / ${text}`);
      if (placeholders(key) !== placeholders(text)) faults.add(`${entry()} and its English have other placeholders`);
      for (const [wrong, right] of ENGLISH_WORDS) {
        if (wrong.test(text)) faults.add(`${entry()}: English says "${right}"`);
      }
      english.set(key, text);
    }
  }
  return english;
}

interface Found {
  text: string;
  place: string;
}

function collectTexts(module: Module): { translated: Found[]; shownRaw: Found[] } {
  const translated: Found[] = [];
  const shownRaw: Found[] = [];
  const add = (list: Found[], node: ESTree.Node, values = outcomes({ node, module }), suffix = '') => {
    for (const text of values.map((value) => writtenText(value.node) ?? '')) {
      if (CYRILLIC.test(text)) list.push({ text: text + suffix, place: module.place(node) });
    }
  };
  const addChildren = ({ children }: { children: ESTree.Node[] }) => {
    for (const child of children) add(shownRaw, child);
  };

  new Visitor({
    CallExpression({ callee, arguments: given }) {
      if (nameOf(callee) === 'tx' && given[0]) add(translated, given[0], undefined, contextOf(given[1], module));
      const isToast = callee.type === 'MemberExpression' && nameOf(callee.object) === 'toast';
      if (isToast) for (const text of given) add(shownRaw, text);
    },
    // The message of an error is translated where it is shown.
    NewExpression({ callee, arguments: [message] }) {
      if (message && message.type !== 'TemplateLiteral' && /(Error|Refusal)$/.test(nameOf(callee) ?? ''))
        add(translated, message);
    },
    JSXAttribute({ name, value }) {
      if (!value || DATA_PROPERTY.test(nameOf(name) ?? '')) return;
      add(
        shownRaw,
        value,
        outcomes({ node: value, module }).flatMap((given) => [given, ...labelsIn(given)]),
      );
    },
    JSXElement: addChildren,
    JSXFragment: addChildren,
  }).visit(module.program);

  for (const { name, node } of topConstants(module.program)) {
    // A whole document in Russian (…_RU) has its English one beside it.
    if (!/^[A-Z_]+$/.test(name) || name.endsWith('_RU')) continue;
    add(translated, node, (TEXT_TABLE.test(name) ? leavesOf : labelsIn)({ node, module }));
  }
  return { translated, shownRaw };
}

function contextOf(params: ESTree.Node | undefined, module: Module): string {
  const context = params && entries({ node: params, module }).find(({ name }) => name === 'context');
  return context ? `|${writtenText(context.node)}` : '';
}

function leavesOf(table: Value): Value[] {
  return outcomes(table).flatMap((value) => [value, ...entries(value).flatMap(leavesOf)]);
}

/** The values of a table's fields that are drawn, however deep they stand. */
function labelsIn(table: Value): Value[] {
  return outcomes(table)
    .flatMap(entries)
    .flatMap((entry) => (SHOWN_FIELD.test(entry.name ?? '') ? outcomes(entry) : labelsIn(entry)));
}

function placeholders(text: string): string {
  return (text.match(/\{\w+\}/g) ?? []).sort().join();
}
