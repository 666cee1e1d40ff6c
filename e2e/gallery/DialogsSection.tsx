/*
 * Shows dialogs and toasts over an otherwise empty page. Each dialog section keeps its own `open`
 * flag, which starts as true so that the dialog is there at once; closing clears it and the button
 * of the shared `Page` sets it again. The toast section has no such flag: it raises its toasts
 * through the hook, and the same button raises another.
 */
import { useEffect, useState } from 'react';
import { Button } from '../../src/ui/controls/Button.tsx';
import { ConfirmDialog } from '../../src/ui/dialogs/ConfirmDialog.tsx';
import { Modal } from '../../src/ui/dialogs/Modal.tsx';
import { SheetDialog } from '../../src/ui/dialogs/SheetDialog.tsx';
import { useToast } from '../../src/ui/toast/useToast.ts';

export function ModalSection() {
  const [open, setOpen] = useState(true);
  return (
    <Page onOpen={() => setOpen(true)}>
      <Modal open={open} onClose={() => setOpen(false)} title="Новая версия готова">
        <p className="text-muted">Обновление займёт несколько секунд. Черновики останутся на месте.</p>
      </Modal>
    </Page>
  );
}

/**
 * Confirming returns a promise that settles after 600 ms and closes the dialog only then, so there
 * is a moment in which the action is still running.
 */
export function ConfirmSection() {
  const [open, setOpen] = useState(true);
  return (
    <Page onOpen={() => setOpen(true)}>
      <ConfirmDialog
        open={open}
        onClose={() => setOpen(false)}
        onConfirm={() => new Promise((resolve) => setTimeout(resolve, 600)).then(() => setOpen(false))}
        title="Удалить позицию «Штукатурка гипсовая»?"
        description="Движения останутся в истории, вернуть позицию можно из корзины."
        confirmLabel="Удалить"
        danger
      />
    </Page>
  );
}

/**
 * Two dialogs with separate flags: the footer button opens the question while the sheet stays
 * open. Either answer clears just `asks`, so the sheet remains and its list is unchanged.
 */
export function SheetSection() {
  const [open, setOpen] = useState(true);
  const [asks, setAsks] = useState(false);
  return (
    <Page onOpen={() => setOpen(true)}>
      <SheetDialog
        open={open}
        onClose={() => setOpen(false)}
        title="Участники"
        footer={
          <Button className="w-full" onClick={() => setAsks(true)}>
            Убрать всех
          </Button>
        }
      >
        <ul>
          {['Анна Крылова', 'Пётр Соколов', 'Марина Орлова', 'Сергей Лебедев'].map((name) => (
            <li key={name} className="flex min-h-12 items-center border-border border-b last:border-0">
              {name}
            </li>
          ))}
        </ul>
      </SheetDialog>
      <ConfirmDialog
        open={asks}
        onClose={() => setAsks(false)}
        onConfirm={() => setAsks(false)}
        title="Убрать всех?"
        description="Они перестанут видеть пространство."
      />
    </Page>
  );
}

export function ToastsSection() {
  const toast = useToast();
  // Raised in an effect because doing it while rendering would add toasts on each render. It runs
  // again if `toast` changes identity. The action of the first toast raises a third one.
  useEffect(() => {
    toast.action('Задача удалена', 'Вернуть', () => toast.info('Задача возвращена'));
    toast.error('Не удалось сохранить задачу', 'Её изменил Пётр. Ваш текст остался в черновике.');
  }, [toast]);
  return (
    <Page onOpen={() => toast.success('Сохранено')}>
      <Button variant="secondary" onClick={() => toast.warning('Мало цемента', 'Осталось 3 мешка')}>
        Предупредить
      </Button>
    </Page>
  );
}

/**
 * Dialogs come in as children, so they stay mounted while closed and are steered by their `open`
 * prop.
 */
function Page({ onOpen, children }: { onOpen: () => void; children: React.ReactNode }) {
  return (
    <div className="flex h-dvh flex-col items-center justify-center gap-3 p-4">
      <Button onClick={onOpen}>Открыть</Button>
      {children}
    </div>
  );
}
