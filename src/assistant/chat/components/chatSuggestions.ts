/*
 * Holds the welcome texts and starter prompts of the chat, with the action that each prompt is
 * likely to lead to. That action is never run from here: `isOffered` puts it to the same gate
 * check that decides on real actions, and a starter is hidden when the check returns a refusal.
 */
import Boxes from 'lucide-react/icons/boxes';
import CircleCheckBig from 'lucide-react/icons/circle-check-big';
import ClipboardList from 'lucide-react/icons/clipboard-list';
import FileText from 'lucide-react/icons/file-text';
import Sparkles from 'lucide-react/icons/sparkles';
import UsersRound from 'lucide-react/icons/users-round';
import Wallet from 'lucide-react/icons/wallet';
import type { WorkspaceKind } from '../../../core/workspace/workspaceKind.ts';
import type { SuggestedAction } from '../../../ui/text/ExampleShowcase.tsx';
import { type ActionGateContext, checkActionAllowed } from '../../engine/actions/gate.ts';

/** Nobody is offered an action that would be refused. */
export const isOffered = ({ type, payload = {} }: SuggestedAction, gate: ActionGateContext): boolean =>
  checkActionAllowed({ type, payload }, gate) === null;

/**
 * Has no payload; `isOffered` hands the gate an empty one instead.
 */
export const NEW_TASK: SuggestedAction = { type: 'CREATE_TASK_DRAFT' };
/**
 * The entity matters to the gate: a reader who sees only the tasks section is offered the question
 * about tasks but not this one.
 */
export const READ_STOCK: SuggestedAction = { type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } };
const READ_TASKS: SuggestedAction = { type: 'QUERY_WORKSPACE', payload: { entity: 'tasks' } };

export const WELCOME_TEXTS: Record<WorkspaceKind, string> = {
  family: 'Помогу с покупками, домашними делами и планами вашей семьи. С чего начнём?',
  team: 'От поручения до результата: задачи, материалы и документы вашей команды. С чего начнём?',
  personal: 'Помогу с повседневными делами, семьёй и работой. Напишите своими словами — или начните с примера.',
};

interface Starter {
  Icon: typeof Boxes;
  /**
   * Serves as the button's React key as well, so it must be unique within its list.
   */
  label: string;
  /**
   * Translated and handed to the composer when chosen, so it is worded as the user's own message.
   */
  text: string;
  /** Missing for a question that anybody may ask. */
  asksFor?: SuggestedAction;
}

export const TEAM_STARTER_OPTIONS: Starter[] = [
  {
    Icon: ClipboardList,
    label: 'Поручить работу',
    text: 'Создай задачу: проверить оборудование завтра',
    asksFor: NEW_TASK,
  },
  { Icon: Boxes, label: 'Проверить материалы', text: 'Покажи остатки материалов', asksFor: READ_STOCK },
  {
    Icon: FileText,
    label: 'Подготовить документ',
    text: 'Помоги подготовить акт по выполненной задаче',
    asksFor: { type: 'GENERATE_DOCUMENT' },
  },
  {
    Icon: CircleCheckBig,
    label: 'Сверить результат',
    text: 'Какие задачи сейчас в работе и что просрочено?',
    asksFor: READ_TASKS,
  },
];

/**
 * The last one names no action and therefore stays even for somebody whom the gate refuses
 * everything else.
 */
export const PERSONAL_STARTER_OPTIONS: Starter[] = [
  { Icon: ClipboardList, label: 'Повседневные дела', text: 'Создай задачу: купить продукты завтра', asksFor: NEW_TASK },
  { Icon: Wallet, label: 'Семейный бюджет', text: 'Покажи мои счета и остатки', asksFor: READ_STOCK },
  { Icon: UsersRound, label: 'Работа команды', text: 'Какие задачи сейчас в работе?', asksFor: READ_TASKS },
  { Icon: Sparkles, label: 'Помощь Dudov', text: 'Что ты можешь изменить в приложении?' },
];
