import { createRoot } from 'react-dom/client';
import { prepareLanguage, setLanguage } from '../../src/core/i18n/language.ts';
import './gallery.css';
import { ToastProvider } from '../../src/ui/toast/ToastProvider.tsx';
import { SECTIONS } from './sections.tsx';

/** The page for looking at the kit: `?section=` shows one part of it, `?dark` the dark theme, `?en` English. */
const asked = new URLSearchParams(location.search);
// The language is chosen first and then awaited, so nothing is rendered before it is prepared.
setLanguage(asked.has('en') ? 'en' : 'ru');
await prepareLanguage();
/**
 * A missing or unlisted name gives undefined, and the page then shows links to all sections.
 */
const section = SECTIONS[asked.get('section') ?? ''];
// The second argument forces the class on or off, so the result depends only on the address.
document.documentElement.classList.toggle('dark', asked.has('dark'));

createRoot(document.getElementById('root')!).render(
  <ToastProvider>
    <h1 className="sr-only">{asked.get('section') ?? 'Duroz'}</h1>
    {section ? (
      section()
    ) : (
      <ul className="flex flex-col p-4">
        {Object.keys(SECTIONS).map((name) => (
          <li key={name}>
            <a className="flex min-h-11 items-center text-accent-text" href={`?section=${name}`}>
              {name}
            </a>
          </li>
        ))}
      </ul>
    )}
  </ToastProvider>,
);
