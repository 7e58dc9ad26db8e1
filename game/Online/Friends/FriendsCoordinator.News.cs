/*
 * Turns the fresh news of the friends snapshot into one popup that can lead straight into a race.
 * New snapshots and safe-moment changes call QueueCheck, which waits for the screen to settle
 * before ShowNews. Accepting goes through FollowNews, to StartChallenge if the board can be raced
 * and otherwise to the friends screen; both answers mark the news as seen. newsShownThisSession
 * prevents a second popup and checkQueued a second wait.
 */
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Popups;

namespace Vantor.Online;

// Tells the player, once a launch, which of their records friends have beaten.
public sealed partial class FriendsCoordinator
{
    const float SettleWaitSeconds = 3;
    const int MostToldAtOnce = 3;

    bool newsShownThisSession, checkQueued;

    /// <summary>
    /// A missing snapshot makes the comparison false, so true also means that snapshot is not null.
    /// </summary>
    public bool HasNews => !newsShownThisSession && snapshot?.FreshNews.Length > 0;

    /// <summary>
    /// More points win a drift, so the gap is theirs minus mine; less time wins a race, so there it
    /// is mine minus theirs. Times are in milliseconds: 83450 against 82200 leaves 1250, told as
    /// 1.25 s. Neither gap goes below 0.
    /// </summary>
    public static string NewsText(FriendNews news) => news.kind == "drift"
        ? LocalizationService.Format(LocKey.UiFriendsNewsDrift, "{handle} beat your {track} drift score by {points} points.",
            new
            {
                handle = UserTextFont.Prepare(news.handle),
                track = TrackName(news.track_id),
                points = LocaleFormatting.Integer(Math.Max(news.their_value - news.my_value, 0)),
            })
        : LocalizationService.Format(LocKey.UiFriendsNewsTime, "{handle} beat your {track} time by {gap} s.",
            new { handle = UserTextFont.Prepare(news.handle), track = TrackName(news.track_id), gap = $"{Math.Max(news.my_value - news.their_value, 0) / 1000f:0.0##}" });

    /// <summary>Only boards that the records screens offer can be raced.</summary>
    public static bool CanRace(FriendNews news, [NotNullWhen(true)] out TrackDefinition? track)
    {
        track = null;
        string? key = news?.track_id;
        if (string.IsNullOrEmpty(key) || OnlineStatus.IsLocked) return false;
        if (!RecordKey.TryResolve(key, out TrackDefinition? found, out TrackStageDefinition? stage) || IsAgainstItsWay(key, stage))
            return false;
        // A full-loop key needs a track with a loop board. Any other key must name a stage, unless
        // the track has none.
        if (RecordKey.IsFullLoop(key) ? RecordKey.HasLoopBoard(found) : stage != null || !found.HasStages) track = found;
        return track != null;
    }

    public static string TrackName(string? key)
    {
        string name = !RecordKey.TryResolve(key, out TrackDefinition? track, out TrackStageDefinition? stage) ? RecordKey.BaseTrack(key)
            : RecordKey.IsFullLoop(key) ? $"{track.ShortName} {LocalizationService.Get(LocKey.UiCustomFullLoop, "FULL LOOP")}"
            : stage?.DisplayName ?? track.DisplayName;
        // A stage that is reversed by default gets no suffix, since that is its usual way.
        if (!RecordKey.IsReversed(key) || stage is { ReversedByDefault: true }) return name;
        return LocalizationService.Format(LocKey.UiFriendsNewsReverse, "{track} (reverse)", new { track = name });
    }

    public static void StartChallenge(FriendNews news, TrackDefinition track)
    {
        // The result can be ignored because FollowNews comes here only after CanRace has resolved
        // the same key.
        RecordKey.TryResolve(news.track_id, out _, out TrackStageDefinition? stage);
        RecordsRaceContext.BeginFriendChallenge(track, stage, news.kind == "drift" ? GameMode.Drift : GameMode.Timed,
            RecordKey.RuleOf(news.track_id), RecordKey.IsFullLoop(news.track_id), news.friend_id);
        MenuNavigator.Instance.OpenRecordsModeSelect();
    }

    /// <summary>
    /// True when the key's direction differs from the stage's usual one, so a forward key on a
    /// stage reversed by default counts as well. Without a stage, forward is usual.
    /// </summary>
    static bool IsAgainstItsWay(string key, TrackStageDefinition? stage) => RecordKey.IsReversed(key) != (stage?.ReversedByDefault ?? false);

    static void MarkNewsSeen() => SupabaseBootstrap.Instance.MarkFriendNewsSeen(null);

    static void FollowNews(FriendNews news)
    {
        MarkNewsSeen();
        if (CanRace(news, out TrackDefinition? track)) StartChallenge(news, track);
        else MenuNavigator.Instance.OpenFriends();
    }

    void QueueCheck()
    {
        if (!checkQueued && HasNews) StartRoutine(CheckWhenSettled());
    }

    IEnumerator CheckWhenSettled()
    {
        checkQueued = true;
        yield return SafeMoment.WaitFor(() => SafeMoment.MayShow, SettleWaitSeconds);
        checkQueued = false;
        // Asked again, because a fetch during the wait may have replaced the snapshot.
        if (HasNews && SafeMoment.MayShowNews) ShowNews(snapshot!.FreshNews);
    }

    void ShowNews(FriendNews[] all)
    {
        FriendNews news = all[0];
        if (PopupService.Instance is not { } popups) return;
        // Set only once there is a popup service, so that without one the news stays for a later
        // check.
        newsShownThisSession = true;
        // The first news alone decides the button and the race behind it, though up to three are
        // told.
        string follow = CanRace(news, out _)
            ? LocalizationService.Get(LocKey.UiFriendsNewsRace, "RACE THEIR GHOST")
            : LocalizationService.Get(LocKey.UiFriendsNewsView, "SEE FRIENDS");
        string message = string.Join("\n\n", all.Take(MostToldAtOnce).Select(NewsText));
        popups.ShowConfirmation(LocalizationService.Get(LocKey.UiFriendsNewsTitle, "Rival News"), message,
            follow, () => FollowNews(news), LocalizationService.Get(LocKey.UiFriendsNewsLater, "LATER"), MarkNewsSeen);
    }
}
