/*
 * Fills a test server's database with the goods, payments, tasks and chats of a business that has
 * run for years. Rows are generated inside the database by a few large statements, with values
 * derived from the row number, so apart from ids and times a run repeats the last. The order
 * matters: movements pick from the assets inserted before them, and assignments from the tasks.
 */
import type { TestServer } from '../../../server/testing/testServer.ts';

export interface CompanySize {
  /**
   * Includes the tills, so it has to be larger than their number.
   */
  items: number;
  movements: number;
  tasks: number;
  /**
   * Each chat brings a user of its own and a single message.
   */
  chats: number;
}

/** Three years of a small shop in the personal space of its owner. A third of the movements are payments. */
export async function fillOldCompany({ database }: TestServer, ownerId: string, size: CompanySize): Promise<void> {
  // Items go round the 40 shelves: item 40 lands on shelf 40 and item 41 on shelf 1 again. The
  // join gives an item one shelf as long as the owner has one workspace.
  await database.query(
    `with shelves as (
       insert into public.asset_sections (workspace_id, name, sort_order)
       select id, 'Стеллаж ' || n, n from public.workspaces, generate_series(1, 40) n where owner_id = $1 returning *
     )
     insert into public.assets (workspace_id, user_id, section_id, name, description, unit, quantity)
     select workspace_id, $1, id, format('%s, арт. %s', (array['Кабель ВВГ', 'Саморез кровельный', 'Краска фасадная',
         'Цемент М500', 'Розетка двойная', 'Доска обрезная', 'Труба ПНД'])[1 + n % 7], 10000 + n * 7 % 89999),
       'Поставщик ' || n % 90, 'шт', 100
     from generate_series(1, $2::int) n join shelves on sort_order = (n - 1) % 40 + 1`,
    [ownerId, size.items - TILLS.length],
  );
  // The unit tells tills from goods in the next query, so no goods may be counted in ₽.
  await database.query(
    `insert into public.assets (workspace_id, user_id, name, unit, category, quantity)
     select id, $1, till, '₽', 'Касса', 1e7 from public.workspaces, unnest($2::text[]) till where owner_id = $1`,
    [ownerId, TILLS],
  );
  // Triggers would announce each of them.
  await database.query('set session_replication_role = replica');
  // Goods and tills are each gathered into one array, and a movement picks its asset by index
  // instead of searching for it. For goods, `n % 10000` is taken first, which keeps the product
  // with 7919 below 80 million and so within an integer; with 1,000 goods, movement 1 takes number
  // 920. Every third movement is a payment of 0.5 to 976.5. Times are spread evenly, from the
  // newest at n = 1 to exactly three years ago at the last.
  await database.query(
    `with goods as (
       select array_agg(a) as rows from public.assets a where user_id = $1 and unit = 'шт'
     ), tills as (
       select array_agg(a) as rows from public.assets a where user_id = $1 and unit = '₽'
     )
     insert into public.inventory_events (workspace_id, user_id, asset_id, asset_name, event_type, quantity_change,
       source_location, target_location, note, created_at)
     select (item).workspace_id, $1, (item).id, (item).name, kind, amount, 'Склад', 'Покупатель ' || n % 4000,
       case when is_payment then format('[Статья: Статья %s] [Контрагент: Покупатель %s] Счёт № %s',
         n % 12, n % 4000, n) else 'Накладная ' || n end,
       now() - n * interval '3 years' / $2::int
     from generate_series(1, $2::int) n, goods, tills,
       lateral (select n % 3 = 0 as is_payment) as sort,
       lateral (select case when is_payment then tills.rows[1 + n % array_length(tills.rows, 1)]
           else goods.rows[1 + n % 10000 * 7919 % array_length(goods.rows, 1)] end as item,
         case when n % 2 = 0 then 'received' else 'consumed' end as kind,
         case when is_payment then n % 977 + 0.5 else 1 end as amount) as movement`,
    [ownerId, size.movements],
  );
  // The setting belongs to the database session: the change, the insert and this reset have to
  // share one connection. From here on triggers fire again for the tasks and chats.
  await database.query('reset session_replication_role');
  // Due dates run from 200 days ago to 199 days ahead, so the list holds overdue and coming tasks
  // alike; every third one is done.
  await database.query(
    `insert into public.tasks (workspace_id, user_id, title, description, due_date, status, created_at)
     select id, $1, 'Отгрузить столешницы, заказ ' || n,
       format('Позвонить за час до выезда, взять накладную %s. Дом %s, подъезд со двора', n * 13, n % 200),
       now() + (n % 400 - 200) * interval '1 day', case when n % 3 = 0 then 'done' else 'todo' end,
       now() - n * interval '5 hours'
     from public.workspaces, generate_series(1, $2::int) n where owner_id = $1`,
    [ownerId, size.tasks],
  );
  await database.query(
    `insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, status)
     select 'task', id, $1, workspace_id, 'accepted' from public.tasks where user_id = $1`,
    [ownerId],
  );
  // A direct chat stores its two members in order, the smaller id as `member_lo`. The owner may be
  // on either side, so the author is whichever member isn't the owner, and each message comes from
  // the customer.
  await database.query(
    `with people as (
       insert into auth.users (email, raw_user_meta_data)
       select n || '@example.com', jsonb_build_object('full_name', 'Заказчик ' || n) from generate_series(1, $2::int) n
       returning id
     ), chats as (
       insert into public.team_conversations (kind, member_lo, member_hi)
       select 'direct', least(id, $1), greatest(id, $1) from people returning *
     )
     insert into public.team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview)
     select id, case member_lo when $1 then member_hi else member_lo end, 'Заказчик',
       '{"text":"Заказ готов","attachments":[]}', 'plain', 'Заказ готов' from chats`,
    [ownerId, size.chats],
  );
  await database.query('analyze');
}

/**
 * Their count is taken off the goods: of 20,000 items, 19,996 are goods and four are tills.
 */
const TILLS = ['Касса магазина', 'Касса склада', 'Счёт в банке', 'Карта'];
