using Vantor.Track;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Tools;

/// <summary>A person's way down a stage in a car of a certain build, and what became of car and picture.</summary>
public sealed class PersonRun
{
    const float FrameSeconds = Time.Step, LongestRun = 400f, SlowKmh = 25f, Stopped = 5f, Swing = 3f, PlainBend = 0.006f;

    float cameraHeading, cameraTurn, lastTurningPoint, slowSeconds;

    public PersonRun(LevelTrack road, CarDefinition definition, int build, bool wet, Func<Seat, Person> seatDown)
    {
        using var seat = new Seat(definition, build, wet, road, road.RaceStartDistance);
        CarController_V2 car = seat.Car;
        Camera camera = seat.Camera;
        car.WallHit += (side, severity) =>
        {
            (Hits, HardestHit) = (Hits + 1, MathF.Max(HardestHit, severity));
            if (side * car.UpcomingCurvature < -PlainBend) WideHits++;
        };
        GameLoop.Advance(FrameSeconds);
        uint teleports = car.TeleportRevision;
        cameraHeading = lastTurningPoint = Turn.Heading(camera.Node.Forward);
        Person person = seatDown(seat);
        while (car.TrackProgress < 1f && Seconds < LongestRun)
        {
            person.Act(FrameSeconds);
            GameLoop.Advance(FrameSeconds);
            Seconds += FrameSeconds;
            if (car.IsWallScraping) WallSeconds += FrameSeconds;
            if (person.Eyes.IsBlind) BlindSeconds += FrameSeconds;
            WorstSlip = MathF.Max(WorstSlip, MathF.Abs(car.BodyDriftAngle));
            slowSeconds = car.SpeedKmh < SlowKmh ? slowSeconds + FrameSeconds : 0f;
            if (slowSeconds is > Stopped and < Stopped + FrameSeconds) Stops++;
            WatchCamera(Turn.Heading(camera.Node.Forward));
        }
        Resets = (int)(car.TeleportRevision - teleports);
        Metres = car.TrackProgress * road.RaceLength;
    }

    public float Seconds { get; private set; }
    public float Metres { get; }
    public float WallSeconds { get; private set; }
    public float HardestHit { get; private set; }
    public float WorstSlip { get; private set; }
    public int Hits { get; private set; }

    /// <summary>Those at the outside of a bend.</summary>
    public int WideHits { get; private set; }
    public int Stops { get; private set; }
    public int Resets { get; }

    /// <summary>In which the place that he wanted to look at was not in the picture.</summary>
    public float BlindSeconds { get; private set; }

    /// <summary>How often the picture swung back by more than a few degrees.</summary>
    public int Swings { get; private set; }

    void WatchCamera(float heading)
    {
        cameraHeading += DeltaAngle(cameraHeading, heading);
        float since = cameraHeading - lastTurningPoint;
        if (since * cameraTurn < 0f && MathF.Abs(since) <= Swing) return;
        if (since * cameraTurn < 0f) Swings++;
        (lastTurningPoint, cameraTurn) = (cameraHeading, Sign(since));
    }
}
