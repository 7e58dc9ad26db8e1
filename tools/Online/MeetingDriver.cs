using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Tools;

/// <summary>One of the two games of a meeting. It reads the server's address, tells its handle, and reads the other's.</summary>
public sealed class MeetingDriver(string name, float seconds)
{
    const double PatienceSeconds = 90, PauseBetweenLooks = 0.3;

    public int Run()
    {
        Log.ConsoleLevel = LogLevel.Warning;
        SupabaseBootstrap client = SupabaseBootstrap.Create(ServerLink.To(ServerAddress.Parse(Console.ReadLine())));
        ClientUpdateGate.InstallNow();
        LocalPlayerProfile.TrySetDisplayName(name, out _);
        Await(() => LocalPlayerProfile.Tag > 0, "a tag");
        Console.WriteLine(LocalPlayerProfile.Handle);
        string other = Console.ReadLine();

        Say($"asks {other}: {Answer<FriendActionOutcome>(done => client.SendFriendRequest(other, done))}");
        TrackDefinition track = ContentRegistry.Tracks[0];
        string key = RecordKey.For(track, track.DefaultStage, track.DefaultStage.ReversedByDefault);
        Publish(key, track);
        Await(() => !client.IsSyncing, "the upload");
        Say($"publishes {seconds:F1} s on {key}");

        LeaderboardRow theirs = null;
        Await(() =>
        {
            Thread.Sleep(TimeSpan.FromSeconds(PauseBetweenLooks));
            client.InvalidateLeaderboardCache("waiting for a friend");
            theirs =
                Answer<BoardPage>(done => client.FetchBoardTop(drift: false, key, null, "friends", done))?.Rows.Find(row => !row.is_me);
            return theirs != null;
        }, "the friend's time");
        GhostRun ghost = GhostCar.ReadGhost(Answer<byte[]>(done => client.DownloadLeaderboardGhost(theirs.ghost_path, done)));
        Say($"fetches the ghost of {theirs.username}: rank {theirs.rank}, {theirs.time_ms} ms, "
            + $"{ghost.Metadata.CarId}, {ghost.Frames.Length} frames");
        return theirs.username == other ? 0 : 1;
    }

    static void Say(string deed) => Console.WriteLine($"{LocalPlayerProfile.Handle} {deed}");

    static void Await(Func<bool> holds, string what)
    {
        for (double giveUp = Time.Real + PatienceSeconds; !holds(); Thread.Sleep(5))
        {
            if (Time.Real > giveUp) throw new UsageException($"Waited in vain for {what}.");
            GameLoop.Advance(0.005f);
        }
    }

    static T Answer<T>(Action<Action<T>> ask)
    {
        List<T> answers = [];
        ask(answers.Add);
        Await(() => answers.Count > 0, "an answer");
        return answers[0];
    }

    /// <summary>The ghost of a run down the middle of a track's first stage.</summary>
    public static byte[] DownTheMiddle(TrackDefinition track, CarDefinition car, float seconds)
    {
        TrackStageDefinition stage = track.DefaultStage;
        int steps = Maths.RoundToInt(seconds / Time.Step);
        GhostRecorder.Sample At(int step)
        {
            float along = stage.CenterlineStart + (stage.CenterlineEnd - stage.CenterlineStart) * (float)step / steps;
            int point = Math.Min((int)along, stage.CenterlineEnd - 1);
            return new(Vector3.Lerp(track.RacedCenterline[point], track.RacedCenterline[point + 1], along - point), Quaternion.Identity);
        }
        GhostRecorder.Sample[] samples = [.. Enumerable.Range(0, steps + 1).Select(At)];
        return GhostRecorder.BuildGhostBytes(GhostRecorder.CaptureMetadataFor(car), [], samples);
    }

    /// <summary>Stores such a run as a personal best, and offers it.</summary>
    void Publish(string key, TrackDefinition track)
    {
        CarDefinition car = ContentRegistry.Cars[(int)seconds % ContentRegistry.Cars.Length];
        byte[] ghost = DownTheMiddle(track, car, seconds);
        File.WriteAllBytes(GhostRecorder.CarGhostFilePath(key, car.Id), ghost);
        LocalRecords.SetBestTime(key, car.Id, seconds, GhostFormat.IdOf(ghost));
        StageRecordPublish.OfferTime(key, car.Id, seconds);
    }
}
