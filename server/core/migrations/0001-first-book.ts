import { type Kysely, sql } from 'kysely'
import type { Schema } from '../schema'

const tables = [
  sql`create table user (
    id integer primary key autoincrement,
    phone text not null unique,
    nickname text not null,
    avatar text not null default '',
    gender integer not null default 0 check (gender in (0, 1, 2)),
    birthday text not null default '',
    match_code text not null unique,
    is_registered integer not null default 0,
    registered_at text not null
  ) strict`,
  sql`create table session (
    token_hash text primary key,
    user_id integer not null references user (id) on delete cascade,
    started_at text not null,
    ended_at text
  ) strict`,
  sql`create unique index one_open_session on session (user_id) where ended_at is null`,
  sql`create table sms_code (
    id integer primary key autoincrement,
    phone text not null,
    code_hash text not null,
    expires_at integer not null,
    tries_left integer not null
  ) strict`,
  sql`create index sms_code_by_phone on sms_code (phone)`,
  sql`create table attempt (kind text not null, subject text not null, at integer not null) strict`,
  sql`create index attempt_by_subject on attempt (kind, subject, at)`,
  sql`create table pair (
    id integer primary key autoincrement,
    started_at text not null,
    start_day integer not null default 1 check (start_day between 1 and 28),
    national_flag text not null default '',
    currency_code text not null default '人民币（CNY）',
    currency_symbol text not null default '¥'
  ) strict`,
  sql`create table pair_member (
    pair_id integer not null references pair (id),
    user_id integer not null references user (id),
    ended_at text,
    primary key (pair_id, user_id)
  ) strict`,
  sql`create unique index one_open_pair on pair_member (user_id) where ended_at is null`,
  sql`create table category (
    id integer primary key autoincrement,
    flow_type text not null check (flow_type in ('expense', 'income')),
    name text not null,
    picture text not null,
    sort integer not null,
    unique (flow_type, name)
  ) strict`,
  sql`create table bill (
    id integer primary key autoincrement,
    pair_id integer references pair (id),
    author_id integer not null references user (id),
    acted_by integer not null references user (id),
    owner_id integer references user (id),
    flow_type text not null check (flow_type in ('expense', 'income')),
    amount integer not null check (amount >= 0),
    category_id integer not null,
    category_name text not null,
    category_icon text not null,
    remark text not null,
    day text not null,
    flow_time text not null,
    auto integer not null default 0,
    asset_id integer,
    asset_name text not null,
    asset_icon text not null,
    images text not null,
    request_id text not null,
    unique (author_id, request_id)
  ) strict`,
  sql`create index bill_by_day on bill (pair_id, day)`,
  sql`create table live_message (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    text text not null,
    at integer not null
  ) strict`,
  sql`create index live_message_by_user on live_message (user_id, id)`,
]

const expenses = `food 餐饮, shopping 购物, daily 日用, transport 交通, vegetables 蔬菜, fruit 水果, snacks 零食,
  coffee 咖啡, sport 运动, fun 娱乐, telephone 通讯, clothes 服饰, beauty 美容, housing 住房, home 居家, child 孩子,
  elder 长辈, social 社交, travel 旅行, drinks 烟酒, digital 数码, car 汽车, medical 医疗, books 书籍, study 学习,
  pet 宠物, gift-money 礼金, gift 礼物, office 办公, repair 维修, donation 捐赠, lottery 彩票, friends 亲友,
  delivery 快递, other 其他`
const incomes = `salary 工资, part-time 兼职, investment 理财, red-packet 红包, bonus 奖金, gift-money 礼金, refund 退款,
  other-income 其他`

function categories(flow_type: string, list: string) {
  return list.split(',').map((entry, sort) => {
    const [picture = '', name = ''] = entry.trim().split(' ')
    return { flow_type, name, picture: `${picture}.svg`, sort }
  })
}

export async function up(db: Kysely<Schema>): Promise<void> {
  for (const table of tables) await table.execute(db)
  const first = [...categories('expense', expenses), ...categories('income', incomes)]
  await db.insertInto('category').values(first).execute()
}
