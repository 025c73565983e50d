/** Every transaction below it has ended, so a later read of the log needs none of them. */
export const oldestRunningSql = 'pg_snapshot_xmin(pg_current_snapshot())::text::float8'
/** What the present era adds to the number of a transaction, to make it a position. */
const leadSql = `(select e.position - e.since::text::float8 from document_eras e order by e.position desc limit 1)`
/**
 * A row of `document_eras` ties a position to a transaction number, and the difference is added to
 * the current one. With position 5000 and since 1200 the lead is 3800, so while transaction 1250
 * is the oldest running one, the position is 5050. The era with the highest position decides.
 * Without any row in `document_eras` the subselect is null, and so is the sum. The cast goes
 * through text because `xid8` has no direct cast to `float8`, which holds whole numbers exactly up
 * to 2^53. The sum has no brackets of its own, so a stronger operator around it would catch only
 * one part.
 */
export const positionSql = `${oldestRunningSql} + ${leadSql}`

/** Planning anew among all the partial indexes costs more than these statements do, and only one plan is right. */
const byIndex = `set plan_cache_mode = force_generic_plan set enable_seqscan = off
  set enable_hashjoin = off set enable_mergejoin = off set jit = off`

/**
 * The first of the two keys of each advisory lock; the second is the slot, from 0 to 4095. Such
 * locks hold throughout one database and conflict only when both keys agree, so all writers have
 * to use the same number. One that took its locks under another would no longer wait for the rest,
 * and the version checks in `write_documents` rest on that waiting.
 */
const lockSpace = 7_002

/**
 * These statements can run again on a database that has them, but `if not exists` leaves an old
 * table as it is: a new column needs a statement of its own. `read_log` also returns changes at or
 * above `upto`: with 105 running and 107 committed, `upto` is 105, and a next read from there
 * brings 107 again unless `known` names it. `write_documents` must stay volatile, so that under
 * read committed its checks see what earlier lock holders committed. A `seen` of 0 means that no
 * document exists, and null skips the check. Deletions come last, because the log first copies the
 * old keys.
 */
export const tablesSql = `
create sequence if not exists document_versions;

create table if not exists documents (
  collection text collate "C" not null,
  id text collate "C" not null,
  version bigint not null,
  keys jsonb not null,
  data text not null,
  marks text,
  primary key (collection, id)
) with (fillfactor = 80);

-- The log. Its keys are those before the change, null when the document was created.
create table if not exists changes (
  xid xid8 not null default pg_current_xact_id(),
  collection text collate "C" not null,
  id text collate "C" not null,
  version bigint not null,
  keys jsonb,
  at timestamptz not null default now()
);
create index if not exists changes_by_xid on changes (xid);
create index if not exists changes_by_collection on changes (collection, xid);

-- What became of each write with an id: it happened, or was refused with this code.
create table if not exists answers (
  uid text collate "C" not null,
  id text collate "C" not null,
  xid xid8 not null default pg_current_xact_id(),
  version bigint not null,
  code text,
  at timestamptz not null default now(),
  primary key (uid, id)
);

-- One row a start of a server (see eras.ts): the position at which it began, what was the oldest running transaction
-- then, and its own.
create table if not exists document_eras (
  position float8 primary key,
  since xid8 not null,
  began xid8 not null default pg_current_xact_id(),
  origin text not null
);
drop table if exists document_life;

create table if not exists document_layouts (pattern text primary key, keys text not null);

create or replace function read_documents(collections text[], ids text[])
returns table (collection text, id text, version float8, keys jsonb, data text, marks text)
language plpgsql stable ${byIndex} as $$
begin
  return query select d.collection, d.id, d.version::float8, d.keys, d.data, d.marks
    from unnest(collections, ids) as w(collection, id)
    cross join lateral (select * from documents o where o.collection = w.collection and o.id = w.id limit 1) d;
end $$;

-- Always at least one row, for the position. Log, documents and position come from one snapshot.
drop function if exists read_changes(xid8, xid8[]);
create or replace function read_log(since xid8, known xid8[])
returns table (upto float8, lead float8, xid float8, collection text, id text, version float8, old_keys jsonb,
  now_version float8, keys jsonb, data text, marks text)
language plpgsql stable ${byIndex} as $$
begin
  return query select s.upto, s.lead, c.xid::text::float8, c.collection, c.id, c.version::float8, c.keys,
      d.version::float8, d.keys, d.data, d.marks
    from (select ${oldestRunningSql} as upto, ${leadSql} as lead) s
    left join (select * from changes l where l.xid >= since and l.xid not in (select unnest(known))) c on true
    left join lateral (select * from documents o where o.collection = c.collection and o.id = c.id limit 1) d on true;
end $$;

-- 4,096 slots bound the number of locks; taking them in order keeps writers from blocking each other for good.
create or replace function lock_documents(collections text[], ids text[], writes boolean[]) returns void
language plpgsql ${byIndex} as $$
begin
  perform case when s.is_written then pg_advisory_xact_lock(${lockSpace}, s.slot)
      else pg_advisory_xact_lock_shared(${lockSpace}, s.slot) end
    from (select hashtext(w.collection || '/' || w.id) & 4095 as slot, bool_or(w.is_written) as is_written
      from unnest(collections, ids, writes) as w(collection, id, is_written) group by 1 order by 1) s;
end $$;

-- Carries out numbered plans, of which none writes what another touches. A plan is left out, and named in "stale",
-- when a document is no longer at the version it has seen or when its id has been answered already.
create or replace function write_documents(
  plans int[], collections text[], ids text[], seen bigint[], writes boolean[],
  new_keys text[], new_data text[], new_marks text[],
  answer_plans int[], answer_uids text[], answer_ids text[], answer_codes text[],
  out stale int[], out new_version float8, out new_xid float8)
language plpgsql ${byIndex} as $$
declare next_version bigint;
begin
  perform lock_documents(collections, ids, writes);
  -- Drawn under the locks, so that the versions of a document only grow.
  next_version := nextval('document_versions');
  stale := array(select distinct w.plan from unnest(plans, collections, ids, seen) as w(plan, collection, id, version)
    where w.version <> coalesce((select o.version from documents o where o.collection = w.collection and o.id = w.id), 0));

  if cardinality(answer_plans) > 0 then
    with wanted as (
      select * from unnest(answer_plans, answer_uids, answer_ids, answer_codes) as a(plan, uid, id, code)
      where a.plan <> all(stale)
    ), taken as (
      insert into answers (uid, id, version, code) select uid, id, next_version, code from wanted order by uid, id
      on conflict do nothing returning uid, id
    )
    select stale || array(select plan from wanted where (uid, id) not in (select uid, id from taken)) into stale;
  end if;

  if true = any(writes) then
    with written as (
      select * from unnest(plans, collections, ids, writes, new_keys, new_data, new_marks)
        as w(plan, collection, id, is_written, keys, data, marks)
      where w.is_written and w.plan <> all(stale)
    ), logged as (
      insert into changes (collection, id, version, keys)
      select w.collection, w.id, next_version,
        (select o.keys from documents o where o.collection = w.collection and o.id = w.id) from written w
    )
    insert into documents (collection, id, version, keys, data, marks)
    select collection, id, next_version, keys::jsonb, data, marks from written where data is not null
    on conflict (collection, id) do update
      set version = excluded.version, keys = excluded.keys, data = excluded.data, marks = excluded.marks;
  end if;

  for n in 1 .. cardinality(ids) loop
    if writes[n] and new_data[n] is null and plans[n] <> all(stale) then
      delete from documents where collection = collections[n] and id = ids[n];
    end if;
  end loop;

  new_version := next_version;
  new_xid := pg_current_xact_id_if_assigned()::text::float8;
end $$;
`
