using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Tools;

/// <summary>
/// Frames from the replay of a drive of some seconds. Options: those of a drive, --frames, and --camera auto|tv|chase|bonnet.
/// </summary>
public sealed class ReplaySubject : IPictureSubject
{
    const int Columns = 10;

    public string Name => "replay";
    public string Example => "akebi-s1+60s --rivals 3";
    public Int2 Size => new(200, 400);

    /// <summary>Drives with replays switched on, and ends the run after some seconds unless the line comes first.</summary>
    public static TestDrive Record(DriveSetup setup, float seconds)
    {
        TestDrive drive = TestDrive.Open(setup);
        LastRaceReplayManager.PlayerReplaysEnabled = true;
        drive.StartAutopilot(cornerBias: 1f);
        while (drive.IsUnderWay && drive.StageSeconds < seconds) GameLoop.Advance(Time.Step);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        while (drive.Manager.CurrentState != GameState.Finished) GameLoop.Advance(Time.Step);
        return drive;
    }

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+');
        if (!float.TryParse(parts.ElementAtOrDefault(1)?.TrimEnd('s') ?? "60", out float seconds))
            throw new UsageException($"Expected a stage and seconds, as in replay:{Example}.");
        Record(DriveSetup.From(parts[0], arguments), seconds);
        foreach (Canvas canvas in Canvases.Running.ToArray()) canvas.Enabled = false;

        LastRaceReplayManager replay = LastRaceReplayManager.Instance;
        replay.BeginPlayback();
        replay.SetCameraMode(arguments.Get("camera", ReplayCameraMode.Auto));
        int frames = arguments.Get("frames", 30);
        var pictures = new List<Texture>();
        while (pictures.Count < frames)
        {
            while (replay.PlaybackTime < replay.Recording.Duration * (pictures.Count + 0.5f) / frames) GameLoop.Advance(Time.Step);
            Pictures.DrawFrame(Time.Step);
            pictures.Add(Pictures.Capture(Time.Step));
        }
        return Pictures.Sheet(pictures, Math.Min(frames, Columns));
    }
}
