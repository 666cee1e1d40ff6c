/*
 * Covers templates from choice to storage: which one a description gets, whether its goods and
 * translations are complete, how a model's answer is repaired or refused, and what applying leaves
 * in the database. The first groups are plain function calls. The last works on a simulated device
 * and server, where the expected counts presume a workspace that is empty when each test starts.
 */
import { describe, expect, test } from 'vitest';
import { TRANSLATIONS_EN } from '../../core/i18n/translationsEn.ts';
import { offlineScene } from '../../core/testing/offlineDevice.ts';
import { readTemplateAnswer } from './generateTemplate.ts';
import { INDUSTRY_TEMPLATES } from './industryTemplates.ts';
import { matchIndustryTemplate } from './matchTemplate.ts';

/**
 * Pairs of a description and the title it must get. Several are near misses: 'звукозаписи' and
 * 'автозвука' share a stem but belong to different families, and 'спецтехники' must not count as
 * repair of 'техники'.
 */
const DESCRIBED = [
  ['студия звукозаписи', 'Студия звукозаписи и подкастов'],
  ['TATTOO studio', 'Тату-студия и пирсинг'],
  ['автосервис', 'Сервисный центр и ремонт техники'],
  ['букеты на заказ', 'Цветочный салон и флористика'],
  ['зубной кабинет', 'Стоматология и медицинский кабинет'],
  ['Студия автозвука', 'Детейлинг и студия автозвука'],
  ['пошив штор', 'Швейный цех и ателье'],
  ['свадебная съёмка', 'Фото и видео продакшн студия'],
  ['аренда спецтехники', 'Аренда спецтехники и автопарк'],
  ['recording studio', 'Студия звукозаписи и подкастов'],
  ['Car audio', 'Детейлинг и студия автозвука'],
];

// The extra case matches no family, so its title is made from the typed words. It stays out of
// `DESCRIBED` because the next test requires every title to have a translation.
test.each([...DESCRIBED, [' ёлочные  игрушки и ёлки оптом', 'Ёлочные игрушки и ёлки']])(
  '«%s» gets "%s"',
  (text, title) => {
    expect(matchIndustryTemplate(text).title).toBe(title);
  },
);

test.each([...INDUSTRY_TEMPLATES, ...DESCRIBED.map(([text]) => matchIndustryTemplate(text))])(
  'the goods of "$title" stand in its sections and have their English',
  ({ title, subtitle, description, categories, units, sampleItems }) => {
    // An item whose category is not among the sections would be stored without one.
    expect(sampleItems.filter((item) => !categories.includes(item.category))).toEqual([]);
    const shown = [
      title,
      subtitle,
      description,
      ...categories,
      ...units,
      ...sampleItems.flatMap(({ name, unit }) => [name, unit]),
    ];
    // Comparing with an empty list makes a failure print the texts that lack a translation.
    expect(shown.filter((text) => !TRANSLATIONS_EN[text])).toEqual([]);
  },
);

test("a model's template is read out of prose and completed; rubbish gives none", () => {
  // Each item carries its own flaw: a negative quantity, a missing name with the quantity as text,
  // a money unit, and an excessive quantity. The empty `units` must bring the default list.
  const answer = {
    title: 'Пасека',
    categories: ['Мёд', 'Мёд'],
    units: [],
    sampleItems: [
      { name: 'Рамка', quantity: -3 },
      { quantity: '4' },
      { name: 'Выручка', unit: 'руб', quantity: 50_000 },
      { name: 'Воск', quantity: 1e30 },
    ],
  };
  // `toMatchObject` ignores the time-based id but still compares array lengths, so this also
  // proves that 'Выручка' was dropped.
  expect(readTemplateAnswer(`Вот:\n\`\`\`json\n${JSON.stringify(answer)}\n\`\`\``, 'пчёлы')).toMatchObject({
    description: 'Автоматически сгенерированная структура для «пчёлы»',
    units: ['шт', 'компл', 'упак', 'кг'],
    sampleItems: [
      { name: 'Рамка', category: 'Мёд', unit: 'шт', quantity: 1 },
      { name: 'Товар', quantity: 4 },
      { name: 'Воск', quantity: 1 },
    ],
    categories: ['Мёд'],
  });
  // Each fault hits a field without a fallback, so the whole answer must be refused.
  const broken = [{ categories: [] }, { title: '' }, { sampleItems: [null] }].map((fault) =>
    JSON.stringify({ ...answer, ...fault }),
  );
  for (const rubbish of [...broken, 'Не знаю', '{"title": }'])
    expect(readTemplateAnswer(rubbish, 'пчёлы')).toBeUndefined();
});

describe('applying', () => {
  const scene = offlineScene();
  const [construction, garage] = ['construction', 'auto_service'].map(
    (id) => INDUSTRY_TEMPLATES.find((one) => one.id === id)!,
  );
  const apply = async (preset = construction) => {
    const { applyIndustryTemplate } = await import('./applyTemplate.ts');
    return applyIndustryTemplate({ workspaceId: scene.workspaceId, preset, addSampleItems: true });
  };
  // The table name is put into the text because SQL parameters can stand only for values.
  const stored = async (table: string) =>
    (
      await scene.server.database.query<{ name: string; kind?: string }>(
        `select * from public.${table} where workspace_id = $1`,
        [scene.workspaceId],
      )
    ).rows;

  test('a second template reuses what has the same name', async () => {
    expect(await apply()).toEqual({ sectionsCount: 4, accountsCount: 3, itemsCount: 8 });
    expect(await apply(garage)).toEqual({ sectionsCount: 2, accountsCount: 2, itemsCount: 6 });
    // Zeros all round show that the first template's names are still found after the second was
    // applied.
    expect(await apply()).toEqual({ sectionsCount: 0, accountsCount: 0, itemsCount: 0 });
  });

  test('who sells tills has them in stock, beside the accounts', async () => {
    // No family matches this text, so the general template is used and carries the words into its
    // names. Goods named after tills must still be stored as goods.
    const tills = matchIndustryTemplate('Продажа касс');
    const preset = { ...tills, id: 'tills', categories: [...tills.categories, 'Кассы и весы'] };
    const { accountsCount, itemsCount } = await apply(preset);
    expect((await stored('assets')).filter(({ kind }) => kind === 'account')).toHaveLength(accountsCount);
    expect((await stored('assets')).filter(({ kind }) => kind === 'goods')).toHaveLength(itemsCount);
    expect(await stored('assets')).toContainEqual(
      expect.objectContaining({ name: 'Базовый комплект оборудования (Продажа касс)', kind: 'goods' }),
    );
  });

  // The numbers place the break at different points of a run that creates 4 sections, 3 accounts
  // and 8 goods.
  test.each([0, 3, 8, 14])(
    'nothing is doubled when the network goes at request %i and it is applied again and again',
    async (at) => {
      const { device } = scene;
      let requests = 0;
      device.beforeRequest = async () => {
        // Request `at` loses its answer and the device goes offline at the one after it. For 3,
        // that is request 3 and then 4, counted from 0 and on through both attempts.
        if (requests === at) device.fates.push('answer lost');
        if (requests++ === at + 1) device.isOnline = false;
      };
      // Either attempt may fail, and the errors are swallowed because only the final state counts.
      await apply().catch(() => undefined);
      await apply().catch(() => undefined);
      device.beforeRequest = async () => {};
      device.isOnline = true;
      await apply();
      // Sends what is still queued on the device; the check below reads the server's tables. The
      // 11 assets are 3 accounts and 8 goods.
      await scene.tab.flush(scene.workspaceId);
      expect([(await stored('asset_sections')).length, (await stored('assets')).length]).toEqual([4, 11]);
    },
  );
});
