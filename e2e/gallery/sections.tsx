import type { ReactElement } from 'react';
import { DrawerSection } from './CardsSection.tsx';
import { ChatSection } from './ChatSection.tsx';
import { ControlsSection } from './ControlsSection.tsx';
import { ConfirmSection, ModalSection, SheetSection, ToastsSection } from './DialogsSection.tsx';
import { ListSection, MenusSection } from './PiecesSection.tsx';
import { StickersSection } from './StickersSection.tsx';

export const SECTIONS: Record<string, () => ReactElement> = {
  controls: () => <ControlsSection />,
  list: () => <ListSection />,
  menus: () => <MenusSection />,
  chat: () => <ChatSection />,
  drawer: () => <DrawerSection />,
  modal: () => <ModalSection />,
  confirm: () => <ConfirmSection />,
  sheet: () => <SheetSection />,
  stickers: () => <StickersSection />,
  toasts: () => <ToastsSection />,
};
