using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Online;

/// <summary>One car's place on one board, and the markers of what this server has taken for it.</summary>
public readonly record struct RecordRow(string Key, string CarId, bool Drift)
{
    public byte Kind => Drift ? StageRecordPublish.KindDrift : StageRecordPublish.KindTime;
    public string Rpc => Drift ? "submit_drift_score" : "submit_time";

    /// <summary>Names the last value that the server took.</summary>
    public string SyncKey => $"{(Drift ? "lb_drift_synced_" : "lb_synced_")}{Key}__{CarId}";

    public string SyncedMarker => CareerScope.Key(SyncKey);

    /// <summary>Names the value that the server says it holds.</summary>
    public string VerifiedKey => CareerScope.Key("lb_verified_" + SyncKey);

    int Nothing => Drift ? 0 : int.MaxValue;

    /// <summary>Every record key of the game, track by track.</summary>
    public static IEnumerable<string> RecordKeyVariants => ContentRegistry.Tracks.SelectMany(RecordKey.Variants);

    public static IEnumerable<RecordRow> AllOf(string key, bool drift) =>
        ContentRegistry.Cars.Select(car => new RecordRow(key, car.Id, drift));

    public static IEnumerable<RecordRow> All(bool drift) => RecordKeyVariants.SelectMany(key => AllOf(key, drift));

    public bool IsBetter(int value, int than) => StageRecordPublish.Better(Kind, value, than);

    public bool BeatsSynced(int value) => IsBetter(value, Preferences.GetInt(SyncedMarker, Nothing));

    public bool BeatsVerifiedBest(int value) =>
        IsBetter(value, Preferences.GetInt(VerifiedKey, Preferences.GetInt(SyncedMarker, Nothing)));

    /// <summary>The player's best will not reach the board: the server has refused it, or its ghost is on another computer.</summary>
    public bool BestIsStuck => Preferences.Has(VerifiedKey) || !Drift && ReadGhost() == null;

    public void RememberVerifiedBest(string replyText)
    {
        if (WireJson.ReadOrDefault<SubmitReply>(replyText) is not { } reply) return;
        int verified = Drift ? reply.verified_score : reply.verified_time_ms;
        Preferences.SetInt(VerifiedKey, verified > 0 ? verified : Nothing);
    }

    /// <summary>The server will never take the player's best, so that what it holds is for slower runs to beat.</summary>
    public void NoteRefusal()
    {
        if (!Preferences.Has(VerifiedKey)) Preferences.SetInt(VerifiedKey, Preferences.GetInt(SyncedMarker, Nothing));
    }

    public void ClearRowMarkers()
    {
        Preferences.Delete(SyncedMarker);
        Preferences.Delete(VerifiedKey);
    }

    /// <summary>The ghost of the player's best, unless that was driven on another computer.</summary>
    public byte[]? ReadGhost() => Drift ? GhostRecorder.ReadDriftGhost(Key, CarId) : GhostRecorder.ReadTimeGhost(Key, CarId);

    public void MarkSent() => StageRecordPublish.MarkSent(Key, CarId, Kind);

    /// <summary>The value is in the name, so a better record makes a new object.</summary>
    public string GhostPath(string userId, int value) =>
        $"{userId}/{SupabaseBootstrap.Sanitize(Key)}__{SupabaseBootstrap.Sanitize(CarId)}__{(Drift ? "drift__" : "")}{value}.bin";

    public object Submission(int value, string ghostPath, string snapshot) => Drift
        ? new SubmitDriftScoreRequest
        {
            p_track_id = Key, p_car_id = CarId, p_score = value, p_ghost_path = ghostPath,
            p_car_snapshot = snapshot
        }
        : new SubmitTimeRequest
        {
            p_track_id = Key, p_car_id = CarId, p_time_ms = value, p_ghost_path = ghostPath,
            p_car_snapshot = snapshot
        };

    public override string ToString() => $"{Key} / {CarId}";
}
