import { call, type Played, type Seen, say } from './playedModel.ts';

/** A record that the request lists is named by its number there, any other by what the user called it. */
export const task =
  (title: string, more: object | ((seen: Seen) => object) = {}) =>
  (seen: Seen) => {
    const id = seen.ref(title);
    return { ...(id ? { id } : { title_match: title }), ...(typeof more === 'function' ? more(seen) : more) };
  };
export const item = (name: string, more: object, shelf?: string) => (seen: Seen) => {
  const id = seen.ref(name, shelf);
  return { ...(id ? { id } : { name_match: name }), ...more };
};
export const movement =
  (name: string, event_type: string, quantity_change: number, more: object = {}, shelf?: string) =>
  (seen: Seen) => {
    const id = seen.ref(name, shelf);
    return { event_type, quantity_change, ...(id ? { asset_id: id } : { asset_name: name }), ...more };
  };
/** Clears a field in the way that the tool offers. */
export const without = (tool: string, field: string) => (seen: Seen) =>
  seen.has(tool, 'clear') ? { clear: [field] } : { [field]: '' };

export const money = (name: string, event_type: string, quantity_change: number, note: string) =>
  movement(name, event_type, quantity_change, { note, asset_kind: 'cash' });

export const create = (title: string, more: object = {}): Played => call(['CREATE_TASK_DRAFT', { title, ...more }]);
export const moved = (...of: Parameters<typeof movement>): Played =>
  call(['CREATE_INVENTORY_EVENT_DRAFT', movement(...of)]);
export const edited = (title: string, more: object): Played => call(['UPDATE_TASK_DRAFT', task(title, more)]);
export const paid = (...of: Parameters<typeof money>): Played => call(['CREATE_INVENTORY_EVENT_DRAFT', money(...of)]);

/** Concludes from what it has read, and says so when it has not. */
export const conclude =
  (needed: RegExp, conclusion: string): Played =>
  (seen) =>
    say(needed.test(seen.text) ? conclusion : 'Этого я не вижу.')(seen);

const sinceTheMessage = ({ text }: Seen): string => text.split('Сообщение:').at(-1) ?? '';

/** Tells what a question has brought, and goes on otherwise. */
export const heard =
  (needed: RegExp, conclusion: string, otherwise: Played): Played =>
  (seen) =>
    needed.test(sinceTheMessage(seen)) ? say(conclusion)(seen) : otherwise(seen);

/** The number of a recorded movement, as «о1 Выдача Касса: 2400». */
export const moveRef = ({ text }: Seen, of: string): string | undefined =>
  [...text.matchAll(/^(о\d+) (.*)$/gm)].filter(([, , line]) => line.startsWith(of)).at(-1)?.[1];
