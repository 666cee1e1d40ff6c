/*
 * Finds the tool calls that a language model wrote as plain text and separates them from the words
 * meant for the person. Four readers each scan the whole text for one notation and report spans
 * with the calls in them; takeWrittenCalls sorts the spans, drops overlapping ones and cuts the
 * others out of the text. The readers share topLevelObjects for finding braces and callsOf for
 * recognising a call in parsed JSON. Bounded repeats in the patterns and a single pass over the
 * braces keep long, broken answers from taking long.
 */
import { parseLooseJson } from './looseJson.ts';
import { attributesOf, callsInCode } from './replyText.ts';

/** An action as the model wrote it: nothing in it is checked. */
export interface ModelCall {
  type: string;
  /**
   * Values read from tags or field lines are strings, so 2 hours arrive as '2'.
   */
  given: unknown;
}

/** Takes the calls that a model wrote into its text out of it; `isTool` knows the names of the tools. */
export function takeWrittenCalls(
  text: string,
  isTool: (name: string) => boolean,
): { text: string; calls: ModelCall[] } {
  const calls: ModelCall[] = [];
  const words: string[] = [];
  let rest = '';
  let done = 0;
  // The order of the readers decides ties: the sort is stable, so of two spans with the same start
  // the earlier reader's is taken and the other skipped.
  const found = [callsInTags, callsInJson, callsLikeCode, callsByName].flatMap((read) => read(text, isTool));
  for (const written of found.sort(byPlace)) {
    // A span that begins inside one already taken, such as an object between function tags, would
    // add the same text a second time.
    if (written.from < done) continue;
    calls.push(...written.found);
    if (written.words) words.push(written.words);
    rest += text.slice(done, written.from);
    done = written.to;
  }
  // Without a call the text goes back untouched, wrappers included.
  if (calls.length === 0) return { text, calls };
  // A user_message replaces everything else, even prose around the JSON. Only without one is the
  // remaining text used.
  return { text: words.join('\n\n') || withoutWrappers(rest + text.slice(done)), calls };
}

interface Written {
  from: number;
  to: number;
  found: ModelCall[];
  /** What the person is to read in place of all the text. */
  words?: string;
}

const byPlace = (one: Written, other: Written): number => one.from - other.from;

const WRAPPERS =
  /<\/?(?:tool_call|tool_calls|function_call|function|action)s?\b[^>]{0,80}>|<\|\w{1,30}\|>|\[\/?TOOL_CALLS?\]|```(?:json|python|tool_code|xml)?/gi;
/**
 * Runs only after a call was cut out. Cutting the object from «[TOOL_CALLS][{…}]» leaves
 * «[TOOL_CALLS][]»: the first step removes the marker, the second the line of bare brackets.
 */
const withoutWrappers = (text: string): string =>
  text
    .replace(WRAPPERS, '')
    .replace(/^[\s,;[\]]+$/gm, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

/** `{"name": "…", "arguments": {…}}` and its many relatives. */
function callsInJson(text: string, isTool: (name: string) => boolean): Written[] {
  return topLevelObjects(text).flatMap(({ from, to }) => {
    const value = parseLooseJson(text.slice(from, to));
    const found = callsOf(value, isTool);
    const words = (value as { user_message?: unknown } | null)?.user_message;
    // An object that names no tool is not reported and so stays in the text.
    return found.length > 0 ? [{ from, to, found, words: typeof words === 'string' ? words : '' }] : [];
  });
}

const FUNCTION_START = /<function=([\w.]{1,60})>|<tool_call>\s{0,9}([A-Z_]{3,60})(?=\s{0,9}<arg_key>)/g;
const FUNCTION_END = /<\/(?:function|tool_call)>|$/;

/**
 * `<function=CREATE_TASK_DRAFT><parameter=title>…</parameter></function>`, and
 * `<tool_call>CREATE_TASK_DRAFT<arg_key>title</arg_key><arg_value>…</arg_value></tool_call>`
 */
function callsInTags(text: string, isTool: (name: string) => boolean): Written[] {
  const starts = [...text.matchAll(FUNCTION_START)].filter(([, name, other]) => isTool(name ?? other));
  return starts.map((start, place) => {
    const from = start.index + start[0].length;
    // Stops before the next call; for the last one the end is undefined and slice runs to the end
    // of the text.
    const body = text.slice(from, starts[place + 1]?.index);
    // The pattern also matches the end of the body, so a call that was never closed still counts.
    const { 0: end, index: length = 0 } = body.match(FUNCTION_END) ?? [''];
    const inside = body.slice(0, length).trim();
    const given = inside.startsWith('{') ? parseLooseJson(inside) : parametersOf(inside);
    return { from: start.index, to: from + length + end.length, found: [{ type: start[1] ?? start[2], given }] };
  });
}

const ARGUMENT_KEY = /<arg_key>([^<]{1,60})<\/arg_key>\s{0,9}<arg_value>/g;

/**
 * Brings both tag styles to one form and splits there; the first piece stands before any parameter
 * and is dropped. A value without its closing tag runs to the next parameter, and a repeated name
 * keeps its last value.
 */
function parametersOf(text: string): Record<string, string> {
  const parts = text
    .replace(ARGUMENT_KEY, '<parameter=$1>')
    .replaceAll('</arg_value>', '</parameter>')
    .split('<parameter=')
    .slice(1);
  return Object.fromEntries(
    parts.map((part) => {
      const name = part.split('>', 1)[0];
      return [
        name,
        part
          .slice(name.length + 1)
          .split('</parameter>', 1)[0]
          .trim(),
      ];
    }),
  );
}

const NAMES = ['name', 'type', 'tool', 'function', 'tool_name', 'action'];
const ARGUMENTS = ['arguments', 'parameters', 'payload', 'args', 'input'];

/**
 * Goes down through lists of calls and a nested function object until an object names a tool
 * itself.
 */
function callsOf(value: unknown, isTool: (name: string) => boolean): ModelCall[] {
  if (typeof value !== 'object' || value === null) return [];
  const fields = value as Record<string, unknown>;
  const lists = [fields.proposed_actions, fields.tool_calls, fields.actions].filter(Array.isArray);
  if (lists.length > 0) return lists.flat().flatMap((call) => callsOf(call, isTool));
  if (typeof fields.function === 'object') return callsOf(fields.function, isTool);
  // Each key is tried until its value is a known tool, so {"type": "function", "tool":
  // "CREATE_TASK_DRAFT"} is not stopped by the word under type.
  const type = NAMES.map((key) => fields[key]).find((name) => typeof name === 'string' && isTool(name));
  if (!type) return [];
  // Fallback for argument keys that ARGUMENTS lacks: action_input is found as the first field
  // holding an object.
  const inner = Object.values(fields).find((field) => typeof field === 'object' && field !== null);
  const given = ARGUMENTS.map((key) => fields[key]).find((found) => found !== undefined) ?? inner ?? {};
  return [{ type: String(type), given: typeof given === 'string' ? parseLooseJson(given) : given }];
}

interface Braced {
  from: number;
  to: number;
}

/** Braces at the end. */
const MOST_FORGOTTEN = 3;
const END = /<\/|```|$/;

/** Read once from front to back, so that a text full of braces takes no longer than any other. */
function topLevelObjects(text: string): Braced[] {
  const found: Braced[] = [];
  let depth = 0;
  let from = 0;
  let isQuoted = false;
  for (let at = 0; at < text.length; at += 1) {
    const character = text[at];
    // Quotes count only inside braces, so a lone quote in the prose does not hide the objects
    // after it. Between quotes braces are ignored, and a backslash skips the character behind it.
    if (depth > 0 && character === '"') isQuoted = !isQuoted;
    else if (isQuoted) at += character === '\\' ? 1 : 0;
    else if (character === '{') {
      if (depth === 0) from = at;
      depth += 1;
    } else if (character === '}' && depth > 0) {
      depth -= 1;
      if (depth === 0) found.push({ from, to: at + 1 });
    }
  }
  // An object with one to three braces still open is taken to end at the first closing tag or code
  // fence after its start, or at the end of the text. Deeper nesting is given up.
  if (depth > 0 && depth <= MOST_FORGOTTEN) found.push({ from, to: from + text.slice(from).search(END) });
  return found;
}

const CALL = /\b([A-Za-z]{3,20}(?:_[A-Za-z]{2,20}){1,4})\s{0,9}\(/g;

function callsLikeCode(text: string, isTool: (name: string) => boolean): Written[] {
  return callsInCode(text, CALL, isTool).map(({ name: type, from, to, inside }) => {
    const given = inside.startsWith('{') ? parseLooseJson(inside) : attributesOf(inside);
    return { from, to, found: [{ type, given }] };
  });
}

/**
 * The lookahead leaves a name followed by a parenthesis to callsLikeCode.
 */
const NAME = /\b[A-Za-z]{3,20}(?:_[A-Za-z]{2,20}){1,4}\b(?!\s{0,9}\()/g;
/** What stands before the name in its line: «Action:», «**». */
const LABEL = /^[\s\w:*#`>-]{0,30}$/;
const FIELD_LINE = /^[\s*>-]{0,9}["`]?([A-Za-z_]{2,40})["`*]{0,3}\s{0,9}[:=]\s{0,9}(\S.{0,5000})$/;
const HEADING = /^[\s*>-]{0,9}[A-Za-z][\w ]{0,30}:[\s*`]{0,9}$/;

/** «Action: CREATE_TASK_DRAFT», with the arguments behind it: as an object, or each on a line of its own. */
function callsByName(text: string, isTool: (name: string) => boolean): Written[] {
  const names = [...text.matchAll(NAME)].filter(([name]) => isTool(name));
  if (names.length === 0) return [];
  const objects = topLevelObjects(text);
  return names.flatMap((name, place) => {
    const behind = name.index + name[0].length;
    const end = names[place + 1]?.index ?? text.length;
    // Names come in order of place, so an object passed here is of no use to later names and the
    // list is walked only once.
    while (objects[0]?.from < behind) objects.shift();
    const [object] = objects;
    const isObject = object !== undefined && object.to <= end;
    const lines = isObject ? null : (fieldsInLine(text.slice(behind, end)) ?? fieldLines(text.slice(behind, end)));
    const given = isObject ? parseLooseJson(text.slice(object.from, object.to)) : lines?.given;
    // Without arguments the name was merely mentioned. Arguments that name a tool themselves are a
    // whole call, which callsInJson reports.
    if (!given || callsOf(given, isTool).length > 0) return [];
    const line = text.lastIndexOf('\n', name.index) + 1;
    // A label such as «Action:» goes out together with the call; other words before the name stay.
    const from = LABEL.test(text.slice(line, name.index)) ? line : name.index;
    return [{ from, to: isObject ? object.to : behind + (lines?.size ?? 0), found: [{ type: name[0], given }] }];
  });
}

/** «: id=т1, status=done» */
function fieldsInLine(text: string): { given: Record<string, unknown>; size: number } | null {
  const [line] = text.split('\n', 1);
  return /^\s{0,9}:[^=\n]{1,60}=/.test(line) ? { given: attributesOf(line), size: line.length } : null;
}

/** «title: Примерка», line by line, until somebody writes something else. */
function fieldLines(text: string): { given: Record<string, string>; size: number } | null {
  const given: Record<string, string> = {};
  let size = 0;
  // The first line is the rest of the name's own line and is passed whatever it holds. After it a
  // heading such as «Parameters:» is skipped, while any other line without a field, even an empty
  // one, ends the arguments.
  for (const line of text.split('\n')) {
    const [, field, value] = line.match(FIELD_LINE) ?? [];
    // Takes off the quotes around a value, along with a comma behind them.
    if (field) given[field] = value.trim().replace(/^["'`](.*)["'`],?$/, '$1');
    else if (size > 0 && !HEADING.test(line)) break;
    size += line.length + 1;
  }
  return Object.keys(given).length > 0 ? { given, size } : null;
}
