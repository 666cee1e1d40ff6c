import { createClient } from '@supabase/supabase-js';
import { createRoot } from 'react-dom/client';

/** What the application's libraries cost before it has done anything itself. */
const client = createClient(location.origin, 'key');

createRoot(document.getElementById('root')!).render(
  <button type="button" onClick={() => client.auth.getSession()}>
    Duroz
  </button>,
);
