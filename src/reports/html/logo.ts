/** The brand mark as it stands in documents: flat, so that every format can draw it. */
export function logoSvg(size = 26): string {
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 64 64" fill="none" style="flex-shrink:0">` +
    '<polygon points="10,6 34,6 22,32" fill="#0c7a72"/>' +
    '<polygon points="10,6 22,32 10,58" fill="#1f5752"/>' +
    '<polygon points="34,6 56,32 22,32" fill="#2f9a8f"/>' +
    '<polygon points="22,32 56,32 34,58" fill="#1b6b62"/>' +
    '<polygon points="22,32 34,58 10,58" fill="#0c7a72"/>' +
    '<polygon points="28,22 42,32 28,42" fill="#7fc7a4"/>' +
    '<polygon points="28,22 34,26.3 28,32" fill="#f4fbf9"/>' +
    '</svg>'
  );
}
