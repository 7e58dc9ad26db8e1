/*
 * Starts one job in a booted game and plays it frame by frame until a condition holds. Start comes
 * first and Leave last, after which the same visit can start another job. The Drive methods end in
 * DriveUntil, which steers, plays a frame and adds up the warned time. Steer notices when the
 * player's car has changed and has SitDown put a driver in the new one.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>How a job is driven: lifting for bends, flat out on grip, sliding every bend, or swerving too.</summary>
public enum Manner { Careful, Steady, Sliding, Wild }

/// <summary>The real game late in its season, with one row of the job table put on the board and started.</summary>
public sealed class JobVisit
{
    const float CarefulPace = 0.75f, SwerveMetres = 6f, SwerveSeconds = 2.4f, LongestJobSeconds = 600f;

    CarController_V2 driven;
    Person person;

    public JobVisit(Arguments arguments) =>
        Player = ScriptedPlayer.Boot(arguments.With("screen", "VuviriCityMap").With("save", PreparedSaves.Late));

    public ScriptedPlayer Player { get; }
    public SideWorkOffer Offer { get; private set; }
    public Manner Manner { get; set; } = Manner.Steady;

    /// <summary>With a device a beginner drives, who holds the throttle down, and no manner counts.</summary>
    public InputDevice? Device { get; init; }

    /// <summary>Of the leg with the load: how often the truck touched a wall, and how long a warning stood on the screen.</summary>
    public int Touches { get; private set; }
    public float WarnedSeconds { get; private set; }
    public static PartsRunDirector Director => PartsRunDirector.Instance;
    public bool HasEnded => Player.CurrentScreen == typeof(PostRaceScreenView);

    /// <summary>Returns with the car standing in its first place.</summary>
    public JobVisit Start(string courseId, Action<SideWorkOffer> change = null)
    {
        if (!JobCourseTable.TryResolve(courseId, out JobCourse row))
            throw new UsageException(
                $"\"{courseId}\" is none of: {string.Join(", ", JobCourseTable.Instance.courses.Select(c => c.CourseId))}.");
        Offer = OfferFor(row);
        change?.Invoke(Offer);
        (Touches, WarnedSeconds) = (0, 0f);
        // The board is emptied first, so this offer is the only one on it when Launch looks for
        // its id.
        SideWork.Data.offers.Clear();
        SideWork.Data.offers.Add(Offer);
        if (!MapCareerEvents.Launch(Offer.id)) throw new PlayException($"{courseId} did not start.");
        // Either of the two may be running the job, so the wait ends with whichever becomes active
        // first.
        Player.WaitUntil(() => Director.SessionActive || CarDeliveryEnds.Instance.Active, "the job to be staged").Settle();
        return this;
    }

    /// <summary>
    /// The results screen ends this too, so a caller can't take it for granted that the phase was
    /// reached.
    /// </summary>
    public JobVisit DriveTo(PartsRunPhase phase) => DriveUntil(() => Director.Phase == phase);

    public JobVisit DriveToTheEnd() => DriveUntil(() => HasEnded);

    public JobVisit DriveFor(float seconds)
    {
        float end = Time.Now + seconds;
        return DriveUntil(() => Time.Now >= end);
    }

    /// <summary>Or until the results show.</summary>
    public JobVisit DriveUntil(Func<bool> done)
    {
        // The condition is tested before the first frame, so one that already holds plays none.
        // The limit counts from zero in each call: DriveFor(700) would throw once past 600
        // seconds, however short the drives before it.
        for (float driven = 0f; !done() && !HasEnded; driven += Player.FrameSeconds)
        {
            if (driven > LongestJobSeconds) throw new PlayException("The job never ended. " + Director.Describe());
            Steer();
            Player.Frame();
            if (Director is { Phase: PartsRunPhase.ReturnDrive, Cargo.RiskCue: not null }) WarnedSeconds += Player.FrameSeconds;
        }
        return this;
    }

    public JobVisit Leave()
    {
        // The wait for the active run to be gone lets the next Start begin from a clean state.
        Player.Settle().Navigator.EndRun();
        Player.WaitUntil(() => StoryRaceContext.Active == null, "the run to be left").Settle();
        return this;
    }

    static SideWorkOffer OfferFor(JobCourse row)
    {
        JobPlaces.Load(row.Track.Id).TryPlace(row.PlaceA, out JobPlace start);
        // Only for a car delivery does the direction not matter. A car pickup is CarPickup one way
        // and Collect otherwise; any other kind is PartsDelivery one way and PartsRun otherwise.
        SideWorkKind kind = (row.Kind, row.IsOneWay) switch
        {
            (JobCourseKind.CarDelivery, _) => SideWorkKind.Delivery,
            (JobCourseKind.CarPickup, true) => SideWorkKind.CarPickup,
            (JobCourseKind.CarPickup, false) => SideWorkKind.Collect,
            (_, true) => SideWorkKind.PartsDelivery,
            _ => SideWorkKind.PartsRun,
        };
        return new SideWorkOffer
        {
            id = SideWork.IdPrefix + row.CourseId,
            kind = (int)kind,
            trackId = row.Track.Id,
            stageId = start.stageId,
            placeA = row.IsOneWay ? row.PlaceA : null,
            placeB = row.IsOneWay ? row.PlaceB : null,
            tier = 5,
            drawnUtc = StoryClock.NowUnixSeconds,
            lifeSeconds = (int)TimeSpan.SecondsPerDay,
        };
    }

    /// <summary>
    /// Does nothing while there is no player car. A person, once seated, takes over entirely, and
    /// the settings below are then not reached.
    /// </summary>
    void Steer()
    {
        if (GameManager.Instance.PlayerCar is not { } car) return;
        if (car != driven) SitDown(car);
        person?.Act(Player.FrameSeconds);
        if (person != null) return;
        var driver = car.Node.Get<SimpleDriver>();
        // The way out is driven steadily whatever the manner, so that manners differ only after
        // it.
        Manner now = Director.Phase == PartsRunPhase.Outbound ? Manner.Steady : Manner;
        driver.pace = now == Manner.Careful ? CarefulPace : SimpleDriver.FlatOut;
        // This leans on the order of the enum: Sliding and Wild both compare as at least Sliding.
        driver.cornerBias = now >= Manner.Sliding ? 1f : 0f;
        // The sign of a sine makes the lane jump rather than glide: with a period of 2.4 s it is
        // +6 m at 0.6 s and -6 m at 1.8 s.
        driver.lane = now == Manner.Wild ? SwerveMetres * Maths.Sign(MathF.Sin(Maths.Tau * Director.ReturnSeconds / SwerveSeconds)) : 0f;
    }

    void SitDown(CarController_V2 car)
    {
        driven = car;
        // The handler stays on the car and looks at the phase at each hit, so hits outside the
        // return drive add 0. Remembering the car in the field keeps Steer from adding a handler
        // every frame.
        car.WallHit += (_, _) => Touches += Director.Phase == PartsRunPhase.ReturnDrive ? 1 : 0;
        person = Device is { } device ? Person.AtTheWheel(device) : null;
        if (person == null) car.Node.GetOrAdd<SimpleDriver>();
    }
}
