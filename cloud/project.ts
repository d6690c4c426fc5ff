import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { getAuthSchemaSql, SUPABASE_AUTH_HELPERS_SQL } from '@supabase/lite'
import type { Sql } from 'postgres'

/** They belong to the server, not to one of its databases. */
const ROLES = `
  CREATE ROLE anon NOLOGIN;
  CREATE ROLE authenticated NOLOGIN;
  CREATE ROLE service_role NOLOGIN BYPASSRLS;
  CREATE ROLE postgres NOSUPERUSER CREATEDB CREATEROLE BYPASSRLS;
  GRANT anon, authenticated, service_role TO postgres;
`

/** What a hosted project has before its first migration. The API gets no right on anything that is made later. */
const EMPTY_PROJECT = `
  DO $$ BEGIN EXECUTE format('GRANT CREATE ON DATABASE %I TO postgres', current_database()); END $$;
  GRANT ALL ON SCHEMA public TO postgres;
  GRANT USAGE ON SCHEMA public TO anon, authenticated, service_role;
  ${getAuthSchemaSql()}
  ${SUPABASE_AUTH_HELPERS_SQL}
  GRANT USAGE ON SCHEMA auth TO anon, authenticated, service_role, postgres;
  GRANT ALL ON ALL TABLES IN SCHEMA auth TO postgres;
  CREATE SCHEMA local;
  CREATE TABLE local.migrations (name text PRIMARY KEY);
  CREATE TABLE local.mails (id bigserial PRIMARY KEY, recipient text, body text, at timestamptz DEFAULT now());
`

const MIGRATIONS = join(import.meta.dirname, 'migrations')

/** Brings the database to the migration numbered `last`, as the owner that a hosted project gives them. */
export async function migrate(sql: Sql, last = Infinity): Promise<void> {
  const [state] = await sql`
    SELECT to_regrole('anon') IS NOT NULL AS has_roles, to_regclass('local.migrations') IS NOT NULL AS begun`
  if (!state?.has_roles) await sql.begin((transaction) => transaction.unsafe(ROLES))
  if (!state?.begun) await sql.begin((transaction) => transaction.unsafe(EMPTY_PROJECT))
  const done = new Set((await sql`SELECT name FROM local.migrations`).map(({ name }) => name))
  for (const name of readdirSync(MIGRATIONS).sort()) {
    if (done.has(name) || Number.parseInt(name, 10) > last) continue
    await sql.begin(async (transaction) => {
      await transaction`SET LOCAL ROLE postgres`
      await transaction.unsafe(readFileSync(join(MIGRATIONS, name), 'utf8'))
      await transaction`RESET ROLE`
      await transaction`INSERT INTO local.migrations VALUES (${name})`
    })
  }
}
