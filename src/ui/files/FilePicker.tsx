import { type ReactNode, useRef } from 'react';

interface FilePickerProps {
  /** Gets at least one file. */
  onFiles: (files: File[]) => void;
  accept?: string;
  multiple?: boolean;
  /** A phone opens this camera instead of its album. */
  capture?: 'environment' | 'user';
  /** The name of the hidden field. */
  label?: string;
  /** The control that opens the system's chooser. A control in a menu needs its picker outside the menu, which closes. */
  children: (open: () => void) => ReactNode;
}

export function FilePicker({ onFiles, label, children, ...choice }: FilePickerProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <input
        {...choice}
        ref={input}
        type="file"
        hidden
        aria-label={label}
        onChange={(event) => {
          const files = [...(event.target.files ?? [])];
          // Otherwise choosing the same file again fires no event.
          event.target.value = '';
          if (files.length > 0) onFiles(files);
        }}
      />
      {children(() => input.current?.click())}
    </>
  );
}
