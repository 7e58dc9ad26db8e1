/*
 * Turns the server's lists into FeedItems, which Render hands to the rows. FeedLines merges
 * lobbies, news, Respect, daily results, new friends and gifts, and sorts them by time;
 * RequestLines keeps the server's order. The helpers build one line of rich text each, within a
 * grey colour tag that LevelLine or FeedLine puts around it. The instance methods read snapshot
 * without a check, so they may run only while it is not null, as Render makes sure.
 */
using System.Globalization;
using Vantor.Online;
using Vantor.UI.Rewards;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

// The words of the rows, and the feed: what happened lately, newest first.
public sealed partial class FriendsScreenView
{
    const int LongestFeed = 30, NewFriendDays = 7;

    /// <summary>
    /// When is only used for sorting the feed, so the other tabs leave it at its default.
    /// </summary>
    sealed record FeedItem(FriendEntry Entry, FriendBoardRowView.Words Words, object? Payload = null, DateTime When = default);

    /// <summary>
    /// A time without a zone is read as UTC, and one with an offset is converted: 10:00+02:00
    /// becomes 08:00. Null or unreadable text gives MinValue, which callers take for "unknown".
    /// </summary>
    static DateTime Parse(string? iso) => DateTime.TryParse(
        iso, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out DateTime when)
        ? when
        : DateTime.MinValue;

    /// <summary>
    /// Whole units are cut, not rounded: 119 minutes is "1H AGO" and 47 hours is "1D AGO". A time
    /// slightly in the future, from clocks that differ, counts as "NOW".
    /// </summary>
    static string? AgoText(DateTime when)
    {
        if (when == DateTime.MinValue) return null;
        TimeSpan span = OnlineClock.Now.UtcDateTime - when;
        if (span.TotalMinutes < 1) return Get(LocKey.UiFriendsAgoNow, "NOW");
        if (span.TotalHours < 1) return Format(LocKey.UiFriendsAgoMinutes, "{n}M AGO", new { n = (int)span.TotalMinutes });
        if (span.TotalDays < 1) return Format(LocKey.UiFriendsAgoHours, "{n}H AGO", new { n = (int)span.TotalHours });
        return Format(LocKey.UiFriendsAgoDays, "{n}D AGO", new { n = (int)span.TotalDays });
    }

    /// <summary>
    /// A level below 1 is left out. The rest may close and reopen the grey tag, as FriendLine does
    /// to colour one word.
    /// </summary>
    static string LevelLine(FriendEntry entry, string rest)
    {
        string prefix = entry.level < 1 ? ""
            : $"<color=#B8CCDB>{Get(LocKey.UiFriendsLineLevel, "LV")}</color> {entry.level}<color=#B8CCDB>  ·  </color>";
        return $"{prefix}<color=#B8CCDB>{rest}</color>";
    }

    static string WhenText(FriendEntry entry)
    {
        if (DateTime.TryParseExact(entry.last_raced, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out DateTime raced))
        {
            // Counts calendar days in UTC, not spans of 24 hours: a race dated yesterday is
            // "YESTERDAY" even ten minutes after midnight.
            int days = (OnlineClock.Now.UtcDateTime.Date - raced).Days;
            return days < 1 ? Get(LocKey.UiFriendsWhenToday, "TODAY")
                : days == 1 ? Get(LocKey.UiFriendsWhenYesterday, "YESTERDAY")
                : Format(LocKey.UiFriendsWhenDays, "{days} DAYS AGO", new { days });
        }
        // Without a readable race day the start of the friendship is shown, in the player's own
        // time zone.
        DateTime since = Parse(entry.since);
        return since == DateTime.MinValue ? "" : Format(LocKey.UiFriendsWhenSince, "SINCE {date}",
            new { date = since.ToLocalTime().ToString("d MMM", CultureInfo.CurrentCulture).ToUpperInvariant() });
    }

    /// <summary>
    /// More points win in drift, but less time wins elsewhere, so the subtraction turns round. With
    /// 63450 ms against their 62200 ms the gap is 1250, shown as 1.25. A negative gap is shown as
    /// zero.
    /// </summary>
    static string NewsLine(FriendNews news)
    {
        string track = FriendsCoordinator.TrackName(news.track_id).ToUpperInvariant();
        if (news.kind == "drift")
        {
            return Format(LocKey.UiFriendsFeedBeatDrift, "BEAT YOUR {track} SCORE BY {points}",
                new { track, points = LocaleFormatting.Integer(Math.Max(news.their_value - news.my_value, 0)) });
        }
        return Format(LocKey.UiFriendsFeedBeatTime, "BEAT YOUR {track} BY {gap} S",
            new { track, gap = LocaleFormatting.Number(Math.Max(news.my_value - news.their_value, 0) / 1000.0, "0.00") });
    }

    static string? GiftLine(GiftRecordData gift) => GiftNotice.FeedLine(gift.id);

    string FriendLine(FriendEntry entry)
    {
        // Closes the grey tag that LevelLine has opened, adds the word in cyan and opens grey
        // again, so the tags stay paired.
        string respect = snapshot.respects?.Any(given => given.id == entry.id) != true ? ""
            : $"</color><color=#6BFFF5>{Get(LocKey.UiFriendsRespectReceived, "RESPECT!")}</color><color=#B8CCDB>  ";
        return LevelLine(entry, respect + WhenText(entry));
    }

    /// <summary>
    /// Prefers the full entry from the friends list. For anybody else the row has just the id and
    /// handle to go by.
    /// </summary>
    FriendEntry EntryOf(string? id, string? handle) =>
        snapshot.friends?.FirstOrDefault(friend => friend.id == id) ?? new FriendEntry { id = id, handle = handle };

    /// <summary>
    /// Both kinds are declinable, but only incoming ones have an action. The row and OnRowDeclined
    /// tell them apart by this.
    /// </summary>
    List<FeedItem> RequestLines() =>
    [
        .. (snapshot.incoming ?? []).Select(entry => new FeedItem(entry, new(
            LevelLine(entry, Get(LocKey.UiFriendsReqAdded, "ADDED YOU")), Get(LocKey.UiFriendsAddBack, "ADD BACK"), Declinable: true))),
        .. (snapshot.outgoing ?? []).Select(entry => new FeedItem(entry, new(
            LevelLine(entry, Get(LocKey.UiFriendsReqWaiting, "WAITING FOR THEM")), Declinable: true))),
    ];

    List<FeedItem> FeedLines()
    {
        // Read once, so that all lobbies carry the same time and stand above whatever is older.
        DateTime now = OnlineClock.Now.UtcDateTime;
        // Daily results carry no time of day and are dated to midnight UTC, below whatever else
        // happened today. They pass "TODAY" themselves, or AgoText would count hours from
        // midnight. A friend with an unreadable date is never new, as MinValue lies far more than
        // seven days back.
        IEnumerable<FeedItem> all =
        [
            .. lobbies.Select(lobby => FeedLine(EntryOf(lobby.host, lobby.handle), now, lobby.invited
                    ? Get(LocKey.UiFriendsFeedInvited, "INVITED YOU TO RACE")
                    : Get(LocKey.UiFriendsFeedHosting, "IS HOSTING A RACE"),
                Get(LocKey.UiFriendsJoin, "JOIN"), lobby)),
            .. (snapshot.news ?? []).Select(news => FeedLine(EntryOf(news.friend_id, news.handle), Parse(news.at), NewsLine(news),
                FriendsCoordinator.CanRace(news, out _) ? Get(LocKey.UiFriendsFeedRace, "RACE THEM") : null, news)),
            .. (snapshot.respects ?? []).Select(
                given => FeedLine(EntryOf(given.id, given.handle), Parse(given.at), RespectLine(given))),
            .. (daily?.today ?? []).Where(row => !row.is_me).Select(row => FeedLine(EntryOf(row.id, row.handle), now.Date,
                Format(LocKey.UiFriendsFeedDaily, "DAILY RACE  {time}", new { time = DailyRaceEntryFlow.FormatTime(row.finish_time_ms) }),
                ago: Get(LocKey.UiFriendsWhenToday, "TODAY"))),
            .. (snapshot.friends ?? []).Where(friend => now - Parse(friend.since) <= TimeSpan.FromDays(NewFriendDays)).Select(
                friend => FeedLine(friend, Parse(friend.since), Get(LocKey.UiFriendsFeedNewFriend, "IS NOW YOUR FRIEND"))),
            .. GiftNotice.Received.Where(gift => GiftLine(gift) != null).Select(gift => FeedLine(
                Myself(), DateTimeOffset.FromUnixTimeSeconds(gift.at).UtcDateTime, GiftLine(gift))),
        ];
        // The sort is stable, so lines of equal time keep the order of the groups above. Cutting
        // after it drops the oldest.
        return [.. all.OrderByDescending(line => line.When).Take(LongestFeed)];
    }

    /// <summary>
    /// The age is left out beside an action, because a row has room for only one of them.
    /// </summary>
    static FeedItem FeedLine(
        FriendEntry entry, DateTime when, string? words, string? action = null, object? payload = null, string? ago = null) =>
        new(entry, new($"<color=#B8CCDB>{words}</color>", action, Ago: action == null ? ago ?? AgoText(when) : null), payload, when);

    // By now the player may show another car.
    string RespectLine(FriendRespect given) =>
        given.subject == "car" && ContentRegistry.GetCarById(given.car_id.OrIfEmpty(snapshot.my_showcase_car)) is { } car
        ? Format(LocKey.UiFriendsFeedRespectCar, "GAVE YOUR {car} RESPECT", new { car = car.DisplayName.ToUpperInvariant() })
        : Get(LocKey.UiFriendsFeedRespect, "GAVE YOU RESPECT");

    /// <summary>
    /// Gifts have no other driver, so their rows show the player. The synced id lets the row
    /// recognise the car as the player's own.
    /// </summary>
    FriendEntry Myself() => new()
    {
        id = LocalPlayerProfile.SyncedUserId,
        handle = LocalPlayerProfile.Handle,
        car_id = snapshot.my_showcase_car,
        level = StoryEconomy.Level,
    };
}
