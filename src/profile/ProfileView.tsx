import Languages from 'lucide-react/icons/languages';
import LifeBuoy from 'lucide-react/icons/life-buoy';
import LogOut from 'lucide-react/icons/log-out';
import SunMoon from 'lucide-react/icons/sun-moon';
import { lazy, type ReactNode, Suspense, useState } from 'react';
import { useAuth } from '../core/auth/authContext.ts';
import { useLanguage } from '../core/i18n/useLanguage.ts';
import { personDisplayName } from '../core/people/names.ts';
import { Avatar } from '../ui/avatar/Avatar.tsx';
import { ConfirmDialog } from '../ui/dialogs/ConfirmDialog.tsx';
import { useTheme } from '../ui/theme/useTheme.ts';
import { ChoiceRow } from './ChoiceRow.tsx';
import { AppUpdatePanel } from './update/AppUpdatePanel.tsx';

const SupportDialog = lazy(async () => ({ default: (await import('./support/SupportDialog.tsx')).SupportDialog }));

interface ProfileViewProps {
  active: boolean;
  /** Each increase asks for the person's spaces. */
  openSpaceRequest: number;
}

/** The person's own place: who he is, how the application looks and speaks to him, and the way out. */
export default function ProfileView(_: ProfileViewProps) {
  const { t, tx, lang, setLanguage, supportedLanguages } = useLanguage();
  const { user, profile, signOut } = useAuth();
  const { theme, setTheme } = useTheme();
  const [dialog, setDialog] = useState<'support' | 'signOut' | null>(null);
  const [hasAskedSupport, setHasAskedSupport] = useState(false);
  const name = personDisplayName(profile, t('dock.profile'));

  return (
    <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 py-4 lg:py-8">
      <div className="mx-auto flex max-w-xl flex-col gap-4">
        <section className="flex items-center gap-4 rounded-card border border-border bg-card p-4 shadow-card">
          <Avatar name={name} url={profile?.avatar_url} size={56} />
          <div className="min-w-0">
            <h2 className="truncate font-semibold text-title">{profile?.full_name || name}</h2>
            <p className="truncate text-muted">{user?.email}</p>
          </div>
        </section>
        <Card>
          <ChoiceRow
            icon={<SunMoon size={20} />}
            label={tx('Тема')}
            value={theme}
            options={[
              { value: 'light', label: tx('Светлая') },
              { value: 'dark', label: tx('Тёмная') },
            ]}
            onChange={setTheme}
          />
          <ChoiceRow
            icon={<Languages size={20} />}
            label={tx('Язык')}
            value={lang}
            options={supportedLanguages.map(({ code, nativeName }) => ({ value: code, label: nativeName }))}
            onChange={setLanguage}
          />
        </Card>
        <Card>
          <ActionRow
            icon={<LifeBuoy size={20} />}
            label={tx('Написать в поддержку')}
            onClick={() => {
              setHasAskedSupport(true);
              setDialog('support');
            }}
          />
        </Card>
        <Card>
          <AppUpdatePanel compact />
        </Card>
        <Card>
          <ActionRow
            danger
            icon={<LogOut size={20} />}
            label={t('profile.logout')}
            onClick={() => setDialog('signOut')}
          />
        </Card>
      </div>
      {hasAskedSupport && (
        <Suspense>
          <SupportDialog open={dialog === 'support'} onClose={() => setDialog(null)} />
        </Suspense>
      )}
      <ConfirmDialog
        open={dialog === 'signOut'}
        title={tx('Выйти из аккаунта?')}
        description={tx('На этом устройстве сессия закроется. Чтобы снова войти, понадобятся почта и пароль.')}
        confirmLabel={tx('Выйти')}
        danger
        onClose={() => setDialog(null)}
        onConfirm={signOut}
      />
    </div>
  );
}

function Card({ children }: { children: ReactNode }) {
  return (
    <section className="divide-y divide-border overflow-hidden rounded-card border border-border bg-card shadow-card">
      {children}
    </section>
  );
}

interface ActionRowProps {
  icon: ReactNode;
  label: string;
  danger?: boolean;
  onClick: () => void;
}

function ActionRow({ icon, label, danger = false, onClick }: ActionRowProps) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={`flex min-h-13 w-full items-center gap-3 px-4 text-left font-medium hover:bg-sunken ${danger ? 'text-danger' : ''}`}
    >
      <span aria-hidden className={danger ? '' : 'text-muted'}>
        {icon}
      </span>
      {label}
    </button>
  );
}
