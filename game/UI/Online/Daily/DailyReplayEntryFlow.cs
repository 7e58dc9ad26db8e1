/*
 * Fetches a recorded daily race, turns it into a replay and opens it. Start allows one request at
 * a time and gives it a number; the answer, the error, the cancel button and the popup's closing
 * all go through Finish, where the first one wins. Play then builds the recording and sets up the
 * course, or Explain tells the player why it could not.
 */
using Vantor.Online;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

/// <summary>Plays a past day's race again: the player's own run, or its ten best set off one after another.</summary>
public static class DailyReplayEntryFlow
{
    public const string TopTen = "top10", Personal = "personal";
    const float TopTenStaggerSeconds = 0.18f, BusyPopupDelaySeconds = 0.35f;

    /// <summary>Whoever has arrived makes room for the next, and the camera goes on with who still drives.</summary>
    const float SecondsOnLine = 1f;

    static bool loading;
    /// <summary>
    /// Number of the current request. Start and Finish both raise it, so a number that has ended
    /// never matches again: request 1 leaves it at 2, and the next is 3.
    /// </summary>
    static int ticket;
    static PopupHandle? busyPopup;

    static DailyReplayEntryFlow() => GameLoop.Resetting += () => (loading, busyPopup) = (false, null);

    public static void Start(string eventId, string kind)
    {
        if (loading || SupabaseBootstrap.Instance is not { } backend) return;
        if (!OnlineAccess.TryEnter("Daily Race replays", requiresConnection: false, OnlineFeature.DailyRace)) return;
        loading = true;
        int number = ++ticket;
        // The popup waits out a short delay, so a quick answer does not make it flash up.
        backend.StartRoutine(ShowBusyAfterDelay(number, kind));
        backend.FetchDailyReplay(eventId, kind, manifest =>
        {
            if (Finish(number)) Play(manifest, kind);
        }, error =>
        {
            if (Finish(number)) Explain(error);
        });
    }

    /// <summary>
    /// Returns null for no cars, for one car that cannot be read, or for a result that is not
    /// valid; a partly readable race is not shown.
    /// </summary>
    public static ReplayRecording? Build(DailyReplayManifest manifest)
    {
        if (manifest?.cars is not { Length: > 0 } cars) return null;
        var replay = new ReplayRecording { TrackKey = manifest.track_id, FromFile = true };
        foreach (DailyReplayCar car in cars)
        {
            string driver = string.IsNullOrWhiteSpace(car.username) ? "PLAYER" : UserTextFont.Prepare(car.username);
            if (!GhostCar.TryBuildReplayCar(car.ghost_bytes!, $"#{car.rank}  {driver}", car.is_me, out var recording, out float interval))
                return null;
            (recording.LeaderboardRank, recording.FinishTimeMs) = (car.rank, car.finish_time_ms);
            // Later places start later by repeating their first frame: rank 3 at an interval of
            // 0.05 s waits 2 × 0.18 / 0.05 = 7.2, so 7 frames. The rank is held within 1 and the
            // number of cars, which bounds the wait.
            int hold = manifest.kind == TopTen ? (int)MathF.Round((Math.Clamp(car.rank, 1, cars.Length) - 1) * TopTenStaggerSeconds / interval) : 0;
            if (hold > 0) recording.GhostFrames.InsertRange(0, Enumerable.Repeat(recording.GhostFrames[0], hold));
            // The count before adding is the index this car is about to get.
            if (car.is_me) replay.PlayerIndex = replay.Cars.Count;
            replay.Cars.Add(recording);
            if (replay.FrameInterval <= 0f) replay.FrameInterval = interval;
            // Counted after the waiting frames went in, so they are part of it: 601 frames at 0.05
            // s arrive at 30 s, and the car leaves at 31. The replay lasts until the latest
            // arrival.
            float arrival = interval * (recording.GhostFrames.Count - 1);
            recording.LeavesAt = arrival + SecondsOnLine;
            replay.Duration = MathF.Max(replay.Duration, arrival);
        }
        return replay.IsValid ? replay : null;
    }

    static void Explain(string reason) => PopupService.Instance.ShowMessage("Replay Unavailable", reason);

    static void Play(DailyReplayManifest manifest, string kind)
    {
        // Recording and course are both checked before the race contexts are cleared, so a replay
        // that fails here leaves them as they were.
        if (Build(manifest) is not { } replay) Explain("This replay can't be loaded on this device.");
        else if (ContentRegistry.GetTrackById(manifest.track_id) is not { } track) Explain("That course is not included in this build.");
        else
        {
            DailyRaceContext.Clear();
            RankedContext.Clear();
            VersusContext.Clear();
            RecordsRaceContext.Clear();
            replay.ModeLabel = kind == TopTen ? "DAILY TOP 10 REPLAY" : "DAILY PERSONAL REPLAY";
            DailyRaceEntryFlow.BeginCourse(track, manifest.track_stage_id, manifest.reverse_direction, replay.ModeLabel);
            if (MenuNavigator.Instance.StartReplay(replay) != true) Explain("The replay world could not be opened.");
        }
    }

    static IEnumerator ShowBusyAfterDelay(int number, string kind)
    {
        yield return Wait.RealSeconds(BusyPopupDelaySeconds);
        // A request that ended during the delay has moved the ticket on and gets no popup.
        if (number != ticket || PopupService.Instance is not { } popups) yield break;
        string message = kind == TopTen ? "Loading the top 10 runs..." : "Getting your run. This can take a moment.";
        busyPopup = popups.Show(new PopupRequest("Loading Replay", message,
            [new PopupButtonDefinition("CANCEL", _ => Finish(number))], closed: _ => Finish(number)));
    }

    /// <summary>Ends that request, if it still runs; true if the player still waits on the daily race's screen.</summary>
    static bool Finish(int number)
    {
        if (number != ticket) return false;
        (loading, ticket) = (false, number + 1);
        PopupHandle? popup = busyPopup;
        busyPopup = null;
        popup?.Close();
        // If the player has gone to another screen, neither the replay nor an error message comes
        // up.
        return MenuNavigator.Instance.CurrentScreen == typeof(DailyRaceScreenView);
    }
}
