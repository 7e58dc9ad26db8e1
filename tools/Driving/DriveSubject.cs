using Vantor.Engine.UI;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// The game's picture after some seconds of a race, counted from GO, or with --from spawn or --from finish (100 m before the line).
/// Options: those of a drive, and --drift, --nitro, --bonnet, --bare (no HUD).
/// </summary>
public sealed class DriveSubject : IPictureSubject
{
    enum Moment { Go, Spawn, Finish }

    /// <summary>Drawn before the picture, for whatever settles only while it is seen.</summary>
    const int LeadInFrames = 3;

    const float NitroSeconds = 0.6f, FinishRunUp = 100f, RunUpSpeed = 22f;

    public string Name => "drive";
    public string Example => "vuzezad-s1+20s";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+');
        if (!float.TryParse(parts.ElementAtOrDefault(1)?.TrimEnd('s') ?? "0", out float seconds))
            throw new UsageException($"Expected a stage and seconds, as in drive:{Example}.");
        TestDrive drive = TestDrive.Open(DriveSetup.From(parts[0], arguments));
        if (arguments.Has("bonnet")) drive.ChaseCamera.CycleView();
        Moment from = arguments.Get("from", Moment.Go);
        if (from != Moment.Spawn) drive.StartAutopilot(cornerBias: arguments.Has("drift") ? 1f : 0f);
        if (from == Moment.Finish) MoveFieldOn(drive.Road.RaceLength - FinishRunUp);
        GameLoop.AdvanceFor(seconds);
        if (arguments.Has("nitro"))
        {
            drive.Car.TryActivateNitro();
            GameLoop.AdvanceFor(NitroSeconds);
        }
        if (arguments.Has("bare")) HideCanvases();
        for (int i = 0; i < LeadInFrames; i++) Pictures.DrawFrame();
        return Pictures.Capture();
    }

    // In steps, since on a loop a jump of more than half a lap would count backwards.
    static void MoveFieldOn(float metres)
    {
        const int Steps = 4;
        for (int step = 0; step < Steps; step++)
        {
            foreach (CarController_V2 car in RaceSession.Instance.Entrants.Select(entrant => entrant.Car))
                car.TeleportToDistance(car.Road.AdvanceRaceDistance(car.RoadDistance, metres / Steps), RunUpSpeed, car.LateralOffset);
            GameLoop.Advance(Time.Step);
        }
    }

    static void HideCanvases()
    {
        foreach (Canvas canvas in Canvases.Running.ToArray()) canvas.Enabled = false;
    }
}
