import { russian, says } from '../../../../core/text/russianPattern.ts';
import { unitOfWord } from '../../../../core/text/unitWords.ts';
import { STOCK_MOVE_VERB_PATTERN } from '../../requests/stockMove.ts';
import { isRecipient, splitRecipient } from './recipient.ts';

type Kind = 'goods' | 'from' | 'to' | 'whom';
interface Part {
  kind: Kind;
  words: string[];
}
type GoodsTest = (words: string) => boolean;
type People = readonly string[] | undefined;

const ORDER = /^(?<verb>\S+)\s+(?<said>.*?)(?<remark>(?:,(?!\d)|[.!](?:\s|$)).*)?$/s;
const FROM = /^(?:со?|из|от)$/i;
const TO = /^(?:на|во?|для|кому)$/i;
const USUAL: readonly Kind[] = ['goods', 'from', 'to', 'whom'];

/**
 * People name the parts of a movement as they come to mind. «выдай Петру из гаража 30 литров бензина» → «выдай 30 литров
 * бензина из гаража кому Петру», as the rules read it.
 */
export function inUsualOrder(order: string, isGoods: GoodsTest, people: People): string {
  const { verb = '', said = '', remark = '' } = order.match(ORDER)?.groups ?? {};
  if (!says(verb, STOCK_MOVE_VERB_PATTERN) || said.includes(':')) return order;
  const parts = partsOf(said.split(/\s+/), isGoods, people);
  const sorted = USUAL.flatMap((kind) => parts.filter((part) => part.kind === kind));
  const isUsual = sorted.every((part, at) => part === parts[at] && part.kind !== 'whom');
  // «с зарядкой со склада» says more than places.
  const isClear = new Set(parts.map(({ kind }) => kind)).size === parts.length && !parts.some(tellsWhere);
  if (isUsual || !isClear) return order;
  const words = sorted.flatMap((part) => (part.kind === 'whom' ? ['кому', ...part.words] : part.words));
  return [verb, ...words].join(' ') + remark;
}

/** «кабель на катушке»: where something lies, or what it is like. */
const WHERE = russian`^(?:на|во?) .{0,60}(?:[бвгдзклмнпрстфхцчшщ]е|[ая]х)$`;
const tellsWhere = ({ kind, words }: Part): boolean => kind === 'to' && says(words.join(' '), WHERE);

const isPreposition = (word: string): boolean => FROM.test(word) || TO.test(word);

/** Names are short, and each look into a large stock takes time. */
const LONGEST_NAME = 3;

/** How many words in front of the goods say who gets them: «выдай Петру 2 молотка», «выдай Петру со склада 2 молотка» */
function recipientInFront(words: readonly string[], isGoods: GoodsTest, people: People): number {
  const [start, count] = [words.findIndex(isPreposition), words.findIndex((word) => /^\d/.test(word))];
  const head = words.slice(0, Math.min(...[start, count, words.length].filter((end) => end >= 0)));
  const counted = count < 0 ? [] : words.slice(count);
  const behind = counted.slice(0, [...counted, 'на'].findIndex(isPreposition));
  const length = head.slice(0, LONGEST_NAME).findIndex((_, at) => {
    const [name, isAlone] = [head.slice(0, at + 1), head.length === at + 1];
    if (!isRecipient(name, people, true) || isGoods(head[0])) return false;
    const isBeforeGoods = isGoods(nameIn(isAlone ? behind : head.slice(at + 1)));
    return isBeforeGoods || (isAlone && isRecipient(name, people));
  });
  return length + 1;
}

/** The order begins with its goods, or with a place or a person and then the number of the goods. */
function partsOf(words: readonly string[], isGoods: GoodsTest, people: People): Part[] {
  const length = recipientInFront(words, isGoods, people);
  const parts: Part[] = length > 0 ? [{ kind: 'whom', words: words.slice(0, length) }] : [];
  for (const word of words.slice(length)) {
    const hasGoods = parts.some(({ kind }) => kind === 'goods');
    const beginsGoods = !hasGoods && (parts.every(({ kind }) => kind === 'whom') || /^\d/.test(word));
    const kind = FROM.test(word) ? 'from' : TO.test(word) ? 'to' : beginsGoods ? 'goods' : null;
    if (kind) parts.push({ kind, words: [word] });
    else parts.at(-1)?.words.push(word);
  }
  return parts.flatMap((part) => {
    if (part.kind === 'goods') return withoutRecipient(part, isGoods, people);
    const { source, target } =
      part.kind === 'from' ? splitRecipient(part.words.join(' '), people) : { source: '', target: '' };
    return target
      ? [
          { kind: 'from', words: [source] },
          { kind: 'whom', words: [target] },
        ]
      : part;
  });
}

const COUNT = /^[\d\s.,]+(?=\D)|,?\s+\d[\d.,]*(?:\s+\S+)?$/g;
const nameIn = (words: readonly string[]): string => words.join(' ').replace(COUNT, '');

/** «5 мешков торфа Ромашке» */
function withoutRecipient(goods: Part, isGoods: GoodsTest, people: People): Part[] {
  const { kind, words } = goods;
  const first = Math.max(1, words.length - LONGEST_NAME);
  const at = words.findIndex((_, place) => {
    const [item, name] = [nameIn(words.slice(0, place)), words.slice(place)];
    if (place < first || item.length < 2 || !isRecipient(name, people, true)) return false;
    return isGoods(item) || (!unitOfWord(item) && isRecipient(name, people));
  });
  if (at < 0 || isGoods(nameIn(words))) return [goods];
  return [
    { kind, words: words.slice(0, at) },
    { kind: 'whom', words: words.slice(at) },
  ];
}
