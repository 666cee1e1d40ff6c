/*
 * Holds the names, icon, captions and tab descriptions for the three kinds of workspace and picks
 * the set that fits the current one. The hook takes the workspace from the context, derives its
 * kind and merges the words with both, so a component gets the wording and the workspace from one
 * call.
 */
import HardHat from 'lucide-react/icons/hard-hat';
import House from 'lucide-react/icons/house';
import Leaf from 'lucide-react/icons/leaf';
import type { WorkTab } from '../../core/navigation/views.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { type WorkspaceKind, workspaceKind } from '../../core/workspace/workspaceKind.ts';

/**
 * Both records are keyed by `WorkTab`, so a new tab does not compile until each kind of workspace
 * has a name and a description for it.
 */
interface ModeWords {
  name: string;
  /**
   * Typed after one of the icons, as the icons imported here share a component type.
   */
  icon: typeof House;
  caption: string;
  tabs: Readonly<Record<WorkTab, string>>;
  descriptions: Readonly<Record<WorkTab, string>>;
}

/** The same tabs speak of plans to one person, of the home to a family and of work to a team. */
const WORKSPACE_MODES: Readonly<Record<WorkspaceKind, ModeWords>> = {
  personal: {
    name: 'Личный ритм',
    icon: Leaf,
    caption: 'Место для ваших планов',
    tabs: { dela: 'Мои планы', sklad: 'Мои вещи', docs: 'Документы', kassa: 'Мои деньги', otchety: 'Итоги' },
    descriptions: {
      dela: 'Освободите голову. Следующий шаг уже здесь.',
      sklad: 'Что у вас есть, где лежит и что пора пополнить.',
      docs: 'Важные файлы и записи — в одном месте.',
      kassa: 'Ваш баланс и история каждого поступления и расхода.',
      otchety: 'Посмотрите, что получилось и куда ушли деньги.',
    },
  },
  family: {
    name: 'Семейный круг',
    icon: House,
    caption: 'Дом, в котором всё на месте',
    tabs: {
      dela: 'Общие дела',
      sklad: 'Дом и запасы',
      docs: 'Семейный архив',
      kassa: 'Бюджет семьи',
      otchety: 'Итоги семьи',
    },
    descriptions: {
      dela: 'Договоритесь, кто что берёт на себя. Остальное запомнит Duroz.',
      sklad: 'Домашние вещи и запасы, о которых знает вся семья.',
      docs: 'Гарантии, справки и важные семейные документы.',
      kassa: 'Общие деньги, покупки и переводы между счетами.',
      otchety: 'Общие результаты и понятная история изменений.',
    },
  },
  team: {
    name: 'Рабочий пульт',
    icon: HardHat,
    caption: 'От договорённости до результата',
    tabs: { dela: 'Задачи', sklad: 'Склад', docs: 'Документы', kassa: 'Касса', otchety: 'Отчёты' },
    descriptions: {
      dela: 'Поручения, сроки и результат. Каждый знает свой следующий шаг.',
      sklad: 'Остатки, поступления и выдача материалов команде.',
      docs: 'Рабочие файлы, акты и документы по задачам.',
      kassa: 'Движение денег, счета и расчёты с командой.',
      otchety: 'Результаты работы, выписки и история действий.',
    },
  },
};

export interface WorkspaceMode extends ModeWords {
  kind: WorkspaceKind;
  /**
   * Null when the context has no current workspace; the words are there even then, chosen by the
   * kind that `workspaceKind` gives for null.
   */
  workspace: Workspace | null;
}

export function useWorkspaceMode(): WorkspaceMode {
  const { currentWorkspace } = useWorkspace();
  const kind = workspaceKind(currentWorkspace);
  // This is a new object on each render, so effects and memos should depend on its fields, such as
  // `kind`, and not on the whole.
  return { ...WORKSPACE_MODES[kind], kind, workspace: currentWorkspace };
}
