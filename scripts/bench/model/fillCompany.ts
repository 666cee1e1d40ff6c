/*
 * Replaces the records of the test scene with those of a described company. Old rows are deleted
 * first, then shelves, items, tasks, assignments and documents are inserted, with names in the
 * description turned into ids on the way. The ids are remembered between calls, so filling the
 * same company again yields the same ones.
 */
import { randomUUID } from 'node:crypto';
import type { chatScene } from '../../../src/assistant/chat/testing/chatScene.ts';
import type { Person } from '../../../supabase/tests/people.ts';
import { dayIn } from './company.ts';
import type { Company } from './story.ts';

type Scene = Awaited<ReturnType<typeof chatScene>>;

/**
 * Lives as long as the module and is shared by all companies; prefixes such as task, shelf and
 * page keep equal names of different kinds apart.
 */
const ids = new Map<string, string>();

/** A record keeps its id, so that a conversation goes on while its company begins each request with the same records. */
function idOf(name: string): string {
  const id = ids.get(name) ?? randomUUID();
  ids.set(name, id);
  return id;
}

/** Puts the records of a company in place of all that the scene's team has. */
export async function fillCompany(
  { userId, petr, rows, insert }: Scene,
  company: Company,
  staff: Record<string, Person>,
) {
  // Whole tables are emptied, whatever team the rows belong to. Rows that point at others go
  // first: assignments, comments and movements before tasks and items, items before shelves.
  for (const table of ['entity_assignees', 'comments', 'inventory_events', 'tasks', 'assets', 'asset_sections']) {
    await rows(`delete from ${table}`);
  }
  // Documents can point at one another, so these links are cut before the rows are deleted.
  await rows('update documents set parent_id = null');
  await rows('delete from documents');
  const shelves = company.shelves.map((name, at) => ({ id: idOf(`shelf ${name}`), name, sort_order: at + 1 }));
  await insert('asset_sections', shelves);

  const blank = {
    category: 'material',
    description: '',
    min_quantity: null,
    section_id: null as string | null,
    serial_numbers: [],
  };
  // The second argument list takes a name and balance pair, so the result can be handed straight
  // to map.
  const money = (category: string, kind: string) => (entry: [string, number]) => {
    const [name, quantity] = entry;
    return { ...blank, id: idOf(name), name, kind, quantity, unit: '₽', category };
  };
  // The shelf is part of a good's key, so the same name on two shelves makes two items. Extra
  // fields come last and replace the blank ones, as the oats' min_quantity of 100 does.
  const items = [
    ...company.goods.map(([name, quantity, unit, shelf, more]) => ({
      ...blank,
      id: idOf(`${shelf} ${name}`),
      name,
      kind: 'goods',
      quantity,
      unit,
      section_id: shelves.find((one) => one.name === shelf)?.id ?? null,
      ...more,
    })),
    ...Object.entries(company.accounts).map(money('Касса', 'account')),
    ...Object.entries(company.debts).map(money('Обязательство', 'debt')),
  ];
  await insert('assets', items);
  // A dueIn of 0 means today, and only a missing one leaves the task without a date.
  const tasks = company.tasks.map(([title, assignee, { dueIn, steps = [], ...more } = {}]) => ({
    row: {
      id: idOf(`task ${title}`),
      title,
      user_id: userId,
      status: 'todo',
      priority: 'normal',
      due_date: dueIn === undefined ? null : dayIn(dueIn),
      description: '',
      checklist: steps.map((text, at) => ({ id: `p${at}`, text, done: false })),
      ...more,
    },
    assignee,
  }));
  await insert(
    'tasks',
    tasks.map(({ row }) => row),
  );
  const people: Record<string, string> = { 'Анна Крылова': userId, 'Пётр Соколов': petr.id };
  // Each name on the staff must have a person in the staff argument, or reading its id throws.
  for (const name of company.staff) people[name] = staff[name].id;
  // Tasks without an assignee get no assignment row.
  const given = tasks.filter(({ assignee }) => assignee);
  await insert(
    'entity_assignees',
    given.map(({ row, assignee = '' }) => ({
      entity_type: 'task',
      entity_id: row.id,
      user_id: people[assignee],
      status: 'accepted',
    })),
  );
  const documents = Object.entries(company.documents).map(([title, content]) => ({
    id: idOf(`page ${title}`),
    title,
    content,
  }));
  if (documents.length > 0) await insert('documents', documents);
}
