import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { DocumentViewerDialog } from './DocumentViewerDialog.tsx';
import { useAskedDocument } from './useAskedDocument.ts';

/** Shows the document for which the person was sent to this section. */
export function AskedDocument({ active }: { active: boolean }) {
  const { currentWorkspaceId } = useWorkspace();
  const { document, close } = useAskedDocument(currentWorkspaceId, active);
  return document && active ? <DocumentViewerDialog doc={document} onClose={close} /> : null;
}
