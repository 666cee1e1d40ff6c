export type LegalDocumentId = 'terms' | 'privacy';

export interface LegalDocument {
  id: LegalDocumentId;
  title: string;
  subtitle: string;
  /** Written out for reading. */
  lastUpdated: string;
  intro: string;
  sections: LegalSection[];
  footerNotice: string;
}

interface LegalSection {
  /** Begins with the section's number. */
  title: string;
  /** Each begins with the number of its clause, or with «• » in a list. */
  paragraphs: string[];
}

export const LEGAL_EDITION_DATE_RU = '1 сентября 2026 г.';
export const LEGAL_EDITION_DATE_EN = 'September 1, 2026';
