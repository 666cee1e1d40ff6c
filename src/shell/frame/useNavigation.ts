import { useCallback, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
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

export interface Navigation {
  state: NavigationState;
  /** Goes where the application itself wants the user, whatever their rights. */
  move: (move: Move) => void;
  /** Every request to open a view by its name comes here. */
  goToView: (name: string, options?: { tab?: WorkTab }) => void;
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

  const goToView: Navigation['goToView'] = (name, options = {}) => {
    const next = resolveRequest(name, options.tab, sections);
    if (next === 'closed') {
      toast.warning(tx('Раздел закрыт'), tx('Владелец команды не выдал доступ к этому разделу.'));
    } else if (next) {
      move(next);
    }
  };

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
