/** Google's letter in the colour of the text around it. */
export function GoogleMark() {
  // The four parts share the text's colour and differ only in opacity, from 0.35 to full, which
  // keeps them apart without colours of their own. It is hidden from screen readers, as the
  // button's words name it.
  return (
    <svg width="18" height="18" viewBox="0 0 18 18" fill="currentColor" aria-hidden>
      <path
        opacity="0.35"
        d="M9 3.58c1.32 0 2.51.45 3.44 1.35l2.58-2.59A8.65 8.65 0 0 0 9 0 9 9 0 0 0 .96 4.96l3 2.33C4.68 5.16 6.66 3.58 9 3.58Z"
      />
      <path opacity="0.55" d="M3.96 10.71a5.4 5.4 0 0 1 0-3.42l-3-2.33a9 9 0 0 0 0 8.08l3-2.33Z" />
      <path
        opacity="0.75"
        d="M9 18c2.43 0 4.47-.8 5.96-2.18l-2.91-2.26c-.81.54-1.84.86-3.05.86-2.34 0-4.33-1.58-5.04-3.71l-3 2.33A9 9 0 0 0 9 18Z"
      />
      <path d="M17.64 9.2c0-.63-.06-1.25-.16-1.84H9v3.49h4.84a4.14 4.14 0 0 1-1.79 2.71l2.91 2.26c1.7-1.57 2.68-3.87 2.68-6.62Z" />
    </svg>
  );
}
