import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { forgetOpenRequests } from '../../core/navigation/openRequests.ts';
import { isWorkView, type WorkTab } from '../../core/navigation/views.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import {
  applyBack,
  applyMove,
  countStepsBack,
  firstOpenTab,
  type Move,
  type NavigationState,
  type OpenSections,
  resolveRequest,
  START,
} from './navigationState.ts';

interface ViewOptions {
  tab?: WorkTab;
  /** The view is that of a space which only now becomes the current one. */
  changesSpace?: boolean;
}

export interface Navigation {
  state: NavigationState;
  /** Goes where the application itself wants the user, whatever their rights. */
  move: (move: Move) => void;
  /** Every request to open a view by its name comes here. */
  goToView: (name: string, options?: ViewOptions) => void;
  /** From the dock and the swipe: the first open section, unless the work area is already shown. */
  openWork: () => void;
  /** False when there is no way back. */
  goBack: () => boolean;
  /** Goes to the first view and forgets the way back. */
  reset: () => void;
  stepsBack: number;
}

export function useNavigation(sections: OpenSections): Navigation {
  const toast = useToast();
  const [state, setState] = useState(START);
  const move = useCallback((next: Move) => setState((now) => applyMove(now, next)), []);
  /** Followed before it was known what is open to the user in its space. */
  const [unjudged, setUnjudged] = useState<{ name: string; tab?: WorkTab } | null>(null);

  const refuse = () => {
    forgetOpenRequests();
    toast.warning(tx('Раздел закрыт'), tx('Владелец команды не выдал доступ к этому разделу.'));
  };
  const goToView: Navigation['goToView'] = (name, { tab, changesSpace = false } = {}) => {
    const isUnknown = changesSpace || sections.loading;
    const next = resolveRequest(name, tab, { ...sections, loading: isUnknown });
    setUnjudged(isUnknown ? { name, tab } : null);
    if (next === 'closed') refuse();
    else if (next) move(next);
  };
  const judge = useEffectEvent(() => {
    if (unjudged && resolveRequest(unjudged.name, unjudged.tab, sections) === 'closed') refuse();
    setUnjudged(null);
  });
  useEffect(() => {
    if (unjudged && !sections.loading) judge();
  }, [unjudged, sections.loading]);

  return {
    state,
    move,
    goToView,
    openWork() {
      const tab = firstOpenTab(sections);
      if (isWorkView(state.view) || !tab) move({ peer: null });
      else move({ view: tab === 'sklad' ? 'resources' : 'tasks', tab, peer: null });
    },
    goBack() {
      const previous = applyBack(state);
      if (previous) setState(previous);
      return previous !== null;
    },
    reset: () => setState((now) => ({ ...now, view: START.view, peer: null, back: [] })),
    stepsBack: countStepsBack(state),
  };
}
