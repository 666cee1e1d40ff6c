import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { Member } from './accessAsSaid.ts';
import { BORDER, type TellApart, tellApart } from './clauses.ts';
import { listenTo } from './heard.ts';
import { wordsOfNumber } from './numbersApart.ts';
import type { Named } from './numbersOfNames.ts';
import { spokenMoney } from './spokenMoney.ts';
import { saidDirections } from './spokenMovement.ts';
import type { TaskStep } from './stepsNamed.ts';

/** The same, beside what the whole answer says. */
export interface HeardRecords extends KnownRecords {
  /** What the words say of each of several things. */
  about: TellApart;
  isOnlyCall: boolean;
  callTypes: readonly string[];
  /** All that the answer books, once its cards are known. */
  booked?: readonly ProposedAction[];
}

export const hear = (proposed: readonly ProposedAction[], records: KnownRecords): HeardRecords => ({
  ...records,
  about: tellApart(
    records.text,
    namedGoods(proposed, records.assets).map(({ name }) => name),
  ),
  isOnlyCall: proposed.length === 1,
  callTypes: proposed.map(({ type }) => type),
});

/** What is new has no card yet. */
export const namedGoods = (proposed: readonly ProposedAction[], assets: readonly Asset[]): Named[] => [
  ...assets.filter((item) => !isMoneyAccount(item)),
  ...proposed.flatMap(({ type, payload: { name, unit } }) =>
    type === 'CREATE_ASSET_DRAFT' ? [{ name: trimText(name), unit: trimText(unit) }] : [],
  ),
];

/** The same records with only the words that tell of this card, and of this number of it. */
export function heardOf(card: Asset | undefined, records: HeardRecords, amount?: unknown): HeardRecords {
  if (!card || isMoneyAccount(card)) return records;
  const text = records.about(card.name)?.clause ?? records.text;
  return { ...records, text: wordsOfNumber(withoutMoney(text, card, records), amount) };
}

/** «Два сертификата продали, 11000 пришло на карту»: only the money has come. */
function withoutMoney(text: string, card: Asset, { assets }: HeardRecords): string {
  const isOfMoney = (part: string) => {
    const { from, to } = spokenMoney({ text: part, assets });
    return from.length + to.length > 0 && listenTo(part)(card.name).length === 0;
  };
  const rest = text
    .split(BORDER)
    .filter((part) => !isOfMoney(part))
    .join('');
  return saidDirections(rest).length > 0 ? rest : text;
}

export interface KnownStock {
  text: string;
  /** What the person said before: a shelf that was named then still holds. */
  earlier: string;
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  /** The names of all who work here. */
  people?: readonly string[];
  /** The name of who is speaking. */
  speaker?: string;
  timeZone?: string;
  /** The items that the answer moves: «14 кило альбиона и 9 клери». */
  moved?: readonly unknown[];
}

export interface KnownTask {
  id: string;
  title: string;
  status: string;
  priority?: string;
  due_date?: string | null;
  /** Those who do it now. */
  assignee_name?: string | null;
  /** As far as they were read. */
  steps?: readonly TaskStep[];
}

export interface KnownRecords extends KnownStock {
  tasks: readonly KnownTask[];
  documents?: readonly { id: string; title: string }[];
  timeZone?: string;
  /** Of the books. */
  currency?: string;
  events?: readonly InventoryEvent[];
  /** What the last message has led to. */
  carriedOut?: readonly Pick<ProposedAction, 'type' | 'payload'>[];
  /** The end of the text, where it only answers a question about the order before it. */
  answer?: string;
  /** All that the last messages say, and their files. */
  heard?: string;
  /** Pictures may say what no words do. */
  hasPictures?: boolean;
  members?: readonly Member[];
}
