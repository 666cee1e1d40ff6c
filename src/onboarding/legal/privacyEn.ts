/*
 * Holds the English privacy policy as one LegalDocument value. chooseLegalDocument returns it for
 * 'privacy' in English, and the legal dialog lays it out without passing the text through `tx`.
 * The service's name, maker and addresses are filled in from appIdentity.ts once, when the module
 * loads, so a change of those is made there. The Russian policy is a separate constant, and the
 * legal test compares the two outlines: adding, removing or renumbering a clause has to be done in
 * both languages at once.
 */
import { APP_MAKER, APP_NAME, APP_WEB_HOST, APP_WEB_ORIGIN, SUPPORT_ADDRESS } from '../../core/appIdentity.ts';
import { LEGAL_EDITION_DATE_EN, type LegalDocument } from './legalDocument.ts';

/**
 * Each title and paragraph must begin with its number or '•', followed by a space. Section 4, for
 * example, gives the outline '4.', '4.1.', '•', '•', '4.2.', and the test expects the Russian text
 * to give the same, with eight sections in all. The bullet also makes the dialog indent the line,
 * so list items stay separate paragraphs after the clause that introduces them. Clause 8.1 depends
 * on SUPPORT_ADDRESS: when it is empty, the words about writing to it drop out and the sentence
 * goes straight on to the feedback form.
 */
export const PRIVACY_POLICY_EN: LegalDocument = {
  id: 'privacy',
  title: 'Privacy Policy',
  subtitle: `How ${APP_NAME} treats its users’ data`,
  lastUpdated: LEGAL_EDITION_DATE_EN,
  intro: `This policy describes which data the ${APP_NAME} service (${APP_WEB_ORIGIN}) collects, what it is needed for and how it is protected. It covers the web version, the mobile and desktop applications and the bots of the service.`,
  sections: [
    {
      title: '1. General provisions',
      paragraphs: [
        `1.1. The policy governs the ${APP_NAME} service available at ${APP_WEB_HOST} (the Service). The Service is provided by ${APP_MAKER} (the Operator).`,
        '1.2. By using the Service you agree to this policy. If you do not agree with it, stop using the Service.',
      ],
    },
    {
      title: '2. Information we collect',
      paragraphs: [
        '2.1. Account data:',
        '• your phone number in the international E.164 form, if you have given it;',
        '• your email address and login;',
        '• a system identifier;',
        '• the name or the organisation that you have stated.',
        '2.2. Technical data: IP address, browser, operating system, device type, session times and error logs for diagnostics.',
        '2.3. Interaction history and work data: the tasks, stock items, financial entries, documents and messages that you and the members of your workspaces enter into the Service.',
        '2.4. We do not collect personal data that the Service does not need.',
      ],
    },
    {
      title: '3. How we use information',
      paragraphs: [
        '3.1. To run the Service: to store your records, synchronise them between devices and carry out your requests to the assistant.',
        '3.2. To contact you: with service notices, confirmation codes and replies of support.',
        '3.3. To improve the Service: for this we analyse aggregated anonymised data only.',
      ],
    },
    {
      title: '4. Disclosure to third parties',
      paragraphs: [
        '4.1. We do not sell your data or pass it on to third parties, except in two cases:',
        '• the competent authorities lawfully demand it;',
        '• you have explicitly consented to it.',
        '4.2. Some functions, such as the assistant, speech recognition, emails and notifications, rely on technical contractors. They process data on the Operator’s behalf and only as far as the function needs it.',
      ],
    },
    {
      title: '5. Storage and protection',
      paragraphs: [
        '5.1. Data is stored while your account is active, and longer only if its purposes or the law require it.',
        '5.2. Data travels over encrypted channels.',
        '5.3. The data of different workspaces is kept apart: records and messages are seen only by their members, within their rights.',
        '5.4. Chat messages are stored on the servers of the Service, so that you can read them on all your devices. Do not send passwords or other secrets in chats.',
      ],
    },
    {
      title: '6. Disclaimer',
      paragraphs: [
        '6.1. The Operator takes reasonable measures of protection but is not liable for access to data that you made possible yourself, for example by passing on your password or leaving a device unattended.',
        '6.2. The Operator is not liable for the actions of members to whom you have opened your workspace.',
      ],
    },
    {
      title: '7. Changes of the policy',
      paragraphs: [
        `7.1. The Operator may change this policy. The current edition is always published at ${APP_WEB_ORIGIN}.`,
        '7.2. A new edition takes effect when it is published, unless it says otherwise.',
      ],
    },
    {
      title: '8. Contacts',
      paragraphs: [
        `8.1. Send questions about your data ${SUPPORT_ADDRESS && `to ${SUPPORT_ADDRESS} or `}through the feedback form in the application: “Profile”, “Contact support”.`,
      ],
    },
  ],
  footerNotice: `By using ${APP_NAME} you confirm that you have read this policy and accept it.`,
};
