import { quote } from '../rest/statement.ts';

export interface ReadableTable {
  /** Quoted, for statements. */
  name: string;
  table: string;
  key: string[];
  /** The table's rules for reading as one condition, for a signed-in user. */
  rules: string;
}

/**
 * Makes the function that asks a table's access rules for all readers of some changes in one call. Each table has its
 * own, because only static statements keep their plans, and planning the rules takes far longer than applying them.
 *
 * It takes the changed rows and, for each reader, the claims and the places in that list (from 1), apart as `written`
 * and `deleted`. It answers the written rows by place, and for each reader the places that they may see. It is stable so
 * that rows and rights are of the same moment: a row that moves to another space is never shown to the wrong one.
 *
 * A deleted row can't be selected any more, so the rules are applied to what the trigger has kept of it.
 */
export function readingFunction(functionName: string, { name, table, key, rules }: ReadableTable): string {
  const hasKey = key.map((column) => `t.${quote(column)} = (v_rows[v_place]).${quote(column)}`).join(' and ');
  return `
    create or replace function ${functionName}(p_rows jsonb, p_readers jsonb) returns json
    language plpgsql stable
    -- A plan made while the table was nearly empty must still be good when it has grown.
    set plan_cache_mode = force_generic_plan set enable_seqscan = off set jit = off as $reading$
    declare
      v_rows constant ${name}[] := array(select r from jsonb_populate_recordset(null::${name}, p_rows) as r);
      v_records json;
      v_reader record;
      v_places integer[];
      v_seen jsonb[] := '{}';
    begin
      select json_object_agg(v_place, (select to_json(t) from ${name} as t where ${hasKey})) into v_records
      from generate_subscripts(v_rows, 1) as v_place;

      for v_reader in
        select * from jsonb_to_recordset(p_readers) as (claims jsonb, written integer[], deleted integer[])
      loop
        begin
          perform set_config('request.jwt.claims', v_reader.claims::text, true),
            set_config('role', v_reader.claims ->> 'role', true);
          -- The offset keeps it a look-up key by key, where a join might go through all that the reader may see.
          v_places := array(
            select v_place from unnest(v_reader.written) as v_place
            where exists (select from ${name} as t where ${hasKey} offset 0)
          );
          if v_reader.deleted <> '{}' and current_user = 'service_role' then
            v_places := v_places || v_reader.deleted;
          elsif v_reader.deleted <> '{}' and current_user = 'authenticated' then
            v_places := v_places || array(
              select v_place from unnest(v_reader.deleted) as v_place
              where exists (select from (select (v_rows[v_place]).*) as ${quote(table)} where ${rules})
            );
          end if;
        exception when others then
          -- A rule that fails for one reader refuses that reader alone.
          if sqlstate <> '42501' then raise warning 'Access rules of %: %', pg_typeof(v_rows), sqlerrm; end if;
          v_places := '{}';
        end;
        v_seen := v_seen || to_jsonb(v_places);
      end loop;
      perform set_config('role', 'none', true);
      return json_build_object('records', v_records, 'seen', v_seen);
    end
    $reading$;
    revoke execute on function ${functionName} from public;`;
}
