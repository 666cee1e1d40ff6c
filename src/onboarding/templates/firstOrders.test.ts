/*
 * Checks that the orders which the assistant suggests for template goods and sections are
 * understood by the assistant itself. The first test sends them through a chat with a database
 * behind it and reads back the stored rows and the replies. The second only parses, for each
 * template, the advice given after typical warehouse phrases. Both draw on `TEMPLATES`, the
 * catalogue plus what the keyword matcher returns.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, expect, test, vi } from 'vitest';
import { concernsSheets } from '../../assistant/chat/pipeline/reportSheets.ts';
import { chatScene } from '../../assistant/chat/testing/chatScene.ts';
import { ownOrders } from '../../assistant/engine/advice/ownOrders.ts';
import { parseLocalIntent } from '../../assistant/engine/parser/parseLocalIntent.ts';
import { withoutNames } from '../../assistant/engine/parser/withoutNames.ts';
import { isImageRequest } from '../../assistant/engine/requests/pictures.ts';
import { isStockInfoRequest } from '../../assistant/engine/requests/stockMove.ts';
import { card, SHOP, section } from '../../assistant/engine/testing/shop.ts';
import type { IndustryTemplate } from './industryTemplate.ts';
import { INDUSTRY_TEMPLATES } from './industryTemplates.ts';
import { matchIndustryTemplate } from './matchTemplate.ts';

const scene = await chatScene();
// The scene connects its model before each test.
beforeEach(() => void vi.stubEnv('ASSISTANT_API_URL', ''));

/** Those of the dialog, and each that a description can bring. */
const DESCRIBED = 'подкасты тату электроника цветы клиника автозвук ателье видео кран баня'.split(' ');
/**
 * Nine of the ten words lead to the nine keyword families, and 'баня' matches none, which brings
 * in the general template.
 */
const TEMPLATES = [...INDUSTRY_TEMPLATES, ...DESCRIBED.map(matchIndustryTemplate)];

/**
 * The name doubles as the id, so a sample item's `category` can serve directly as `section_id`
 * below.
 */
const shelvesOf = ({ categories }: IndustryTemplate) => categories.map((name) => section(name, name));

test('Every section of every template takes its first goods, and tells of them, in the words that the assistant shows', async () => {
  const names = new Set(['Полка Б', ...TEMPLATES.flatMap(({ categories }) => categories)]);
  // Guards against a loop over too few names, which would pass without proving much.
  expect(names.size).toBeGreaterThan(60);
  const chat = await scene.openChat();
  for (const name of names) {
    // Goods go before the sections they refer to. Emptying both leaves the next order alone in the
    // tables.
    for (const table of ['assets', 'asset_sections']) await scene.rows(`delete from ${table}`);
    await scene.insert('asset_sections', [{ id: randomUUID(), name }]);
    const [order] = ownOrders('списать', { ...SHOP, assets: [], sections: [section('1', name)] }).goods;
    await chat.send(order);
    // The inner join drops goods without a section, so an order that lost its section yields no
    // row and fails.
    const made =
      'select assets.name, asset_sections.name as shelf from assets join asset_sections on asset_sections.id = section_id';
    expect.soft(await scene.rows(made), order).toEqual([{ name: 'Цемент', shelf: name }]);
    for (const question of ['что осталось', 'сколько цемента']) {
      await chat.send(`${question} на полке ${name}`);
      // Accepts 'Цемент — 5 кг' or 'Цемент: 5 кг', alone or as the last bullet of the reply.
      expect.soft(chat.session.thread.messages.at(-1)?.content, name).toMatch(/(?:^|\n• )Цемент(?: —|:) 5 кг\.?$/);
    }
  }
});

const HAPPENED = ['привезли 2 {}', 'выдали 1 {}', 'испортился 1 {}', 'переставь 1 {}'];

test.each(TEMPLATES)('Whatever is advised about the goods of "$title" is read as it is meant', (template) => {
  const assets = template.sampleItems.map(({ name, unit, category }) =>
    card(name, name, unit, { section_id: category }),
  );
  const known = { ...SHOP, assets, sections: shelvesOf(template) };
  // Each item is put into all four phrases: 8 goods make 32.
  const said = assets.flatMap(({ name }) => HAPPENED.map((words) => words.replace('{}', name)));
  const advised = new Set(said.flatMap((words) => ownOrders(words, known).goods));
  const made = shelvesOf(template).map(({ name }) => `создай раздел ${name}`);
  const unread = [...advised, ...made].filter((order) => {
    // Orders to create a section are parsed against a shop without sections, where the name is
    // still free.
    const { actions = [], awaitsAnswer } =
      parseLocalIntent(order, made.includes(order) ? { ...SHOP, sections: [] } : known) ?? {};
    const asks = isStockInfoRequest(withoutNames(order, known));
    const isOther = concernsSheets(withoutNames(order, known)) || isImageRequest(withoutNames(order, known));
    // An order must either ask or act. Equal values mean that it does both or neither, and count
    // as unread.
    return isOther || asks === (actions.length > 0 || awaitsAnswer === true);
  });
  expect(advised.size).toBeGreaterThan(5);
  expect(unread).toEqual([]);
});
