using Vantor.AI;
using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// The game's picture after some seconds of a race, counted from GO, or with --from spawn or --from finish (100 m before the line).
/// With --from pass, the seconds count from the moment at which a rival draws level; with --from behind, from one at which the player is
/// rolling close behind him.
/// Options: those of a drive, and --drift, --nitro, --answer (a rival is about to fire his), --wall (--entrant N hits the barrier),
/// --shift (the next drop in gear), --bonnet, --bare (no HUD), --hands keys|gamepad (a beginner drives), --strip FRAMES --every SECONDS (from that moment on), --look worn|slammed|wide|small|rake|dressed,
/// --beside DEGREES --away METRES --entrant N (a camera that rides along; 0 looks the car in the face, and 90 sees its right side).
/// </summary>
public sealed class DriveSubject : IPictureSubject
{
    enum Moment { Go, Spawn, Finish, Pass, Behind }

    /// <summary>Drawn before the picture, for whatever settles only while it is seen.</summary>
    const int LeadInFrames = 3;

    const float NitroSeconds = 0.6f, FinishRunUp = 100f, RunUpSpeed = 22f, SwerveSpeed = 9f, LongestWait = 20f, CloseBehind = 5f;

    public string Name => "drive";
    public string Example => "vuzezad-s1+20s";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+');
        if (!float.TryParse(parts.ElementAtOrDefault(1)?.TrimEnd('s') ?? "0", out float seconds))
            throw new UsageException($"Expected a stage and seconds, as in drive:{Example}.");
        TestDrive drive = TestDrive.Open(DriveSetup.From(parts[0], arguments));
        if (arguments.Has("look"))
        {
            var stock = SelectionState.GetVisualCustomization(drive.Car.AppliedDefinition);
            CarVisualCustomizationApplicator.ApplyAll(drive.Car, LookSubject.LookNamed(arguments.Get("look", ""))(stock));
        }
        if (arguments.Has("bonnet")) drive.ChaseCamera.CycleView();
        if (arguments.Has("beside")) RideBeside(drive, arguments);
        Moment from = arguments.Get("from", Moment.Go);
        if (from == Moment.Pass) AwaitPass(drive);
        else if (from == Moment.Behind) TrialRace.SetOff(drive, drive.Setup, PlayerSkill.Regular, behind: -CloseBehind);
        else if (arguments.Has("hands"))
        {
            Person.AtTheWheel(arguments.Get("hands", InputDevice.Keys)).TakeOver();
            drive.Manager.StartAtOnce();
        }
        else if (from != Moment.Spawn) drive.StartAutopilot(cornerBias: arguments.Has("drift") ? 1f : 0f);
        if (from == Moment.Finish) MoveFieldOn(drive.Road.RaceLength - FinishRunUp);
        GameLoop.AdvanceFor(seconds);
        if (arguments.Has("nitro"))
        {
            drive.Car.TryActivateNitro();
            if (!arguments.Has("strip")) GameLoop.AdvanceFor(NitroSeconds);
        }
        if (arguments.Has("answer")) AwaitAnswer(RaceSession.Instance.Bots[0]);
        if (arguments.Has("wall")) SwerveIntoWall(RaceSession.Instance.Entrants[arguments.Get("entrant", 0)].Car);
        if (arguments.Has("shift")) AwaitDownshift(drive.Car);
        if (arguments.Has("bare")) HideCanvases();
        for (int i = 0; i < LeadInFrames; i++) Pictures.DrawFrame();
        return arguments.Has("strip") ? Strip(arguments.Get("strip", 8), arguments.Get("every", 0.06f)) : Pictures.Capture();
    }

    static void RideBeside(TestDrive drive, Arguments arguments)
    {
        const float Height = 0.55f, FieldOfView = 60f;
        (float degrees, float away) = (arguments.Get("beside", 90f), arguments.Get("away", 4f));
        Node car = RaceSession.Instance.Entrants[arguments.Get("entrant", 0)].Car.Node;
        drive.ChaseCamera.ExternalShot = (out Vector3 position, out Quaternion rotation, out float fov) =>
        {
            Vector3 wheels = car.Position + Vector3.Up * Height;
            Vector3 side = Turn.AboutUp(Turn.Heading(car.Forward) + degrees).Forward;
            (position, rotation, fov) = (wheels + side * away, Turn.Look(-side), FieldOfView);
            return true;
        };
    }

    static Texture Strip(int frames, float every)
    {
        // Between pictures far apart, only the last moment is drawn: the rest would show nobody anything.
        const float FrameSeconds = 1f / 60f, LongestSeen = 0.15f;
        var pictures = new List<Texture>();
        while (pictures.Count < frames)
        {
            pictures.Add(Pictures.Capture(FrameSeconds));
            float seconds = every - FrameSeconds;
            if (every > LongestSeen)
            {
                GameLoop.AdvanceFor(seconds - LongestSeen);
                seconds = LongestSeen;
            }
            for (; seconds > FrameSeconds / 2f; seconds -= FrameSeconds) Pictures.DrawFrame(FrameSeconds);
        }
        return Pictures.Sheet(pictures, frames);
    }

    static void AwaitPass(TestDrive drive)
    {
        const float Behind = 8f;
        BotDriver rival = TrialRace.SetOff(drive, drive.Setup, PlayerSkill.Novice, Behind).Cars[1].Entrant.Bot;
        while (FinishLineTrigger.IsRunUnderWay && !(rival.IsPassing && rival.PlayerGap < 0f)) GameLoop.Advance();
    }

    static void SwerveIntoWall(CarController_V2 car)
    {
        for (float seconds = 0f; seconds < LongestWait && !car.IsWallScraping; seconds += Time.Step)
        {
            car.Rigidbody.Velocity = car.Node.Forward * RunUpSpeed + car.Node.Right * SwerveSpeed;
            GameLoop.Advance(Time.Step);
        }
    }

    static void AwaitAnswer(BotDriver rival)
    {
        rival.NitroPilot.RequestAnswer();
        for (float seconds = 0f; seconds < LongestWait && !rival.NitroPilot.WindingUp; seconds += Time.Step) GameLoop.Advance(Time.Step);
    }

    static void AwaitDownshift(CarController_V2 car)
    {
        for ((float seconds, int gear) = (0f, car.Gear); seconds < LongestWait && car.Gear >= gear; seconds += Time.Step)
        {
            gear = car.Gear;
            GameLoop.Advance(Time.Step);
        }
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
