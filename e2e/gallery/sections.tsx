/*
 * Maps the name in the address to the section to draw; `main.tsx` looks up one entry or lists all
 * keys as links, in the order written here.
 */
import type { ReactElement } from 'react';
import { DrawerSection } from './CardsSection.tsx';
import { ChatSection } from './ChatSection.tsx';
import { ControlsSection } from './ControlsSection.tsx';
import { ConfirmSection, ModalSection, SheetSection, ToastsSection } from './DialogsSection.tsx';
import { PhotoSection, TextFileSection, UnreadableFileSection } from './MediaSection.tsx';
import { ListSection, MenusSection } from './PiecesSection.tsx';
import { StickersSection } from './StickersSection.tsx';

/**
 * The values are functions, so an element is created only for the chosen section. The type
 * promises a value for any string, so the caller must still check for undefined.
 */
export const SECTIONS: Record<string, () => ReactElement> = {
  controls: () => <ControlsSection />,
  list: () => <ListSection />,
  menus: () => <MenusSection />,
  chat: () => <ChatSection />,
  drawer: () => <DrawerSection />,
  modal: () => <ModalSection />,
  confirm: () => <ConfirmSection />,
  sheet: () => <SheetSection />,
  photo: () => <PhotoSection />,
  textFile: () => <TextFileSection />,
  unreadableFile: () => <UnreadableFileSection />,
  stickers: () => <StickersSection />,
  toasts: () => <ToastsSection />,
};
