import { supabase } from '../backend/client.ts';
import { currentTime } from '../time/currentTime.ts';
import { bindBookCurrency } from './bookCurrency.ts';
import { type BookCurrency, parseBookCurrency } from './currencies.ts';

/** The user's choice: it holds on this device at once, and for everybody when the backend takes it. */
export async function setBookCurrency(workspaceId: string, choice: string): Promise<BookCurrency> {
  const currency = parseBookCurrency(choice);
  bindBookCurrency(workspaceId, currency);
  try {
    const { error } = await supabase.rpc('set_workspace_currency', {
      p_workspace_id: workspaceId,
      p_currency: currency,
    });
    if (error) {
      const row = { currency, updated_at: currentTime().toISOString() };
      await supabase.from('workspaces').update(row).eq('id', workspaceId);
    }
  } catch {
    // The books of this device are kept in it all the same.
  }
  return currency;
}
