import { useEffect, useState } from 'react';

/** The content policy lets no frame show another host, which a hosted backend is. */
export function PdfFrame({ file, name }: { file: Blob; name: string }) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const made = URL.createObjectURL(file);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return (
    address && (
      <iframe
        referrerPolicy="no-referrer"
        src={`${address}#navpanes=0&view=FitH`}
        title={name}
        className="size-full bg-white"
      />
    )
  );
}
