-- What a project needs that serves many people: limits to what one account can store or make others wait for, blocks that
-- hold for invitations and cards, and pages that skip no row. No procedure changes its name or its arguments.

-- How much a row may hold.

-- The largest rows are drawings: ten minutes of a moving pen make about 6 MB. Sync takes an error of this class for the
-- refusal of one row, and goes on with the others.
create function private.check_row_size(bytes integer) returns void
language plpgsql immutable set search_path = '' as $$
begin
  if bytes > 32000000 then
    raise exception 'row too large' using errcode = 'string_data_right_truncation';
  end if;
end $$;

-- The newer `updated_at` wins. A row that is too large is refused at once: on its way to the table it would run into the
-- time limit of a request, and that failure stops the whole of sync.
create or replace function public.sync_push(tbl text, rows jsonb) returns integer
language sql volatile set search_path = '' as $$
  select private.check_row_size(max(pg_column_size(value))) from jsonb_array_elements(rows);
  select private.sync_store(tbl, rows, null)
$$;

-- For every other way into a table. A larger row from before the limit stays: it can be read, deleted, and stamped again
-- when it wins against an older one.
create function private.limit_row() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  bytes integer := octet_length(row_to_json(new)::text);
begin
  if bytes > coalesce(octet_length(row_to_json(old)::text), 0) then
    perform private.check_row_size(bytes);
  end if;
  return null;
end $$;

do $$
declare
  tbl text;
begin
  for tbl in select name from private.sync_tables() union all values ('user_settings') loop
    -- After: only then is it known whether an insert has turned into an update.
    execute format(
      'create trigger limit_row after insert or update on public.%I for each row execute function private.limit_row()', tbl);
  end loop;
end $$;

-- The times that an account writes itself. Rows from before are not looked at: their next change replaces the time.
alter table public.social_profiles add check (length(updated_at) <= 40) not valid;
alter table public.social_snapshots add check (length(updated_at) <= 40) not valid;
alter table public.social_leaves add check (length(seen_at) <= 40) not valid;

-- Whoever deletes their card reads only their own rows.

drop index public.social_leaves_to_user_idx;
create index on public.social_leaves (to_user, seen_at);
create index on public.shared_habit_checkins (user_id);

-- Cards and blocks.

-- Two people with a block between them who still share something see a name and a face. It looks like a card that says
-- nothing about its owner.
create or replace function private.card(person uuid) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('userId', user_id, 'name', display_name, 'avatar', avatar,
    'about', case when not private.is_blocked(auth.uid(), person) then about end)
  from public.social_profiles where user_id = person
$$;

-- A card travels with its owner's memberships, which partners read again only under a new stamp.
create function private.card_changed() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  stamp text;
begin
  if exists (select from public.shared_members where user_id = new.user_id and status = 'active') then
    stamp := private.shared_stamp();
    update public.shared_members set synced_at = stamp where user_id = new.user_id and status = 'active';
  end if;
  return null;
end $$;
create trigger card_changed after update on public.social_profiles for each row
  when ((old.display_name, old.avatar) is distinct from (new.display_name, new.avatar))
  execute function private.card_changed();

-- The items that I am invited to. An invitation counts for nothing while a block stands between me and whoever sent it, or
-- whoever has taken the item over since.
create function private.open_invites(me uuid) returns text[]
language sql stable set search_path = '' as $$
  select array(
    select id from public.shared_members join public.shared_items on id = item_id
    where user_id = me and status = 'invited'
      and not private.is_blocked(me, invited_by) and not private.is_blocked(me, owner_id))
$$;

create or replace function public.social_inbox(p_since text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
  invited text[] := private.open_invites(me);
  after text := private.iso(coalesce(p_since::timestamptz, now() - interval '30 days'));
begin
  return jsonb_build_object(
    'requests', private.follow_requests(me),
    'accepted', (
      select coalesce(jsonb_agg(private.card(followee) || jsonb_build_object('at', accepted_at) order by accepted_at), '[]')
      from public.social_follows where follower = me and status = 'accepted' and accepted_at > after),
    'invites', (
      select coalesce(jsonb_agg(jsonb_build_object('itemId', id, 'kind', kind, 'title', title, 'data', data,
        'from', private.card(invited_by), 'at', member.updated_at) order by member.updated_at), '[]')
      from public.shared_members member join public.shared_items item on id = item_id
      where user_id = me and item_id = any (invited) and item.deleted_at is null),
    'joined', (
      select coalesce(jsonb_agg(private.card(theirs.user_id)
        || jsonb_build_object('itemId', theirs.item_id, 'at', theirs.joined_at) order by theirs.joined_at), '[]')
      from public.shared_members mine join public.shared_members theirs using (item_id)
      where mine.user_id = me and mine.role = 'owner' and mine.status = 'active'
        and theirs.user_id <> me and theirs.status = 'active' and theirs.joined_at > after
        and not private.is_blocked(me, theirs.user_id)),
    'leaves', (
      select coalesce(jsonb_agg(jsonb_build_object('id', id, 'from', private.card(from_user), 'kind', kind,
        'targetId', target_id, 'word', word, 'at', created_at) order by created_at), '[]')
      from public.social_leaves
      where to_user = me and seen_at is null and not private.is_blocked(me, from_user)));
end $$;

-- The lock on everything shared. Everybody waits for whoever holds it, so what a caller has sent is read and bounded before
-- it is taken. What others can change meanwhile, such as who is a member, is decided after.

-- A hosted project refuses every update and delete without a condition, inside functions too.
create or replace function private.shared_stamp() returns text
language sql volatile set search_path = '' as $$
  update private.shared_clock set last = greatest(clock_timestamp(), last + interval '1 ms')
  where true returning private.iso(last)
$$;

-- The stamp for a change of one item. A stranger to the item gets null, and no lock.
create function private.member_stamp(item text, person uuid) returns text
language sql volatile set search_path = '' as $$
  select private.shared_stamp() from public.shared_members
  where item_id = item and user_id = person and status in ('active', 'invited')
$$;

create or replace function public.shared_create(p_id text, p_kind text, p_title text, p_data jsonb) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.my_card();
  short_title text := left(p_title, 200);
  fields jsonb := coalesce(nullif(p_data, 'null'), '{}');
  stamp text;
begin
  if not coalesce(length(p_id) between 8 and 64 and p_kind in ('habit', 'goal') and p_title <> ''
    and private.valid_item_data(fields), false) then
    raise exception 'not_allowed';
  end if;
  stamp := private.shared_stamp();
  if (select count(*) from public.shared_items where owner_id = me and deleted_at is null and id <> p_id) >= 30 then
    raise exception 'limit';
  end if;
  insert into public.shared_items (id, kind, owner_id, title, data, created_at, updated_at, synced_at)
    values (p_id, p_kind, me, short_title, fields, stamp, stamp, stamp)
    on conflict do nothing;
  if (select owner_id from public.shared_items where id = p_id) <> me then
    raise exception 'not_allowed';
  end if;
  insert into public.shared_members (item_id, user_id, role, status, joined_at, updated_at, synced_at)
    values (p_id, me, 'owner', 'active', stamp, stamp, stamp)
    on conflict do nothing;
  return true;
end $$;

create or replace function public.shared_invite(p_item text, p_user text) returns text
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_user);
  stamp text := private.member_stamp(p_item, me);
  most integer;
begin
  -- Friends follow each other.
  if stamp is null or not private.is_active_owner(p_item, me)
    or person is null or person = me or private.is_blocked(me, person)
    or private.follow_status(me, person) is distinct from 'accepted'
    or private.follow_status(person, me) is distinct from 'accepted' then
    raise exception 'not_allowed';
  end if;
  select case kind when 'goal' then 8 else 4 end into most
    from public.shared_items where id = p_item and deleted_at is null;
  if (select count(*) from public.shared_members where item_id = p_item and status in ('active', 'invited'))
    >= coalesce(most, 0) then
    raise exception 'limit';
  end if;
  insert into public.shared_members as member (item_id, user_id, role, status, invited_by, updated_at, synced_at)
    values (p_item, person, 'member', 'invited', me, stamp, stamp)
    on conflict (item_id, user_id) do update
      set status = 'invited', invited_by = me, updated_at = stamp, synced_at = stamp
      where member.status in ('declined', 'left', 'removed');
  return (select status from public.shared_members where item_id = p_item and user_id = person);
end $$;

create or replace function public.shared_respond(p_item text, p_accept boolean) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.member_stamp(p_item, me);
begin
  if stamp is null or p_item <> all (private.open_invites(me)) then
    return false;
  end if;
  update public.shared_members
    set status = case when p_accept then 'active' else 'declined' end,
      joined_at = case when p_accept then stamp else joined_at end, updated_at = stamp, synced_at = stamp
    where item_id = p_item and user_id = me and status = 'invited';
  return found;
end $$;

create or replace function public.shared_leave(p_item text) returns boolean
language sql volatile security definer set search_path = '' as $$
  select case when private.is_active(p_item, private.me()) then private.leave_item(p_item, private.me()) else false end
$$;

create or replace function public.shared_remove_member(p_item text, p_user text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_user);
  stamp text := private.member_stamp(p_item, me);
begin
  if stamp is null or person = me or not private.is_active_owner(p_item, me) then
    raise exception 'not_allowed';
  end if;
  update public.shared_members set status = 'removed', updated_at = stamp, synced_at = stamp
    where item_id = p_item and user_id = person and status in ('active', 'invited');
  return found;
end $$;

create or replace function public.shared_end(p_item text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.member_stamp(p_item, me);
begin
  update public.shared_items set deleted_at = stamp, updated_at = stamp, synced_at = stamp
    where stamp is not null and id = p_item and owner_id = me and deleted_at is null;
  return found;
end $$;

-- When a change counts as made. No time could follow the last one of the year 9999, so nobody could change or delete a row
-- that carries it. The bound lies beyond every clock that is merely wrong, and it moves on: the next change can be newer.
-- A year before Christ would be written as the same year after.
create function private.change_time(sent text) returns text
language sql stable strict set search_path = '' as $$
  select private.iso(least(greatest(sent::timestamptz, 'epoch'), now() + interval '1000 years'))
$$;

do $$
declare
  tbl text;
begin
  foreach tbl in array '{items,habit_checkins,goal_phases,goal_steps}'::text[] loop
    execute format(
      'update public.%I set updated_at = private.change_time(updated_at) where updated_at <> private.change_time(updated_at)',
      'shared_' || tbl);
  end loop;
end $$;

-- Stores what members changed; answers how many rows. The newer `updated_at` wins. A row that is not allowed or not sound is
-- passed over: a refusal would make the sender drop everything that it sent with it.
create or replace function public.shared_push(p_tbl text, p_rows jsonb) returns integer
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  sound jsonb[];
  stamp text;
  sent jsonb;
  item text;
  at text;
  kept_at text;
  people jsonb;
  old jsonb;
  stored integer;
  written integer := 0;
begin
  if p_tbl is null or p_tbl not in ('items', 'habit_checkins', 'goal_phases', 'goal_steps', 'goal_activity')
    or jsonb_typeof(p_rows) is distinct from 'array' or jsonb_array_length(p_rows) > 200 then
    raise exception 'not_allowed';
  end if;
  -- A short request can be a long text: 1e100000 is a number.
  sound := array(select value from jsonb_array_elements(p_rows)
    where case when private.is_active(value ->> 'item_id', me) then octet_length(value::text) <= 16384 end);
  if cardinality(sound) = 0 then
    return 0;
  end if;
  stamp := private.shared_stamp();
  foreach sent in array sound loop
    item := sent ->> 'item_id';
    continue when not private.is_active(item, me);
    begin
      at := private.change_time(sent ->> 'updated_at');
      if p_tbl = 'items' then
        update public.shared_items
          set title = left(sent ->> 'title', 200), data = coalesce(nullif(sent -> 'data', 'null'), data),
            updated_at = at, synced_at = stamp
          where id = item and deleted_at is null and updated_at < at;
      elsif p_tbl = 'habit_checkins' then
        insert into public.shared_habit_checkins as checkin
          values (item, me, sent ->> 'day', sent ->> 'kind', at,
            private.iso((sent ->> 'deleted_at')::timestamptz), stamp)
          on conflict (item_id, user_id, day) do update
            set kind = excluded.kind, updated_at = at, deleted_at = excluded.deleted_at, synced_at = stamp
            where checkin.updated_at < at;
      elsif p_tbl = 'goal_activity' then
        insert into public.shared_goal_activity
          values (sent ->> 'id', item, me, left(sent ->> 'type', 40),
            -- Thousands of brackets within each other would stop every program that reads the line.
            case when jsonb_typeof(sent -> 'payload') = 'object' and not jsonb_path_exists(sent -> 'payload', 'strict $.**{20}')
              then sent -> 'payload' else '{}' end,
            sent ->> 'created_at', stamp)
          on conflict do nothing;
      else
        kept_at := at;
        if p_tbl = 'goal_steps' then
          people := jsonb_build_object(
            'done_by', case when sent ->> 'done' = '1' then
              case when private.is_active(item, private.person(sent ->> 'done_by'))
                -- The tick of somebody who has left stays theirs.
                or exists (select from public.shared_goal_steps
                  where id = sent ->> 'id' and item_id = item and done_by = private.person(sent ->> 'done_by'))
              then sent ->> 'done_by' else me::text end
            end,
            'assignee_id', case when private.is_active(item, private.person(sent ->> 'assignee_id'))
              then sent ->> 'assignee_id' end);
          -- Newer than what was sent, so that the sender takes back what only members may be.
          if jsonb_strip_nulls(people) <> jsonb_strip_nulls(
            jsonb_build_object('done_by', sent -> 'done_by', 'assignee_id', sent -> 'assignee_id')) then
            kept_at := private.just_after(at);
          end if;
          sent := sent || people;
        end if;
        -- An older row goes; one that stays, being newer or of another item, keeps its place against the new one.
        old := null;
        execute format(
          'delete from public.%I t where id = $1 and item_id = $2 and updated_at < $3 returning to_jsonb(t)',
          'shared_' || p_tbl) into old using sent ->> 'id', item, at;
        execute format(
          'insert into public.%1$I select * from jsonb_populate_record(null::public.%1$I, $1) on conflict do nothing',
          'shared_' || p_tbl)
          using coalesce(old, '{}') || sent || jsonb_build_object(
            'updated_at', kept_at, 'updated_by', me, 'deleted_at', null, 'synced_at', stamp);
      end if;
      get diagnostics stored = row_count;
      written := written + stored;
    exception when data_exception or integrity_constraint_violation then
      null;
    end;
  end loop;
  return written;
end $$;

-- A row that was changed later than `p_at` stays.
create or replace function public.shared_delete(p_tbl text, p_ids jsonb, p_at text) returns integer
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  at text := private.change_time(p_at);
  mine text[];
  deleted integer;
begin
  if p_tbl is null or p_tbl not in ('goal_phases', 'goal_steps')
    or jsonb_typeof(p_ids) is distinct from 'array' or jsonb_array_length(p_ids) > 200 then
    raise exception 'not_allowed';
  end if;
  execute format(
    'select array_agg(id) from public.%I
     where id = any (array(select jsonb_array_elements_text($1))) and private.is_active(item_id, $2)',
    'shared_' || p_tbl) into mine using p_ids, me;
  if mine is null then
    return 0;
  end if;
  execute format(
    'update public.%I set deleted_at = $1, updated_at = $1, updated_by = $2, synced_at = $3
     where id = any ($4) and private.is_active(item_id, $2) and updated_at < $1',
    'shared_' || p_tbl) using at, me, private.shared_stamp(), mine;
  get diagnostics deleted = row_count;
  return deleted;
end $$;

-- Pages.

-- The rows stored after each list's cursor, oldest first. With `p_item` the newest rows of that one item, for somebody who
-- has just joined it. The rows of one call share a stamp, and the next cursor is the last stamp: so a page goes on beyond
-- `p_lim` to the last row of that stamp.
create or replace function public.shared_pull(p_since jsonb, p_lim integer, p_item text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
  active text[] := array(select item_id from public.shared_members where user_id = me and status = 'active');
  invited text[] := private.open_invites(me);
  answer jsonb := '{}';
  list text;
  found_rows jsonb;
begin
  if p_item is not null then
    if p_item <> all (active) then
      return '{}';
    end if;
    active := array[p_item];
    invited := '{}';
  end if;
  foreach list in array '{items,members,habit_checkins,goal_phases,goal_steps,goal_activity}'::text[] loop
    execute format(
      'select coalesce(jsonb_agg(item order by stamp), ''[]'') from (
         select to_jsonb(t) %s as item, synced_at as stamp from public.%I t
         where %s and synced_at > $4
         order by case when $5 then synced_at end, synced_at desc fetch first ($6) rows with ties
       ) page',
      case list when 'members' then '|| jsonb_build_object(''card'', private.card(user_id))' else '' end,
      'shared_' || list,
      case list
        when 'items' then 'id = any ($1 || $2)'
        -- My own membership whatever it is, so that I learn of a removal.
        when 'members' then '(item_id = any ($1) or $5 and user_id = $3)'
        else 'item_id = any ($1)'
      end)
      into found_rows
      using active, invited, me, case when p_item is null then coalesce(p_since ->> list, '') else '' end,
        p_item is null, least(greatest(coalesce(nullif(p_lim, 0), 500), 1), 1000);
    answer := answer || jsonb_build_object(list, found_rows);
  end loop;
  return answer;
end $$;

revoke execute on all functions in schema private from public;
grant execute on function private.check_row_size(integer) to authenticated;
