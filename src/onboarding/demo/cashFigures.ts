/*
 * Computes the sample cash figures. Each operation returns a new object and leaves its argument
 * unchanged, so calls can be chained.
 */
import { DEMO_CASH_TOTAL, DEMO_EXPENSE, DEMO_INCOME } from './demoContent.ts';

/** Whole roubles; they are converted only to be shown. */
export interface CashFigures {
  cash: number;
  account: number;
  income: number;
  expense: number;
}

const RECEIPT = 18_000;
const PAYMENT = 4_500;
const TRANSFER = 5_000;

/**
 * 248,000 splits into 94,240 in cash and 153,760 on the account; rounding keeps both whole.
 */
export const FIRST_FIGURES: CashFigures = {
  cash: Math.round(DEMO_CASH_TOTAL * 0.38),
  account: Math.round(DEMO_CASH_TOTAL * 0.62),
  income: DEMO_INCOME,
  expense: DEMO_EXPENSE,
};

export function receive(figures: CashFigures): CashFigures {
  return { ...figures, cash: figures.cash + RECEIPT, income: figures.income + RECEIPT };
}

export function spend(figures: CashFigures): CashFigures {
  // Cash stops at 0, but the expense grows by the full payment.
  return { ...figures, cash: Math.max(0, figures.cash - PAYMENT), expense: figures.expense + PAYMENT };
}

export function transfer(figures: CashFigures): CashFigures {
  // With 4,240 in the till, 4,240 moves instead of 5,000, so cash plus account stays the same.
  const amount = Math.min(TRANSFER, figures.cash);
  return { ...figures, cash: figures.cash - amount, account: figures.account + amount };
}
