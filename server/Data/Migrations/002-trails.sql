-- Where a ghost's car drove, as followed when it arrived. One that came before this table has no row, and none that fits no road has a road.
create table trails (
  bucket text not null, path text not null,
  road text not null, start double precision not null, metres double precision not null,
  duration_ms bigint not null, copied integer not null, marks text not null,
  primary key (bucket, path), foreign key (bucket, path) references objects on delete cascade
);
create index trails_by_time on trails (road, duration_ms);
