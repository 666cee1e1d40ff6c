type Texts = Readonly<Record<string, string>>;

let texts: Texts | null = null;
let orderInRussian: (english: string) => string | undefined = () => undefined;
let loading: Promise<void> | null = null;

/**
 * The dictionary is large and most people read Russian, so it is fetched only for those who don't. Its files import
 * nothing else of the application: the start waits for them, and they would wait for the start.
 */
export function loadEnglishTexts(): Promise<void> {
  loading ??= import('./translationsEn.ts').then(
    (module) => {
      texts = module.TRANSLATIONS_EN;
      orderInRussian = module.orderInRussian;
    },
    (failure) => {
      loading = null;
      throw failure;
    },
  );
  return loading;
}

export function englishText(russian: string): string | undefined {
  return texts && Object.hasOwn(texts, russian) ? texts[russian] : undefined;
}

/** What an English text that the application itself has shown, or begun, says in Russian: "Create a task: order flour". */
export const russianTextOf = (english: string): string | undefined =>
  orderInRussian(english) ?? Object.entries(texts ?? {}).find(([, text]) => text === english)?.[0];

/** The whole dictionary; empty until it has arrived. */
export function englishTexts(): Texts {
  return texts ?? {};
}

export function hasEnglishTexts(): boolean {
  return texts !== null;
}
