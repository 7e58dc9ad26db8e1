using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Tools;

/// <summary>
/// Frames of a race against the ghost of a drive just before. Options: those of a drive, --delay SECONDS, --frames, --every.
/// </summary>
public sealed class GhostSubject : IPictureSubject
{
    public string Name => "ghost";
    public string Example => "vuzezad-s1 --delay 0.3";
    public Int2 Size => new(270, 540);

    public Texture Draw(string what, Arguments arguments)
    {
        (int frames, float every, DriveSetup setup) =
            (arguments.Get("frames", 7), arguments.Get("every", 2f), DriveSetup.From(what, arguments));
        SelectionState.SelectedCar = setup.Car;
        TestDrive drive = ReplaySubject.Record(setup, frames * every + 1f);
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), GhostRecorder.Instance.BuildGhostBytes(), "EARLIER");

        float delay = arguments.Get("delay", 0f);
        drive.Start(setup, race => (race.UsesGhost, race.GhostStartDelay) = (true, delay));
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        drive.StartAutopilot(cornerBias: 0f);
        // Without a delay the player is held back instead, so that the ghost is seen ahead.
        drive.Car.ExternalDrivePowerMultiplier = delay > 0f ? 1f : 0.8f;

        return Pictures.Sheet([.. Enumerable.Range(0, frames).Select(_ =>
        {
            GameLoop.AdvanceFor(every);
            Pictures.DrawFrame();
            return Pictures.Capture();
        })], frames);
    }
}
