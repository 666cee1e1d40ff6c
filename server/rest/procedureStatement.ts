/*
 * Turns the call of a procedure into a single SQL statement that answers body and rows.
 * callProcedure picks the procedure by its name and the sent keys, then answerOf wraps the call to
 * suit what that procedure answers. The procedure is returned too, as procedureReply needs its
 * kind of answer.
 */
import type { Statement } from '../database/types.ts';
import { type Catalogue, findProcedure, type Procedure } from './catalogue.ts';
import type { SentRows } from './sentRows.ts';
import { quote, Values } from './statement.ts';
import { MAX_ROWS } from './tableRequest.ts';
import { fitsIfLong, rowsAnswer } from './tableStatements.ts';

export interface ProcedureCall {
  procedure: Procedure;
  statement: Statement;
}

export function callProcedure(catalogue: Catalogue, name: string, sent: SentRows, single: boolean): ProcedureCall {
  const procedure = findProcedure(catalogue, name, sent.keys);
  const values = new Values();
  // Arguments that were not sent stay out of the call, so that PostgreSQL fills in their defaults;
  // a null that was sent is passed on.
  const given = procedure.arguments.filter((argument) => sent.keys.includes(argument.name));
  const passed = given.map(({ name }) => `${quote(name)} => sent.${quote(name)}`).join(', ');
  const types = given.map(({ name, type }) => `${quote(name)} ${type}`).join(', ');
  const call = `public.${quote(procedure.name)}(${passed})`;
  // The whole JSON is one bound value, unpacked into columns of the declared types. The call must
  // come after it, for a function in a from clause sees only the items before it.
  const from = given.length > 0 ? `json_to_record(${values.bind(sent.json)}::json) as sent (${types}), ${call}` : call;
  return { procedure, statement: { sql: answerOf(procedure, from, single), values: values.list } };
}

function answerOf({ answers, many }: Procedure, from: string, single: boolean): string {
  if (answers === 'nothing') return `select null as body, 1 as rows from ${from} as answer`;
  // A row answers under its own column names, a value under the one given here.
  const result = answers === 'row' ? 'answer' : 'answer.value';
  const called = `${from} as answer${answers === 'row' ? '' : ' (value)'}`;
  if (!many) {
    const fits = `rest.fits_alone(pg_column_size(${result}))`;
    return `select to_json(${result})::text as body, 1 as rows from ${called} where ${fits}`;
  }
  // Stored rows may come packed, so only their text tells their size.
  const fits = fitsIfLong(`octet_length(${result}::text)`);
  return `with answer as (select answer.* from ${called} limit ${MAX_ROWS}) select ${rowsAnswer(result, single, fits)} from answer`;
}
