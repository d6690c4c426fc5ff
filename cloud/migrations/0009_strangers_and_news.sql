-- What a stranger may send, what somebody who is blocked may know, and when things were said. No procedure changes its name
-- or its arguments. `shared_push`, `social_inbox` and `sync_store` keep their bodies, under another name: a later change of
-- what they do belongs there.

-- Numbers.

-- 1e131071 is eight characters of a request, and 130 KB of the server's memory once it is written out. So this is asked
-- before anything writes or measures what was sent. No application has such numbers.
create function private.has_long_number(data jsonb) returns boolean
language sql immutable set search_path = '' as $$
  select exists (
    select from jsonb_path_query(data, 'strict $.** ? (@.type() == "number")') number
    where abs(number::numeric) >= 1e40 or scale(number::numeric) > 40)
$$;

alter function private.sync_store(text, jsonb, text) rename to store_rows;
create function private.sync_store(tbl text, rows jsonb, deleted text) returns integer
language plpgsql volatile set search_path = '' as $$
begin
  if private.has_long_number(rows) then
    raise exception 'number too long' using errcode = 'numeric_value_out_of_range';
  end if;
  return private.store_rows(tbl, rows, deleted);
end $$;

alter function public.shared_push(text, jsonb) set schema private;
alter function private.shared_push(text, jsonb) rename to store_shared;
-- A row with such a number is passed over, like every other that is not sound.
create function public.shared_push(p_tbl text, p_rows jsonb) returns integer
language sql volatile security definer set search_path = '' as $$
  select private.store_shared(p_tbl, case
    when jsonb_typeof(p_rows) = 'array' and jsonb_array_length(p_rows) <= 200 then (
      select coalesce(jsonb_agg(value), '[]') from jsonb_array_elements(p_rows) where not private.has_long_number(value))
    else p_rows
  end)
$$;

create or replace function private.valid_item_data(data jsonb) returns boolean
language sql immutable set search_path = '' as $$
  select case when jsonb_typeof(data) = 'object' and not private.has_long_number(data)
    then octet_length(data::text) <= 16384
      and not jsonb_path_exists(data, '$.* ? (@.type() == "object" || @.type() == "array")')
    else false end
$$;
update public.shared_items set data = '{}' where private.has_long_number(data);

create or replace function private.whole_number(value jsonb, most integer) returns boolean
language sql immutable set search_path = '' as $$
  select case when jsonb_typeof(value) = 'number' then value::numeric between 0 and most and scale(value::numeric) = 0
    else false end
$$;

-- Each field has its bounds, and so the whole has them too.
create or replace function private.valid_snapshot(data jsonb) returns boolean
language sql immutable set search_path = '' as $$
  select jsonb_typeof(data) = 'object' and not exists (
    select from jsonb_each(case when jsonb_typeof(data) = 'object' then data else '{}' end) field
    where not coalesce(case key
      when 'showUpWeek' then jsonb_path_match(value, '$.type() == "array" && $.size() == 7')
        and not jsonb_path_exists(value, '$[*] ? (@.type() != "boolean")')
      when 'shelf' then private.short_texts(value, 5)
      when 'focusWeekMinutes' then private.whole_number(value, 10080)
      when 'level' then private.whole_number(value, 999)
      when 'identity' then private.short_texts(value, 3)
      when 'habitsWeek' then private.whole_number(value, 1000)
      when 'since' then case when jsonb_typeof(value) = 'string' then value #>> '{}' ~ '^\d{4}-\d\d$' end
    end, false))
$$;

-- Pictures.

-- Forty letters can claim a picture of 16383 x 16383 pixels, for which a page that draws it makes room. A face is no larger
-- than 512 x 512, by the first 30 bytes of one of the three kinds of WebP.
create function private.is_face(picture text) returns boolean
language plpgsql immutable set search_path = '' as $$
declare
  head bytea;
  sides integer[];
begin
  if picture !~ '^[A-Za-z0-9+/]{40,}=*$' then
    return false;
  end if;
  head := decode(left(picture, 40), 'base64');
  -- The lowest byte comes first.
  sides := case substr(head, 13, 4)
    when 'VP8 ' then array[
      (get_byte(head, 26) + 256 * get_byte(head, 27)) % 16384,
      (get_byte(head, 28) + 256 * get_byte(head, 29)) % 16384]
    when 'VP8L' then array[
      1 + (get_byte(head, 21) + 256 * get_byte(head, 22)) % 16384,
      1 + (get_byte(head, 22) / 64 + 4 * get_byte(head, 23) + 1024 * get_byte(head, 24)) % 16384]
    when 'VP8X' then array[
      1 + get_byte(head, 24) + 256 * get_byte(head, 25) + 65536 * get_byte(head, 26),
      1 + get_byte(head, 27) + 256 * get_byte(head, 28) + 65536 * get_byte(head, 29)]
  end;
  return substr(head, 1, 4) = 'RIFF' and substr(head, 9, 4) = 'WEBP' and coalesce(512 >= all (sides), false);
end $$;

create or replace function private.valid_avatar(avatar text) returns boolean
language sql immutable set search_path = '' as $$
  select avatar ~ '^(mascot:[a-z0-9-]{1,24}|initials:[A-Za-z]{1,12})$'
    or length(avatar) <= 60000 and starts_with(avatar, 'data:image/webp;base64,') and private.is_face(substr(avatar, 24))
$$;
update public.social_profiles set avatar = null where not private.valid_avatar(avatar);

-- Blocks.

-- The blocker's name and picture at that moment. Whoever is blocked goes on seeing these, wherever they still see any, even
-- in their own list of blocked people: they learn nothing new, and not that they are blocked.
alter table public.social_blocks add column face jsonb;
update public.social_blocks set face = jsonb_build_object('name', display_name, 'avatar', avatar)
  from public.social_profiles where user_id = blocker;

create or replace function private.card(person uuid) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('userId', user_id, 'name', display_name, 'avatar', avatar,
      'about', case when not private.is_blocked(auth.uid(), person) then about end)
    || coalesce((select face from public.social_blocks where blocker = person and blocked = auth.uid()), '{}')
  from public.social_profiles where user_id = person
$$;

create or replace function public.social_block(p_target text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_target);
begin
  if person = me or not exists (select from auth.users where id = person) then
    return false;
  end if;
  insert into public.social_blocks (blocker, blocked, face)
    values (me, person, private.card(me) - '{userId,about}'::text[]) on conflict do nothing;
  delete from public.social_follows where (follower, followee) in ((me, person), (person, me));
  delete from public.social_leaves where (from_user, to_user) in ((me, person), (person, me));
  return true;
end $$;

-- Who is blocked gets the answer of a stranger.
create or replace function public.social_send_leaf(p_to text, p_kind text, p_target text, p_word text) returns boolean
language plpgsql volatile security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_to);
begin
  if person is null or person = me
    or exists (select from public.social_blocks where blocker = me and blocked = person) then
    return false;
  end if;
  if p_kind not in ('checkin', 'step', 'milestone', 'goal', 'streak', 'profile')
    or p_word not in ('nice', 'keep_going', 'proud', 'with_you')
    or length(p_target) > 80 or num_nulls(p_kind, p_word) > 0
    or not private.are_connected(me, person) then
    raise exception 'not_allowed';
  end if;
  if (select leaves_from from public.social_profiles where user_id = person) <> 'grove' then
    return false;
  end if;
  perform private.count_rate('leaf', 40, interval '1 day');
  insert into public.social_leaves (from_user, to_user, kind, target_id, word)
    values (me, person, p_kind, p_target, p_word) on conflict do nothing;
  return found;
end $$;

-- Times.

-- What somebody publishes about their week is of the moment at which it arrives, whatever their clock says.
create function private.stamp_snapshot() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := private.now();
  return new;
end $$;
create trigger stamp_snapshot before insert or update of data on public.social_snapshots
  for each row execute function private.stamp_snapshot();

-- `snapshotAt` tells which week a snapshot is of.
create or replace function public.social_grove() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
begin
  return jsonb_build_object(
    'following', (
      select coalesce(jsonb_agg(private.card(followee) || jsonb_build_object('status', status,
        'snapshot', case when status = 'accepted' then data end,
        'snapshotAt', case when status = 'accepted' then updated_at end) order by created_at), '[]')
      from public.social_follows left join public.social_snapshots on user_id = followee
      where follower = me and not private.is_blocked(me, followee)),
    'followers', (
      select coalesce(jsonb_agg(private.card(follower) || jsonb_build_object('since', accepted_at)
        order by created_at), '[]')
      from public.social_follows
      where followee = me and status = 'accepted' and not private.is_blocked(me, follower)),
    'requests', private.follow_requests(me),
    'blocked', (
      select coalesce(jsonb_agg(private.card(blocked) order by created_at), '[]')
      from public.social_blocks where blocker = me));
end $$;

create or replace function public.social_person(p_user text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.me();
  person uuid := private.person(p_user);
  i_follow text := private.follow_status(me, person);
  follows_me text := private.follow_status(person, me);
  published public.social_snapshots;
begin
  if person is distinct from me and (private.is_blocked(me, person) or num_nonnulls(i_follow, follows_me) = 0) then
    return null;
  end if;
  if person = me or i_follow = 'accepted' then
    select * into published from public.social_snapshots where user_id = person;
  end if;
  return private.card(person) || jsonb_build_object(
    'iFollow', i_follow,
    'followsMe', coalesce(follows_me = 'accepted', false),
    'snapshot', published.data,
    'snapshotAt', published.updated_at,
    'shared', (
      select coalesce(jsonb_agg(jsonb_build_object('id', id, 'kind', kind, 'title', title) order by item.created_at), '[]')
      from public.shared_items item
        join public.shared_members mine on mine.item_id = id and mine.user_id = me and mine.status = 'active'
        join public.shared_members theirs on theirs.item_id = id and theirs.user_id = person and theirs.status = 'active'
      where deleted_at is null));
end $$;

-- `now` is what the next `p_since` begins from: the caller's own clock may be wrong.
alter function public.social_inbox(text) set schema private;
alter function private.social_inbox(text) rename to inbox_since;
create function public.social_inbox(p_since text) returns jsonb
language sql stable security definer set search_path = '' as $$
  select private.inbox_since(p_since) || jsonb_build_object('now', private.iso(now()))
$$;

-- Rights.

revoke execute on all functions in schema private from public;
revoke execute on function private.store_shared(text, jsonb), private.inbox_since(text) from anon, authenticated;
revoke execute on function public.shared_push(text, jsonb), public.social_inbox(text) from public, anon;
grant execute on function public.shared_push(text, jsonb), public.social_inbox(text) to authenticated;
grant execute on function private.has_long_number(jsonb), private.sync_store(text, jsonb, text), private.is_face(text)
  to authenticated;
