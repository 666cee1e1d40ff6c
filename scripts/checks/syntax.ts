import { dirname, join } from 'node:path';
import { type ESTree, parseSync } from 'vite';
import type { Sources } from './sources.ts';

export interface Module {
  program: ESTree.Program;
  /** `path:line` of a node. */
  place(node: { start: number }): string;
  /** What a constant of the module's top level holds, be it its own or imported. */
  constant(name: string): Value | undefined;
}

/** An expression with the module in which its names are looked up. */
export interface Value {
  node: ESTree.Node;
  module: Module;
}

/** Parses each module once, when it is first asked for. */
export function openModules(sources: Sources): (path: string) => Module {
  const opened = new Map<string, Module>();
  return function open(path) {
    const known = opened.get(path);
    if (known) return known;
    const source = sources.get(path) ?? '';
    const { program } = parseSync(path, source);
    const module: Module = {
      program,
      place: ({ start }) => `${path}:${source.slice(0, start).split('\n').length}`,
      constant(name) {
        const node = topConstants(program).find((constant) => constant.name === name)?.node;
        if (node) return { node, module };
        const from = importedFrom(program, name);
        return from?.startsWith('.') ? open(join(dirname(path), from)).constant(name) : undefined;
      },
    };
    opened.set(path, module);
    return module;
  };
}

export function topConstants({ body }: ESTree.Program): { name: string; node: ESTree.Node }[] {
  return body.flatMap((statement) => {
    const declaration = statement.type === 'ExportNamedDeclaration' ? statement.declaration : statement;
    if (declaration?.type !== 'VariableDeclaration') return [];
    return declaration.declarations.flatMap(({ id, init }) =>
      id.type === 'Identifier' && init ? [{ name: id.name, node: init }] : [],
    );
  });
}

function importedFrom({ body }: ESTree.Program, name: string): string | undefined {
  for (const statement of body) {
    if (statement.type !== 'ImportDeclaration') continue;
    if (statement.specifiers.some(({ local }) => local.name === name)) return statement.source.value;
  }
  return undefined;
}

/** What an expression can come to, as far as the source tells: both branches of a choice, a table's entries. */
export function outcomes({ node, module }: Value): Value[] {
  const of = (...parts: ESTree.Node[]) => parts.flatMap((part) => outcomes({ node: part, module }));
  switch (node.type) {
    case 'ConditionalExpression':
      return of(node.consequent, node.alternate);
    case 'LogicalExpression':
      return node.operator === '&&' ? of(node.right) : of(node.left, node.right);
    case 'TSAsExpression':
    case 'TSSatisfiesExpression':
    case 'TSNonNullExpression':
    case 'ParenthesizedExpression':
    case 'ChainExpression':
    case 'JSXExpressionContainer':
      return of(node.expression);
    case 'Identifier': {
      const constant = /^[A-Z][A-Z\d_]+$/.test(node.name) ? module.constant(node.name) : undefined;
      return constant ? outcomes(constant) : [];
    }
    case 'MemberExpression': {
      const name = node.computed ? undefined : nameOf(node.property);
      return of(node.object)
        .flatMap(entries)
        .filter((entry) => name === undefined || entry.name === name)
        .flatMap(outcomes);
    }
    default:
      return [{ node, module }];
  }
}

/** The fields of an object or the elements of a list. */
export function entries({ node, module }: Value): (Value & { name?: string })[] {
  if (node.type === 'ArrayExpression')
    return node.elements.flatMap((element) => (element ? [{ node: element, module }] : []));
  if (node.type !== 'ObjectExpression') return [];
  return node.properties.flatMap((property) =>
    property.type === 'Property' ? [{ name: nameOf(property.key), node: property.value, module }] : [],
  );
}

export function nameOf(node: ESTree.Node): string | undefined {
  return node.type === 'Identifier' || node.type === 'JSXIdentifier' ? node.name : writtenText(node);
}

/** A template's values are left out, with `${}` in their place. */
export function writtenText(node: ESTree.Node): string | undefined {
  if (node.type === 'Literal') return typeof node.value === 'string' ? node.value : undefined;
  if (node.type === 'JSXText') return node.value.trim();
  if (node.type === 'TemplateLiteral') return node.quasis.map(({ value }) => value.cooked).join('\u0024{}');
  return undefined;
}
