/*
 * Covers its positioned container with a greeting, a showcase of examples and a grid of starter
 * buttons. The workspace kind picks the greeting text and the starters, and the gate then removes
 * what this user would be refused. Choosing something only hands its text to `onChoose`; no action
 * is run from here.
 */
import { useAuth } from '../../../core/auth/authContext.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { personCallName } from '../../../core/people/names.ts';
import type { WorkspaceKind } from '../../../core/workspace/workspaceKind.ts';
import { ExampleShowcase } from '../../../ui/text/ExampleShowcase.tsx';
import type { ActionGateContext } from '../../engine/actions/gate.ts';
import { isOffered, PERSONAL_STARTER_OPTIONS, TEAM_STARTER_OPTIONS, WELCOME_TEXTS } from './chatSuggestions.ts';

interface WelcomeOverlayProps {
  kind: WorkspaceKind;
  gate: ActionGateContext;
  /** Gets the text to put into the composer. */
  onChoose: (text: string) => void;
}

export function WelcomeOverlay({ kind, gate, onChoose }: WelcomeOverlayProps) {
  const { tx } = useLanguage();
  // May be empty, in which case the heading falls back to a fixed title instead of a greeting.
  const name = personCallName(useAuth().profile);
  // A family space gets the team starters too, although its welcome text is its own and the
  // showcase is told `team` only for a real team.
  const starters = kind === 'personal' ? PERSONAL_STARTER_OPTIONS : TEAM_STARTER_OPTIONS;
  const offered = starters.filter(({ asksFor }) => !asksFor || isOffered(asksFor, gate));
  return (
    <div data-tour-hide-welcome className="absolute inset-0 flex overflow-y-auto px-4">
      <div className="m-auto flex w-full max-w-140 flex-col gap-2 pt-3 pb-1">
        <h2 className="font-bold text-heading">{name ? tx('Привет, {name}', { name }) : tx('Duroz')}</h2>
        <p className="-mt-1 mb-1 text-muted">{tx(WELCOME_TEXTS[kind])}</p>
        <ExampleShowcase team={kind === 'team'} allows={(action) => isOffered(action, gate)} onChoose={onChoose} />
        <div className="grid grid-cols-2 gap-2">
          {offered.map(({ Icon, label, text }) => (
            <button
              key={label}
              type="button"
              onClick={() => onChoose(tx(text))}
              className="btn-press flex min-h-12 items-center gap-3 rounded-card border border-border bg-card px-3 text-left font-semibold text-small leading-tight shadow-card hover:border-accent"
            >
              <Icon size={20} aria-hidden className="shrink-0 text-accent-text" />
              {tx(label)}
            </button>
          ))}
        </div>
      </div>
    </div>
  );
}
