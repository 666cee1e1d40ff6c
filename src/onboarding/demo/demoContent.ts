/*
 * Holds the fixed content of the demos: the chat thread, the starting money figures and the audit
 * entries. Texts are Russian phrases; TeamChatDemo translates its own when it draws them. The
 * route and the task title tie back to DEMO_TASK_SCENARIO.
 */
import type { Tone } from '../../ui/controls/Tag.tsx';
import { DEMO_TASK_SCENARIO } from '../quickStart.ts';

export interface DemoMessage {
  name: string;
  initials: string;
  /** May hold `{route}`, the route of the sample task. */
  text: string;
  /**
   * Ready to show, and also the React key in TeamChatDemo, so it must be unique within the thread.
   */
  time: string;
  mine: boolean;
}

/**
 * The shared part of the engineer's messages; each one adds its own time and text after the
 * spread.
 */
const ENGINEER = { name: 'Инженер', initials: 'ИН', mine: false };

/**
 * Shown in array order, since nothing sorts by time.
 */
export const DEMO_TEAM_CHAT: readonly DemoMessage[] = [
  { name: 'Вы', initials: 'ВЫ', mine: true, time: '09:12', text: 'Отправил код приглашения в команду.' },
  { ...ENGINEER, time: '09:14', text: 'Принял приглашение, задача появилась в списке.' },
  { ...ENGINEER, time: '09:15', text: 'Материалы проверил: {route}. Выезжаю на объект.' },
];

/**
 * Whole roubles. cashFigures.ts splits this total into cash and account, and its test expects
 * exact results, so a change here or to the expense must be carried into the test.
 */
export const DEMO_CASH_TOTAL = 248_000;
export const DEMO_DEBTS = 42_000;
export const DEMO_INCOME = 186_000;
export const DEMO_EXPENSE = 97_800;

export interface DemoAuditEntry {
  time: string;
  actor: string;
  area: string;
  action: string;
  title: string;
  /**
   * 'quiet' is excluded, so each entry has to carry one of the other tones.
   */
  tone: Exclude<Tone, 'quiet'>;
}

/**
 * The entries are written in order of time. The task entry takes its title from the scenario, so
 * it names the same task as the sample list.
 */
export const DEMO_AUDIT: readonly DemoAuditEntry[] = [
  {
    time: '09:18',
    actor: 'Инженер',
    area: 'Склад',
    action: 'Списано',
    title: 'Кабель витая пара · 2 шт',
    tone: 'danger',
  },
  {
    time: '09:22',
    actor: 'Duroz (AI)',
    area: 'Задачи',
    action: 'Завершено',
    title: DEMO_TASK_SCENARIO.task,
    tone: 'success',
  },
  {
    time: '09:41',
    actor: 'Вы',
    area: 'Безопасность',
    action: 'Ротация ключей',
    title: '4 устройства на новом контуре',
    tone: 'warning',
  },
  {
    time: '10:02',
    actor: 'Система',
    area: 'Безопасность',
    action: 'Вход подтверждён',
    title: 'Новый телефон по коду',
    tone: 'accent',
  },
];
