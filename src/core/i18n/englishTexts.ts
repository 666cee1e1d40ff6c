type Texts = Readonly<Record<string, string>>;

let texts: Texts | null = null;
let loading: Promise<void> | null = null;

/**
 * The dictionary is large and most people read Russian, so it is fetched only for those who don't. Its files import
 * nothing else of the application: the start waits for them, and they would wait for the start.
 */
export function loadEnglishTexts(): Promise<void> {
  loading ??= import('./translationsEn.ts').then(
    (module) => {
      texts = module.TRANSLATIONS_EN;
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

/** The Russian text of an English one that the application itself has shown, or begun: "Create a task: order flour". */
export function russianTextOf(english: string): string | undefined {
  const russianOf = (shown: string) => Object.entries(texts ?? {}).find(([, text]) => text === shown)?.[0];
  const [beginning] = `${english} `.match(/^[^:]+: /) ?? [''];
  const begun = russianOf(beginning);
  return russianOf(english) ?? (begun && begun + english.slice(beginning.length));
}

/** The whole dictionary; empty until it has arrived. */
export function englishTexts(): Texts {
  return texts ?? {};
}

export function hasEnglishTexts(): boolean {
  return texts !== null;
}
