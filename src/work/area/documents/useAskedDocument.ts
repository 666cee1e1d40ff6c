import { useEffect, useEffectEvent, useState } from 'react';
import { onWindowEvent } from '../../../core/events/windowEvents.ts';
import { takePendingDocumentSource } from '../../../core/navigation/openRequests.ts';
import { isFolderDocument, type WorkspaceDocument } from './documentKinds.ts';

interface AskedDocument {
  documents: readonly WorkspaceDocument[];
  active: boolean;
  /** A request has come; the document may be newer than the list. */
  onAsked: () => void;
  onFound: (doc: WorkspaceDocument) => void;
}

/** Finds the document that another screen has asked for by its source, such as a task's act, as soon as a load brings it. */
export function useAskedDocument({ documents, active, onAsked, onFound }: AskedDocument): void {
  const [source, setSource] = useState<string | null>(null);

  const takeRequest = useEffectEvent(() => {
    const asked = takePendingDocumentSource()?.trim();
    if (!asked) return;
    setSource(asked);
    onAsked();
  });
  useEffect(() => {
    // Who has left the library no longer waits for it.
    if (!active) return setSource(null);
    takeRequest();
    return onWindowEvent('open-document-source', () => takeRequest());
  }, [active]);

  const found =
    source && documents.find((doc) => doc.source_message === source && !doc.is_archived && !isFolderDocument(doc));
  const show = useEffectEvent(onFound);
  useEffect(() => {
    if (!found) return;
    setSource(null);
    show(found);
  }, [found]);
}
