/*
 * Holds the English user agreement in the same LegalDocument shape as the privacy policy, so one
 * layout serves both. chooseLegalDocument returns it in English for any id other than 'privacy'.
 * Names and addresses come from appIdentity.ts, and the edition date is the constant shared with
 * the English policy, so changing that constant redates both documents. The wording has a Russian
 * counterpart in USER_AGREEMENT_RU, which the legal test holds to the same sequence of clause
 * numbers.
 */
import { APP_MAKER, APP_NAME, APP_WEB_HOST, APP_WEB_ORIGIN, SUPPORT_ADDRESS } from '../../core/appIdentity.ts';
import { LEGAL_EDITION_DATE_EN, type LegalDocument } from './legalDocument.ts';

/**
 * The test expects nine sections here, so a new one means changing that count as well as the
 * Russian text. Numbers are typed by hand: inserting a clause means renumbering those after it in
 * both languages, as the test compares the two outlines but does not check that the numbers run
 * on. Section 4 shows a list inside a section: '4.2.' introduces three '•' paragraphs, and '4.3.'
 * resumes the numbering. Clause 7.1 makes the privacy policy part of this agreement, so the two
 * texts need to agree. In 9.1 the address and the 'or' after it appear only when SUPPORT_ADDRESS
 * is not empty.
 */
export const USER_AGREEMENT_EN: LegalDocument = {
  id: 'terms',
  title: 'User Agreement (Public Offer)',
  subtitle: `The terms on which ${APP_NAME} may be used`,
  lastUpdated: LEGAL_EDITION_DATE_EN,
  intro: `This document is a public offer by ${APP_MAKER}: an offer to use the service at ${APP_WEB_ORIGIN} on the terms set out below.`,
  sections: [
    {
      title: '1. General provisions',
      paragraphs: [
        `1.1. The agreement governs the use of the ${APP_NAME} service available at ${APP_WEB_HOST} (the Service). The Service is provided by ${APP_MAKER} (the Operator).`,
        '1.2. By starting to use the Service you accept the agreement in full.',
        '1.3. If you do not agree with its terms, stop using the Service.',
      ],
    },
    {
      title: '2. Nature of the services',
      paragraphs: [
        '2.1. The Service consists of software modules and digital services for keeping tasks, stock, money and documents, and for communication.',
        `2.2. The Service includes the ${APP_NAME} assistant, templates, industry presets and reports.`,
        '2.3. The Operator develops the Service and may change the set of its functions.',
      ],
    },
    {
      title: '3. Disclaimer of warranties and limitation of liability',
      paragraphs: [
        '3.1. The Service is provided “as is”. The Operator does not warrant that it will work without interruptions and errors or suit every purpose of yours.',
        '3.2. The assistant can be wrong. Check its answers, calculations and documents before you rely on them.',
        '3.3. Reports and documents of the Service do not replace accounting, tax or legal advice.',
        '3.4. As far as the law permits, the Operator is not liable for lost profit and indirect damage.',
      ],
    },
    {
      title: '4. Lawful use',
      paragraphs: [
        '4.1. Use the Service within the law and do not infringe the rights of others.',
        '4.2. It is forbidden:',
        '• to place unlawful materials or malicious software;',
        '• to gain access to accounts and data of others;',
        '• to disturb the Service or to get round its protection.',
        '4.3. You are responsible for what you enter into the Service and for keeping your password safe.',
      ],
    },
    {
      title: '5. Intellectual property',
      paragraphs: [
        '5.1. The rights to the software, design and trade marks of the Service belong to the Operator or other right holders.',
        '5.2. The data and documents that you enter into the Service remain yours. The Operator uses them only to run the Service.',
      ],
    },
    {
      title: '6. Restriction of access and blocking',
      paragraphs: [
        '6.1. The Operator may restrict access to the Service or block an account when this agreement or the law is broken, or when the protection of the Service and its users requires it.',
        '6.2. You may stop using the Service and delete your account at any time.',
      ],
    },
    {
      title: '7. Confidentiality',
      paragraphs: [
        '7.1. How the Operator treats your data is described in the Privacy Policy, which is part of this agreement.',
      ],
    },
    {
      title: '8. Changes of the agreement',
      paragraphs: [
        `8.1. The Operator may change the agreement. The current edition is always published at ${APP_WEB_ORIGIN}.`,
        '8.2. If you go on using the Service after a new edition has been published, you accept it.',
      ],
    },
    {
      title: '9. Contact information',
      paragraphs: [
        `9.1. Write ${SUPPORT_ADDRESS && `to ${SUPPORT_ADDRESS} or `}to support right from the application.`,
      ],
    },
  ],
  footerNotice: `By creating an account with ${APP_NAME} you agree to this agreement.`,
};
