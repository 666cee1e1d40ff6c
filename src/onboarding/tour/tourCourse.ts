/*
 * Holds the content of the guided tours as constant data, with a lookup by view. TourOverlay walks
 * a tour's steps by index; useStepLayout uses the step's selector and placement to scroll the
 * target into view and set the card beside it. The selectors are the only link to the screens, so
 * an attribute renamed there must be renamed here too. A selector that matches nothing raises no
 * error: the whole screen is dimmed and the card stands in the middle.
 */
import type { TourView } from './tourOrder.ts';

/**
 * Layout effects depend on the step object itself, not just its fields. Two steps may therefore
 * share a selector, as the first and last of the chat tour do, and the card is still measured
 * again for the new text.
 */
export interface TourStep {
  /**
   * Handed to tx when the card renders, like the description, so the plain string belongs here and
   * not a translated one.
   */
  title: string;
  /**
   * Its length may vary: the card's real height is measured and used to place it, and a card that
   * grows too tall scrolls inside.
   */
  description: string;
  /** The element to highlight. */
  selector: string;
  /**
   * A wish, not a promise. If the card would overlap the target there, the opposite side is tried
   * and then the others. With 'top', a 240 high card and a target at 110, the card would start at
   * -142, so it goes below if that is free.
   */
  placement: 'top' | 'bottom';
  /**
   * Passed to Mascot as its id.
   */
  sticker: string;
  /** The highlighted element stays usable. */
  interactive?: boolean;
}

/**
 * One tour of the course. The overlay restarts at the first step when the view changes, so the
 * view serves as the tour's identity.
 */
export interface GuidedTour {
  /**
   * Must be unique in the course: the lookup returns the first match, and a second tour with the
   * same view would never be found.
   */
  view: TourView;
  /**
   * Used in three places: above the step title, as the accessible name of the dialog, and inside
   * the title of NextTourPrompt.
   */
  label: string;
  /**
   * Shown when the tour is offered, not while it runs; the steps bring their own descriptions.
   */
  description: string;
  /**
   * Must not be empty, because the overlay reads the selector of the first step at once. The array
   * order is the order shown.
   */
  steps: TourStep[];
}

/** In the order of `TOUR_VIEWS`. */
export const TOUR_COURSE: readonly GuidedTour[] = [
  {
    view: 'chat',
    label: 'Задача через Dirud',
    description: 'Исполнитель, материалы и явный маршрут.',
    steps: [
      {
        title: 'Один рабочий запрос',
        description: 'Скажите, что должно быть сделано, кто отвечает и к какому сроку.',
        selector: "[data-tour='tour-demo-chat-messages']",
        placement: 'bottom',
        sticker: 'hello',
      },
      {
        title: 'Материалы и маршрут',
        description: 'Материалы: 2 кабеля и 4 разъёма. Откуда → Куда: основной склад → объект заказчика.',
        selector: "[data-tour='chat-input']",
        placement: 'top',
        sticker: 'work',
      },
      {
        title: 'Проверьте перед записью',
        description: 'Duroz покажет карточку. Проверьте исполнителя, материалы и обе точки маршрута.',
        selector: "[data-tour='tour-demo-chat-messages']",
        placement: 'bottom',
        sticker: 'think',
      },
    ],
  },
  {
    view: 'team_chat',
    label: 'Приглашение',
    description: 'Добавьте исполнителя в команду по коду.',
    steps: [
      {
        title: 'Приглашение сотрудника',
        description: 'Скопируйте код команды в Профиле и отправьте коллеге.',
        selector: "[data-tour='team-chat-demo-id']",
        placement: 'top',
        sticker: 'work',
      },
      {
        title: 'Подключение к команде',
        description: 'Коллега вводит код, принимает приглашение и видит назначенную задачу.',
        selector: "[data-tour='team-chat-demo-join']",
        placement: 'top',
        sticker: 'shield',
      },
    ],
  },
  {
    view: 'tasks',
    label: 'Выполнение',
    description: 'Исполнитель принимает и завершает задачу.',
    steps: [
      {
        title: 'Принять задачу',
        description: 'Исполнитель проверяет материалы и маршрут, затем нажимает «Принять».',
        selector: "[data-tour='tour-demo-tasks-list']",
        placement: 'top',
        sticker: 'new-task',
      },
      {
        title: 'Завершить задачу',
        description: 'После выполнения исполнитель нажимает «Завершить» и фиксирует результат.',
        selector: "[data-tour='tour-demo-tasks-list']",
        placement: 'top',
        sticker: 'done',
      },
    ],
  },
  {
    view: 'resources',
    label: 'Результат в ресурсах',
    description: 'Завершение обновляет место материалов.',
    steps: [
      {
        title: 'Откройте ресурсы',
        description: 'Остатки — что лежит сейчас. Движения — приход и выдача.',
        selector: "[data-tour='tour-demo-resources-tabs']",
        placement: 'bottom',
        sticker: 'think',
      },
      {
        title: 'Проверьте остатки и проводку',
        description: '2 кабеля и 4 разъёма перемещены; операция хранит «основной склад → объект заказчика».',
        selector: "[data-tour='tour-demo-resources-list']",
        placement: 'top',
        sticker: 'done',
      },
      {
        title: 'Этикетка на позицию',
        description: 'QR и штрихкод на кабель — наклейка, сканер, учёт.',
        selector: "[data-tour='tour-demo-resources-label']",
        placement: 'top',
        sticker: 'work',
      },
    ],
  },
  {
    view: 'analytics',
    label: 'Касса и валюта',
    description: 'Доход, расход, перевод и курс валют.',
    steps: [
      {
        title: 'Касса и кнопки',
        description: 'Приход, расход и перевод — те же кнопки, что в работе.',
        selector: "[data-tour='tour-demo-pay-cash']",
        placement: 'bottom',
        sticker: 'hurry',
        interactive: true,
      },
      {
        title: 'Валюта учёта',
        description: 'Нажмите USD или EUR — суммы пересчитываются по курсу.',
        selector: "[data-tour='tour-demo-pay-fx']",
        placement: 'bottom',
        sticker: 'think',
        interactive: true,
      },
      {
        title: 'Результат P&L',
        description: 'Поступления минус расходы. Счета и долги рядом.',
        selector: "[data-tour='tour-demo-pay-pnl']",
        placement: 'top',
        sticker: 'done',
        interactive: true,
      },
    ],
  },
  {
    view: 'documents',
    label: 'Документы и акты',
    description: 'Акт и накладная собираются сами.',
    steps: [
      {
        title: 'Акт за минуту',
        description: 'Закрыли задачу — акт с позициями и суммой уже готов.',
        selector: "[data-tour='tour-demo-doc-act']",
        placement: 'bottom',
        sticker: 'done',
      },
      {
        title: 'Выгрузить PDF',
        description: 'PDF или Excel уходят заказчику без ручной вёрстки.',
        selector: "[data-tour='tour-demo-doc-export']",
        placement: 'top',
        sticker: 'work',
      },
    ],
  },
  {
    view: 'profile',
    label: 'Ключи и аудит',
    description: 'Кто списал, кто видит, чьи ключи.',
    steps: [
      {
        title: 'Журнал аудита',
        description: 'Кто списал кабель и когда. Строка не стирается.',
        selector: "[data-tour='tour-demo-sec-audit']",
        placement: 'bottom',
        sticker: 'done',
      },
      {
        title: 'Доступ по правам',
        description: 'Чаты и склад видят только участники, которым вы их открыли.',
        selector: "[data-tour='tour-demo-sec-e2ee']",
        placement: 'top',
        sticker: 'shield',
      },
      {
        title: 'Обновить ключи',
        description: 'Уволили сотрудника — удалите его из команды, а прежнюю переписку закройте.',
        selector: "[data-tour='tour-demo-sec-keys']",
        placement: 'top',
        sticker: 'think',
      },
    ],
  },
];

/**
 * The assertion holds because each view in TOUR_VIEWS has an entry above. A view added there
 * without one still compiles, but the lookup then returns undefined and callers that read its
 * label throw.
 */
export const findTourForView = (view: TourView): GuidedTour => TOUR_COURSE.find((tour) => tour.view === view)!;
