/*
 * Gathers the places to turn to for help: a message to support, the update panel, the course and
 * two legal texts. Writing to support is left to the parent and the course opens through navigate,
 * so the legal dialog is the only state kept here.
 */
import { useState } from 'react';
import { useLanguage } from '../core/i18n/useLanguage.ts';
import { navigate } from '../core/navigation/views.ts';
import { LegalDocumentsDialog } from '../onboarding/legal/LegalDocumentsDialog.tsx';
import { Button } from '../ui/controls/Button.tsx';
import { LinkRow } from '../ui/layout/LinkRow.tsx';
import { ListSurface } from '../ui/layout/ListSurface.tsx';
import { ProfileCard } from './ProfileCard.tsx';
import { AppUpdatePanel } from './update/AppUpdatePanel.tsx';

export function HelpSection({ onWriteToSupport }: { onWriteToSupport: () => void }) {
  const { t, tx } = useLanguage();
  // Says both which document to show and whether the dialog exists, since undefined unmounts it.
  // Each opening therefore mounts a new dialog with its own initialDoc, and choosing 'privacy'
  // after closing 'terms' does not rely on a mounted dialog following a changed prop.
  const [legalDocument, setLegalDocument] = useState<'terms' | 'privacy'>();
  return (
    <>
      <ProfileCard title={tx('Поможем разобраться')} text={tx('Напишите нам о работе помощника или о своём аккаунте.')}>
        <Button onClick={onWriteToSupport} className="sm:self-start">
          {tx('Написать в поддержку')}
        </Button>
      </ProfileCard>
      <ListSurface>
        <AppUpdatePanel compact />
      </ListSurface>
      <ListSurface className="[&>*]:px-4">
        <LinkRow label={t('learning.title')} onClick={() => navigate('learning')} />
        <LinkRow label={tx('Условия использования')} onClick={() => setLegalDocument('terms')} />
        <LinkRow label={tx('Политика конфиденциальности')} onClick={() => setLegalDocument('privacy')} />
      </ListSurface>
      {legalDocument && (
        <LegalDocumentsDialog open initialDoc={legalDocument} onClose={() => setLegalDocument(undefined)} />
      )}
    </>
  );
}
