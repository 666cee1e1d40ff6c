import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { type WorkAreaProps, WorkAreaRoot } from './WorkAreaRoot.tsx';

/** Each space has a work area of its own: nothing of one may show up in another. */
export default function WorkView(props: WorkAreaProps) {
  const { currentWorkspaceId } = useWorkspace();
  return <WorkAreaRoot key={currentWorkspaceId ?? 'none'} {...props} />;
}
