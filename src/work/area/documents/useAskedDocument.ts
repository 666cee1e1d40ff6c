import { useEffect, useEffectEvent, useState } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { onWindowEvent } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { takePendingDocumentSource } from '../../../core/navigation/openRequests.ts';
import { useToast } from '../../../ui/toast/useToast.ts';

export interface StoredDocument {
  id: string;
  workspace_id: string;
  title: string;
  /** Lower case, such as "pdf". */
  format: string;
  /** What its file is made from. */
  content: string;
  created_at: string;
}

/** The document that another screen has asked for by its source, such as the act of a task. */
export function useAskedDocument(workspaceId: string | null, active: boolean) {
  const toast = useToast();
  const [document, setDocument] = useState<StoredDocument | null>(null);

  const open = useEffectEvent(async () => {
    const source = workspaceId && takePendingDocumentSource();
    if (!source) return;
    const { data, error } = await supabase
      .from('documents')
      .select('id,workspace_id,title,format,content,created_at')
      .eq('workspace_id', workspaceId)
      .eq('source_message', source)
      .eq('is_archived', false)
      .limit(1)
      .returns<StoredDocument[]>();
    if (error) toast.error(tx('Не удалось открыть карточку'), describeError(error));
    else if (data[0]) setDocument(data[0]);
    else toast.error(tx('Карточка не найдена'));
  });

  useEffect(() => {
    if (!active) return;
    const onAsked = () => void open();
    onAsked();
    return onWindowEvent('open-document-source', onAsked);
  }, [active]);

  return { document, close: () => setDocument(null) };
}
