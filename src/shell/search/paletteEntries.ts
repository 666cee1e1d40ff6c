/*
 * Brings found records and fixed commands to one row shape, so that the panel can draw, select and
 * open them alike. The texts of a command are translated here, while a record keeps the title it
 * was found with.
 */
import BarcodeIcon from 'lucide-react/icons/barcode';
import ChartPie from 'lucide-react/icons/chart-pie';
import FileText from 'lucide-react/icons/file-text';
import ListTodo from 'lucide-react/icons/list-todo';
import Package from 'lucide-react/icons/package';
import PackagePlus from 'lucide-react/icons/package-plus';
import Plus from 'lucide-react/icons/plus';
import ScanText from 'lucide-react/icons/scan-text';
import Sparkle from 'lucide-react/icons/sparkle';
import UserRound from 'lucide-react/icons/user-round';
import Wallet from 'lucide-react/icons/wallet';
import type { ComponentType } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import type { NavigationRequest } from '../../core/navigation/views.ts';
import type { PaletteCommand } from './paletteCommands.ts';
import { describeResult, RESULT_KINDS, type SearchResult } from './searchWorkspace.ts';

type Icon = ComponentType<{ size?: number }>;

/**
 * The type asks for an icon for each kind of record, so a new kind does not compile until it has
 * one.
 */
const RESULT_ICONS: Readonly<Record<SearchResult['kind'], Icon>> = {
  task: ListTodo,
  resource: Package,
  account: Wallet,
  document: FileText,
};
/**
 * The keys are plain strings, so the compiler does not notice a command whose id is absent here,
 * and its row would have no icon component to draw.
 */
const COMMAND_ICONS: Readonly<Record<string, Icon>> = {
  'nav-tasks': ListTodo,
  'nav-resources': Package,
  'nav-chat': Sparkle,
  'nav-documents': FileText,
  'nav-analytics': ChartPie,
  'nav-profile': UserRound,
  'act-new-task': Plus,
  'act-new-asset': PackagePlus,
  'act-scan-label': BarcodeIcon,
  'act-ocr': ScanText,
};

/** A row of the palette: a record that was found, or a command. */
export interface PaletteEntry {
  /**
   * Becomes part of the row's element id, so a record and a command must not share one.
   */
  id: string;
  icon: Icon;
  title: string;
  subtitle: string;
  /**
   * Leads to the section for that kind of record, not to the single record.
   */
  place: NavigationRequest;
}

export function entryOfResult(result: SearchResult): PaletteEntry {
  const { kind, id, title } = result;
  return { id, icon: RESULT_ICONS[kind], title, subtitle: describeResult(result), place: RESULT_KINDS[kind].place };
}

export function entryOfCommand({ id, title, subtitle, view }: PaletteCommand): PaletteEntry {
  return { id, icon: COMMAND_ICONS[id], title: tx(title), subtitle: tx(subtitle), place: view };
}
