/** Why a form was not taken; nothing while there is no text. */
export function ErrorLine({ text }: { text: string | undefined }) {
  if (!text) return null;
  return (
    <p role="alert" className="whitespace-pre-line text-danger text-small wrap-anywhere">
      {text}
    </p>
  );
}
