/**
 * Builds the fixed packs of stickers and an index to find one by its id. Two builders fill the
 * entries: one for the assistant's own pictures, one for emoji, which adds the character and a
 * still poster. The index is made from the packs once, when the module loads, so an entry added to
 * a pack can be found without further steps. splitStickers uses it to turn the markers in a
 * message back into pictures.
 */
export interface StickerEntry {
  /**
   * Travels inside message text, where the marker pattern accepts only a-z, 0-9 and hyphens. After
   * a renaming, markers with the former id show as plain text.
   */
  id: string;
  /** Russian; shown and searched. */
  label: string;
  /** The character itself; emoji stickers only. */
  emoji?: string;
  /**
   * The type admits no false: png and webp entries alike carry true.
   */
  animated: true;
  src: string;
  /** The picture that stands still; emoji stickers only. */
  poster?: string;
}

/**
 * The pack's own `id` plays no part in finding a sticker; stickerById knows only the ids of
 * entries.
 */
export interface StickerPack {
  id: string;
  label: string;
  stickers: StickerEntry[];
}

/** Raise it with new pictures: browsers keep the old ones for a month. */
const OWN_PICTURES_VERSION = 11;

/**
 * The id is also the file name: `hello` gives `/stickers/hello.png?v=11`. It must not begin with
 * `noto-`, or Sticker would treat it as an emoji and leave out the sparkles.
 */
function ownSticker(id: string, label: string): StickerEntry {
  return { id, label, animated: true, src: `/stickers/${id}.png?v=${OWN_PICTURES_VERSION}` };
}

/** `code` is the character's Unicode number. */
function emojiSticker(code: string, label: string, emoji: string): StickerEntry {
  // `1f600` gives the id `noto-1f600`, the moving `1f600.webp` and the still `1f600.svg`. The code
  // must be in lower case, since it becomes part of an id that the marker pattern has to match.
  return {
    id: `noto-${code}`,
    label,
    emoji,
    animated: true,
    src: `/stickers/animated/${code}.webp`,
    poster: `/stickers/emoji/${code}.svg`,
  };
}

/**
 * Ids must be unique across all packs, not just within one. A new own sticker without an entry in
 * STICKER_REPLIES is answered with the usual replies.
 */
export const STICKER_PACKS: StickerPack[] = [
  {
    id: 'doroz',
    label: 'Duroz',
    stickers: [
      ownSticker('hello', 'Привет'),
      ownSticker('work', 'В работе'),
      ownSticker('think', 'Думаю'),
      ownSticker('done', 'Готово'),
      ownSticker('hurry', 'Быстро закрыто'),
      ownSticker('new-task', 'Новое задание'),
      ownSticker('zen', 'Дзен на связи'),
      ownSticker('shield', 'Под защитой'),
      ownSticker('thanks', 'Принято'),
    ],
  },
  {
    id: 'mood',
    label: 'Настроение',
    stickers: [
      emojiSticker('1f600', 'Улыбка', '😀'),
      emojiSticker('1f602', 'До слёз', '😂'),
      emojiSticker('1f60e', 'Круто', '😎'),
      emojiSticker('1f973', 'Праздник', '🥳'),
      emojiSticker('1f609', 'Подмигиваю', '😉'),
      emojiSticker('1f92a', 'Дурачусь', '🤪'),
      emojiSticker('1f92f', 'Взрыв мозга', '🤯'),
      emojiSticker('1f634', 'Сплю', '😴'),
    ],
  },
  {
    id: 'love',
    label: 'Обнимашки',
    stickers: [
      emojiSticker('2764', 'Люблю', '❤️'),
      emojiSticker('1f970', 'Нежность', '🥰'),
      emojiSticker('1f60d', 'Влюблён', '😍'),
      emojiSticker('1f618', 'Поцелуй', '😘'),
      emojiSticker('1f917', 'Обнимаю', '🤗'),
      emojiSticker('1f496', 'Искренне', '💖'),
      emojiSticker('1f495', 'Вместе', '💕'),
      emojiSticker('1f48b', 'Целую', '💋'),
    ],
  },
  {
    id: 'cats',
    label: 'Котики',
    stickers: [
      emojiSticker('1f63a', 'Кот привет', '😺'),
      emojiSticker('1f638', 'Кот рад', '😸'),
      emojiSticker('1f639', 'Кот хохочет', '😹'),
      emojiSticker('1f63b', 'Кот любит', '😻'),
      emojiSticker('1f63c', 'Кот хитрит', '😼'),
      emojiSticker('1f63d', 'Кот целует', '😽'),
      emojiSticker('1f640', 'Кот в шоке', '🙀'),
      emojiSticker('1f63f', 'Кот грустит', '😿'),
    ],
  },
  {
    id: 'animals',
    label: 'Зверята',
    stickers: [
      emojiSticker('1f415', 'Пёсик', '🐕'),
      emojiSticker('1f98a', 'Лисичка', '🦊'),
      emojiSticker('1f43c', 'Панда', '🐼'),
      emojiSticker('1f438', 'Лягушка', '🐸'),
      emojiSticker('1f648', 'Не подглядываю', '🙈'),
      emojiSticker('1f984', 'Единорог', '🦄'),
      emojiSticker('1f422', 'Черепашка', '🐢'),
      emojiSticker('1f419', 'Осьминожка', '🐙'),
    ],
  },
  {
    id: 'reactions',
    label: 'Без слов',
    stickers: [
      emojiSticker('1f44d', 'Класс', '👍'),
      emojiSticker('1f44f', 'Аплодисменты', '👏'),
      emojiSticker('1f64c', 'Ура', '🙌'),
      emojiSticker('1f64f', 'Спасибо', '🙏'),
      emojiSticker('1f4aa', 'Справимся', '💪'),
      emojiSticker('1f440', 'Смотрю', '👀'),
      emojiSticker('1f525', 'Огонь', '🔥'),
      emojiSticker('1f4af', 'На все сто', '💯'),
    ],
  },
  {
    id: 'party',
    label: 'Празднуем',
    stickers: [
      emojiSticker('1f389', 'Поздравляю', '🎉'),
      emojiSticker('1f38a', 'Конфетти', '🎊'),
      emojiSticker('1f388', 'Шарик', '🎈'),
      emojiSticker('1f381', 'Подарок', '🎁'),
      emojiSticker('1f382', 'С днём рождения', '🎂'),
      emojiSticker('1f942', 'За нас', '🥂'),
      emojiSticker('1f680', 'Полетели', '🚀'),
      emojiSticker('1f3c6', 'Победа', '🏆'),
    ],
  },
];

/**
 * With a duplicate id the later entry would win here, while both stayed in the packs.
 */
const STICKERS_BY_ID = new Map(STICKER_PACKS.flatMap((pack) => pack.stickers).map((entry) => [entry.id, entry]));

/**
 * Gives undefined for an unknown id, by which splitStickers knows to leave the marker in the text.
 */
export function stickerById(id: string): StickerEntry | undefined {
  return STICKERS_BY_ID.get(id);
}
