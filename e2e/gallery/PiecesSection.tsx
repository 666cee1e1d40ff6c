/*
 * Puts the smaller parts together as they would stand on a real screen. One section is a list page
 * with chips, search, cards, avatars and an empty state; the other is a row of three things that
 * open: a select, a period filter and a popover menu. State is local to each section and reaches
 * the components as props. Choices change what the controls show, but no data is filtered by them.
 */
import Package from 'lucide-react/icons/package';
import { useRef, useState } from 'react';
import { Avatar } from '../../src/ui/avatar/Avatar.tsx';
import { AvatarWithPresence } from '../../src/ui/avatar/AvatarWithPresence.tsx';
import { WorkspaceAvatar } from '../../src/ui/avatar/WorkspaceAvatar.tsx';
import { Button } from '../../src/ui/controls/Button.tsx';
import { DropdownSelect } from '../../src/ui/controls/DropdownSelect.tsx';
import { MenuRow } from '../../src/ui/controls/MenuRow.tsx';
import { PeriodFilterButton } from '../../src/ui/controls/PeriodFilterButton.tsx';
import { SearchField } from '../../src/ui/controls/SearchField.tsx';
import { Toolbar } from '../../src/ui/controls/Toolbar.tsx';
import { usePeriodFilter } from '../../src/ui/controls/usePeriodFilter.ts';
import { AnchoredPopover } from '../../src/ui/dialogs/AnchoredPopover.tsx';
import { CollapsibleSection } from '../../src/ui/layout/CollapsibleSection.tsx';
import { ListPane } from '../../src/ui/layout/ListPane.tsx';
import { PageShell } from '../../src/ui/layout/PageShell.tsx';
import {
  CARD_TITLE_CLASS,
  CHIP_ACTIVE_CLASS,
  CHIP_CLASS,
  NEON_SECTION_CLASS,
  TAPPABLE_CARD_CLASS,
} from '../../src/ui/layout/surfaceClasses.ts';
import { ClampedText } from '../../src/ui/text/ClampedText.tsx';
import { EmptyState } from '../../src/ui/text/EmptyState.tsx';

/**
 * The cast to `never` fits any prop type, so three fields can pass for a whole workspace. The
 * price is that the compiler stays silent if `WorkspaceAvatar` begins to read a further field; it
 * has to be added here by hand.
 */
const workshop = { type: 'team', name: 'Мастерская Лес', avatar_url: null } as never;
/**
 * Much longer than the other card's text, so that the limit of two lines in `ClampedText` has
 * something to cut. It also serves as the React key of its card, so the texts in that list must
 * differ.
 */
const LONG =
  'Отгрузить столешницы на объект, проверить кромку и упаковку, забрать у заказчика подписанный акт и ключи от бытовки. Позвонить за час: охрана пускает только по списку.';

/**
 * The window's height is set here, outside `PageShell`, so the page inside has a bounded space.
 * The first chip is marked active by its index alone: the chips have no handlers, and a click does
 * not move the mark.
 */
export function ListSection() {
  // Feeds only the search field itself; the cards below stay the same whatever is typed.
  const [search, setSearch] = useState('');
  return (
    <div className="mx-auto h-dvh max-w-2xl">
      <PageShell>
        <Toolbar trailing={<SearchField compact value={search} onChange={setSearch} placeholder="Поиск" />}>
          {['Мои · 6', 'Все', 'Сегодня', 'Просрочены · 1', 'На неделе', 'Доска'].map((name, index) => (
            <button key={name} type="button" className={`${CHIP_CLASS} ${index === 0 ? CHIP_ACTIVE_CLASS : ''}`}>
              {name}
            </button>
          ))}
        </Toolbar>
        <ListPane>
          <h2 className={`${NEON_SECTION_CLASS} mt-2`}>
            <span>Сегодня</span>
            <span>2</span>
          </h2>
          {[LONG, 'Заказать фурнитуру'].map((text) => (
            <article key={text} className={`${TAPPABLE_CARD_CLASS} p-3`}>
              <h3 className={CARD_TITLE_CLASS}>Отгрузить столешницы на объект «Лесная, 8»</h3>
              <ClampedText value={text} lines={2} className="mt-1 text-small" />
            </article>
          ))}
          <CollapsibleSection title="Участники" defaultOpen>
            <div className="flex items-center gap-3">
              <Avatar name="Анна Крылова" size={40} />
              <AvatarWithPresence name="Пётр Соколов" size={40} visual="online" />
              <Avatar name="Марина" size={28} />
              <Avatar name="Марина" size={22} />
              <WorkspaceAvatar workspace={workshop} size={40} />
              <WorkspaceAvatar workspace={workshop} size={28} />
            </div>
          </CollapsibleSection>
          <EmptyState
            icon={<Package size={28} />}
            title="Склад пока пуст"
            subtitle="Добавьте первую позицию или скажите Duroz, что привезли."
            action={<Button>Добавить</Button>}
          />
        </ListPane>
      </PageShell>
    </div>
  );
}

/**
 * The last button is pushed to the far edge by `ml-auto`, so its popover is tried close to the
 * side of the window.
 */
export function MenusSection() {
  // Holds the `value` of an option, not its label: `all` stands for the entry shown as «Все типы».
  const [type, setType] = useState('all');
  // The hook's whole result goes to the button as one prop, so the period is kept here and not in
  // the button.
  const period = usePeriodFilter();
  // The popover receives the ref object and not the element, since `current` is still null during
  // the first render and is filled once the button is mounted.
  const anchor = useRef<HTMLButtonElement>(null);
  // The button toggles it, while both menu rows and the popover's own `onClose` set it to false. A
  // row does nothing else.
  const [open, setOpen] = useState(false);
  return (
    <div className="flex flex-wrap items-center gap-2 p-4">
      <DropdownSelect
        label="Тип"
        value={type}
        onChange={setType}
        options={[
          { value: 'all', label: 'Все типы' },
          { value: 'pdf', label: 'PDF' },
          { value: 'photo', label: 'Фото' },
        ]}
      />
      <PeriodFilterButton filter={period} />
      <Button ref={anchor} variant="secondary" className="ml-auto" onClick={() => setOpen(!open)}>
        Ещё
      </Button>
      <AnchoredPopover open={open} onClose={() => setOpen(false)} anchorRef={anchor}>
        <MenuRow onClick={() => setOpen(false)}>Не получилось</MenuRow>
        <MenuRow danger onClick={() => setOpen(false)}>
          Удалить
        </MenuRow>
      </AnchoredPopover>
    </div>
  );
}
