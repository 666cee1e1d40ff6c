/*
 * Picks one of the four legal texts by document and language.
 */
import { getLanguage, type LanguageCode } from '../../core/i18n/language.ts';
import type { LegalDocument, LegalDocumentId } from './legalDocument.ts';
import { PRIVACY_POLICY_EN } from './privacyEn.ts';
import { PRIVACY_POLICY_RU } from './privacyRu.ts';
import { USER_AGREEMENT_EN } from './termsEn.ts';
import { USER_AGREEMENT_RU } from './termsRu.ts';

/**
 * The default is read at each call, so leaving out the language follows the current setting.
 */
export function chooseLegalDocument(id: LegalDocumentId, language: LanguageCode = getLanguage()): LegalDocument {
  if (language === 'en') return id === 'privacy' ? PRIVACY_POLICY_EN : USER_AGREEMENT_EN;
  // Any language other than English gets the Russian text.
  return id === 'privacy' ? PRIVACY_POLICY_RU : USER_AGREEMENT_RU;
}
