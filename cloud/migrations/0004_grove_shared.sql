-- Habit buddies and shared goals: who belongs to an item, and the rows that its members keep together.

-- The time of a change, later than any before. Whoever takes it holds the lock on everything shared until the change is
-- committed: limits and hand-overs see no half of another change, and a reader that has seen one time never misses an
-- earlier one.
create function private.shared_stamp() returns text
language sql volatile set search_path = '' as $$
  update private.shared_clock set last = greatest(clock_timestamp(), last + interval '1 ms') returning private.iso(last)
$$;

create function private.is_active(item text, person uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.shared_members where item_id = item and user_id = person and status = 'active')
$$;

create function private.is_active_owner(item text, person uuid) returns boolean
language sql stable set search_path = '' as $$
  select private.is_active(item, person)
    and exists (select from public.shared_members where item_id = item and user_id = person and role = 'owner')
$$;

create function public.shared_create(p_id text, p_kind text, p_title text, p_data jsonb) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.my_card();
  stamp text := private.shared_stamp();
  fields jsonb := coalesce(nullif(p_data, 'null'), '{}');
begin
  if not coalesce(length(p_id) between 8 and 64 and p_kind in ('habit', 'goal') and p_title <> ''
    and private.valid_item_data(fields), false) then
    raise exception 'not_allowed';
  end if;
  if (select count(*) from public.shared_items where owner_id = me and deleted_at is null and id <> p_id) >= 30 then
    raise exception 'limit';
  end if;
  insert into public.shared_items (id, kind, owner_id, title, data, created_at, updated_at, synced_at)
    values (p_id, p_kind, me, left(p_title, 200), fields, stamp, stamp, stamp)
    on conflict do nothing;
  if (select owner_id from public.shared_items where id = p_id) <> me then
    raise exception 'not_allowed';
  end if;
  insert into public.shared_members (item_id, user_id, role, status, joined_at, updated_at, synced_at)
    values (p_id, me, 'owner', 'active', stamp, stamp, stamp)
    on conflict do nothing;
  return true;
end $$;

create function public.shared_invite(p_item text, p_user text) returns text
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.shared_stamp();
  person uuid := private.person(p_user);
  most integer;
begin
  -- Friends follow each other.
  if not private.is_active_owner(p_item, me) or person is null or person = me or private.is_blocked(me, person)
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

create function public.shared_respond(p_item text, p_accept boolean) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.shared_stamp();
begin
  update public.shared_members
    set status = case when p_accept then 'active' else 'declined' end,
      joined_at = case when p_accept then stamp else joined_at end, updated_at = stamp, synced_at = stamp
    where item_id = p_item and user_id = me and status = 'invited';
  return found;
end $$;

-- An owner who leaves hands the item to the member who joined first; the last one out ends it.
create function private.leave_item(item text, person uuid) returns boolean
language plpgsql volatile set search_path = '' as $$
declare
  stamp text := private.shared_stamp();
  leaver_role text;
  heir uuid;
begin
  update public.shared_members set status = 'left', updated_at = stamp, synced_at = stamp
    where item_id = item and user_id = person and status = 'active' returning role into leaver_role;
  if leaver_role is null then
    return false;
  end if;
  if leaver_role = 'owner' then
    select user_id into heir from public.shared_members
      where item_id = item and status = 'active' order by joined_at, user_id limit 1;
    if heir is null then
      update public.shared_items set deleted_at = stamp, updated_at = stamp, synced_at = stamp
        where id = item and deleted_at is null;
    else
      update public.shared_members set role = case user_id when heir then 'owner' else 'member' end, synced_at = stamp
        where item_id = item and user_id in (heir, person);
      update public.shared_items set owner_id = heir, updated_at = stamp, synced_at = stamp where id = item;
    end if;
  end if;
  return true;
end $$;

create function public.shared_leave(p_item text) returns boolean
language sql volatile security definer set search_path = '' as $$ select private.leave_item(p_item, private.me()) $$;

create function public.shared_remove_member(p_item text, p_user text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.shared_stamp();
  person uuid := private.person(p_user);
begin
  if person = me or not private.is_active_owner(p_item, me) then
    raise exception 'not_allowed';
  end if;
  update public.shared_members set status = 'removed', updated_at = stamp, synced_at = stamp
    where item_id = p_item and user_id = person and status in ('active', 'invited');
  return found;
end $$;

create function public.shared_end(p_item text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.shared_stamp();
begin
  update public.shared_items set deleted_at = stamp, updated_at = stamp, synced_at = stamp
    where id = p_item and owner_id = me and deleted_at is null;
  return found;
end $$;

-- The rows stored after each list's cursor, oldest first. With `p_item` the newest rows of that one item, for somebody who
-- has just joined it.
create function public.shared_pull(p_since jsonb, p_lim integer, p_item text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
  active text[] := array(select item_id from public.shared_members where user_id = me and status = 'active');
  invited text[] := array(select item_id from public.shared_members where user_id = me and status = 'invited');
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
         order by case when $5 then synced_at end, synced_at desc limit $6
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

-- Stores what members changed; answers how many rows. The newer `updated_at` wins. A row that is not allowed or not sound is
-- passed over: a refusal would make the sender drop everything that it sent with it.
create function public.shared_push(p_tbl text, p_rows jsonb) returns integer
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.shared_stamp();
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
  for sent in select value from jsonb_array_elements(p_rows) loop
    item := sent ->> 'item_id';
    continue when not private.is_active(item, me) or octet_length(sent::text) > 16384;
    begin
      at := private.iso((sent ->> 'updated_at')::timestamptz);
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
            case jsonb_typeof(sent -> 'payload') when 'object' then sent -> 'payload' else '{}' end,
            sent ->> 'created_at', stamp)
          on conflict do nothing;
      else
        kept_at := at;
        if p_tbl = 'goal_steps' then
          people := jsonb_build_object(
            'done_by', case when sent ->> 'done' = '1' then
              case when private.is_active(item, private.person(sent ->> 'done_by')) then sent ->> 'done_by' else me::text end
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
create function public.shared_delete(p_tbl text, p_ids jsonb, p_at text) returns integer
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  stamp text := private.shared_stamp();
  at text := private.iso(p_at::timestamptz);
  deleted integer;
begin
  if p_tbl is null or p_tbl not in ('goal_phases', 'goal_steps') then
    raise exception 'not_allowed';
  end if;
  execute format(
    'update public.%I set deleted_at = $1, updated_at = $1, updated_by = $2, synced_at = $3
     where id = any (array(select jsonb_array_elements_text($4))) and private.is_active(item_id, $2) and updated_at < $1',
    'shared_' || p_tbl) using at, me, stamp, p_ids;
  get diagnostics deleted = row_count;
  return deleted;
end $$;

-- With a card goes everything that others see of a person, also when the whole account is deleted.
create function private.leave_grove() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.leave_item(item_id, old.user_id)
    from public.shared_members where user_id = old.user_id and status = 'active';
  -- Partners still see who left.
  delete from public.shared_members where user_id = old.user_id and status <> 'left';
  delete from public.shared_habit_checkins where user_id = old.user_id;
  return old;
end $$;
create trigger leave_grove before delete on public.social_profiles
  for each row execute function private.leave_grove();

create function public.social_forget_me() returns boolean
language plpgsql volatile security definer set search_path = '' as $$
begin
  delete from public.social_blocks where blocker = private.me();
  delete from public.social_profiles where user_id = private.me();
  return true;
end $$;

do $$
declare
  f regprocedure;
begin
  for f in select oid from pg_catalog.pg_proc
    where pronamespace = 'public'::regnamespace and proname ~ '^(social|shared)_'
  loop
    execute format('revoke execute on function %s from public, anon; grant execute on function %1$s to authenticated', f);
  end loop;
  -- The checks of a table run with the rights of whoever writes it; everything else is reached through the procedures.
  revoke execute on all functions in schema private from public, authenticated;
  for f in select oid from pg_catalog.pg_proc where pronamespace = 'private'::regnamespace and proname in (
    'iso', 'now', 'take_stamps', 'sync_tables', 'sync_store', 'just_after',
    'valid_avatar', 'valid_snapshot', 'short_texts', 'whole_number')
  loop
    execute format('grant execute on function %s to authenticated', f);
  end loop;
end $$;
