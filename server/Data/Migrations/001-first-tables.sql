-- Times are Unix milliseconds, truths are 0 or 1, and an absent text is empty. BYTES becomes each database's own type.

create table players (
  id text primary key,
  name text not null default '', tag integer not null default 0, handle text not null default 'DRIVER',
  country text not null default '', region text not null default '', region_name text not null default '',
  has_card integer not null default 0, level integer not null default 0, distance_km integer not null default 0,
  stars integer not null default 0, since bigint not null default 0,
  car text not null default '', snapshot text not null default '', picked integer not null default 0,
  badge integer not null default 0,
  elo integer not null default 0, qualified integer not null default 0,
  wins integer not null default 0, losses integer not null default 0,
  allow_requests integer not null default 1, recorder integer not null default 0, banned integer not null default 0,
  news_seen_at bigint not null default 0
);
create unique index players_by_handle on players (lower(handle)) where tag > 0;

create table logins (
  id text primary key,
  player text not null references players on delete cascade,
  access_hash text not null, access_until bigint not null, refresh_hash text not null, previous_hash text not null,
  platform_bound integer not null default 0, at bigint not null
);
create index logins_by_access on logins (access_hash);
create index logins_by_refresh on logins (refresh_hash);
create index logins_by_previous on logins (previous_hash);
create index logins_by_player on logins (player);

create table bindings (
  kind text not null, secret_hash text not null,
  player text not null references players on delete cascade,
  primary key (kind, secret_hash)
);
create index bindings_by_player on bindings (player);

create table badges (player text not null references players on delete cascade, code integer not null, primary key (player, code));

create table quotas (
  player text not null references players on delete cascade, what text not null, day bigint not null, n integer not null,
  primary key (player, what, day)
);

-- A ghost is measured once, when it arrives. A rival's has no player, so it outlives its recorder.
create table objects (
  bucket text not null, path text not null,
  player text references players on delete cascade,
  sha256 text not null, size integer not null, at bigint not null,
  car text not null, duration_ms bigint not null, metres double precision not null,
  bytes BYTES not null,
  primary key (bucket, path)
);
create index objects_by_player on objects (player, size);
create index objects_by_age on objects (at);

create table boards (id bigint primary key, kind text not null, track text not null, car text not null);
create table resets (kind text not null, track text not null, at bigint not null, primary key (kind, track, at));

-- Lower sorts are better on every board.
create table records (
  board bigint not null, player text not null references players on delete cascade,
  sort integer not null, at bigint not null, country text not null, region text not null,
  car text not null, ghost_path text not null, snapshot text not null,
  primary key (board, player)
);
create index records_in_world on records (board, sort, at, player);
create index records_in_country on records (board, country, sort, at, player);
create index records_in_region on records (board, region, sort, at, player);
create index records_by_player on records (player);
create index records_by_ghost on records (ghost_path);

create table tallies (board bigint not null, area text not null, bucket integer not null, n integer not null, primary key (board, area, bucket));

create table events (
  id text primary key, day bigint not null unique,
  track text not null, reversed integer not null, weather text not null, metres double precision not null,
  closed integer not null default 0, total integer not null default 0
);

create table attempts (
  id text primary key, event text not null references events, player text not null references players on delete cascade,
  best_ms integer not null default 0, at bigint not null default 0,
  car text not null default '', snapshot text not null default '', ghost_path text not null default '',
  level integer not null default 0, final_rank integer not null default 0, claimed integer not null default 0,
  unique (event, player)
);
create index attempts_in_order on attempts (event, best_ms, at);
create index attempts_by_player on attempts (player);
create index attempts_by_ghost on attempts (ghost_path);

create table runs (
  attempt text not null references attempts on delete cascade, id text not null, time_ms integer not null default 0,
  primary key (attempt, id)
);

create table rival_runs (
  id text primary key, bot text not null, name text not null, route text not null, version integer not null,
  elo integer not null, time_ms integer not null, ghost_path text not null, recorder text not null, at bigint not null,
  unique (route, version, bot)
);

create table matches (
  id text primary key, player text not null references players on delete cascade,
  rival_run text not null, route text not null, rival_ms integer not null, qualifier integer not null,
  state text not null, stake integer not null, win integer not null, at bigint not null, result text not null default ''
);
create index matches_by_player on matches (player, at);

-- A friendship is two rows, a request or a block one.
create table links (
  player text not null references players on delete cascade, other text not null references players on delete cascade,
  state text not null, since bigint not null, last_raced text not null default '',
  primary key (player, other)
);
create index links_by_other on links (other);

create table respects (
  receiver text not null references players on delete cascade, giver text not null references players on delete cascade,
  car text not null, at bigint not null,
  primary key (receiver, giver, car)
);

create table reports (
  reporter text not null references players on delete cascade, target text not null references players on delete cascade,
  day bigint not null, reason text not null,
  primary key (reporter, target, day)
);

create table listings (
  host text primary key references players on delete cascade,
  code text not null, track text not null, mode text not null, visible integer not null, until bigint not null
);

create table invites (
  host text not null references listings on delete cascade, guest text not null references players on delete cascade,
  primary key (host, guest)
);
