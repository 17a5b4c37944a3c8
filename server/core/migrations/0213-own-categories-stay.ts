import { type Kysely, sql } from 'kysely'

/** Whoever is in a pair's book has an own list of categories beside it, in which nobody else changes anything. */
export async function up(db: Kysely<unknown>): Promise<void> {
  await sql`alter table category add column shared_id integer references category (id) on delete set null`.execute(
    db,
  )
  await sql`create index category_by_shared on category (shared_id)`.execute(db)
  const members = sql`(select pair_id, user_id as member_id from pair_member join user on user.id = user_id
    where ended_at is null and match_code is not null) as member`
  // A common one that the partner has given another name keeps its own.
  await sql`insert or ignore into category
      (user_id, flow_type, name, picture, sort, active, custom, first_id, shared_id)
    select member_id, shared.flow_type, coalesce(common.name, shared.name), coalesce(common.picture, shared.picture),
      shared.sort, shared.active, shared.custom, coalesce(shared.first_id, shared.id), shared.id
    from category as shared join ${members} using (pair_id)
    left join category as common on common.id = shared.first_id and not shared.custom and shared.made_by <> member_id
    where coalesce(shared.made_by, member_id) = member_id or not shared.custom`.execute(db)
  // Bills that were entered alone may still be on their way into the book.
  await sql`update category as own set shared_id = (select shared.id from category as shared join ${members}
      using (pair_id)
      where member_id = own.user_id and shared.flow_type = own.flow_type and shared.name = own.name)
    where user_id is not null and shared_id is null`.execute(db)
  await sql`alter table category drop column made_by`.execute(db)
}
