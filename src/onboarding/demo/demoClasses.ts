/*
 * Builds the class string of a sample chip, adding the active style when it is chosen.
 */
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../ui/layout/surfaceClasses.ts';

export const chipClass = (isChosen: boolean): string => mergeClassNames(CHIP_CLASS, isChosen && CHIP_ACTIVE_CLASS);
