import type { ReactElement } from 'react';
import { ControlsSection } from './ControlsSection.tsx';
import { ConfirmSection, ModalSection, SheetSection, ToastsSection } from './DialogsSection.tsx';

export const SECTIONS: Record<string, () => ReactElement> = {
  controls: () => <ControlsSection />,
  modal: () => <ModalSection />,
  confirm: () => <ConfirmSection />,
  sheet: () => <SheetSection />,
  toasts: () => <ToastsSection />,
};
