import { Suspense, useState } from 'react';
import { lazyPart } from '../../ui/layout/lazyPart.tsx';

const QuickStartTemplatesPanel = lazyPart(() => import('./QuickStartTemplatesPanel.tsx'));

export interface QuickStartTemplatesProps {
  open: boolean;
  onClose: () => void;
  /** The space that the template goes into. */
  workspaceId: string | null;
}

/** Gives a space a ready warehouse for its trade. The catalogue is loaded when the dialog first opens. */
export function QuickStartTemplatesDialog(props: QuickStartTemplatesProps) {
  const [wasOpened, setWasOpened] = useState(false);
  if (props.open && !wasOpened) setWasOpened(true);
  return <Suspense>{wasOpened && <QuickStartTemplatesPanel key={props.workspaceId} {...props} />}</Suspense>;
}
