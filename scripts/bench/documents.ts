/*
 * Fills the user's workspace with documents and passes measureList the two actions it needs:
 * opening the library and changing a document in it. Both end by waiting for a text on the page,
 * so they finish when the result is visible.
 */
import { measureList, openWorkArea, withWorkPage } from './pages/workPage.ts';

/** How the library behaves in a browser with two thousand documents: a quarter photos, the others with up to 16,000 letters. */
const DOCUMENTS = 2000;
/**
 * Number 1 is one hour old and the others are older. The name also begins numbers 10 to 19 and
 * more, hence the exact match on opening.
 */
const NEWEST = 'Договор подряда № 1';

export const measureDocuments = () =>
  withWorkPage(async (scene) => {
    const { server, client, user, page } = scene;
    // The sentence of 38 letters is repeated up to 419 times and a hash makes each text different:
    // number 1 has 37 × 38 + 32 = 1438 letters, while number 4 is a photo with none.
    await server.database.query(
      `insert into public.documents (workspace_id, title, format, content, created_at)
       select w.id, 'Договор подряда № ' || n, case when n % 4 = 0 then 'jpg' else 'pdf' end,
         case when n % 4 = 0 then '' else repeat('Подрядчик обязуется выполнить работы. ', n * 37 % 420) || md5(n::text) end,
         now() - n * interval '1 hour'
       from public.workspaces w, generate_series(1, $2::int) n where w.owner_id = $1`,
      [user.id, DOCUMENTS],
    );
    return measureList(page, {
      table: 'documents',
      search: 'работы неустойка',
      async open() {
        await openWorkArea(scene);
        await page.getByRole('button', { name: /Разделы пространства|sections/i }).click();
        await page.getByRole('button', { name: /Документы|Documents/ }).click();
        await page.getByText(NEWEST, { exact: true }).waitFor();
      },
      async change() {
        await client.from('documents').update({ title: 'Договор расторгнут' }).eq('title', NEWEST);
        await page.getByText('Договор расторгнут').waitFor();
      },
    });
  });
