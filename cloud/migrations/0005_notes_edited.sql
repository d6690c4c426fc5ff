-- When a note's words were last changed; `updated_at` moves with every other change as well.
alter table public.notes add column edited_at text;
