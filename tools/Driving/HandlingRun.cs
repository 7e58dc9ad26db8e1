/*
 * Drives one car over a stretch of road and records its state after each physics step.
 * HandlingExercise describes the stretch, either a built test road or a stage, and may carry a
 * script for the thumb. The constructor of HandlingRun does the whole run: it seats the car, gives
 * it a person, a ScriptedThumb or the simple driver, advances the game until the stretch or the
 * time is used up, and fills Samples and Label. Afterwards the object is only a record, for the
 * car is gone.
 */
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>One car's way through one exercise, step by step.</summary>
public sealed class HandlingRun
{
    /// <summary>
    /// Distance is counted from the start of the exercise, while Place is the position on the
    /// ground plane. Thumb is the sideways part alone, from whoever steers.
    /// </summary>
    public readonly record struct Sample(
        float Time, float Distance, Vector2 Place, float Heading, float Kmh, float BodySlip, float Thumb, float Lateral,
        float Braking, float Cornering, bool AtWall);

    const float LongestSeconds = 240f;

    public HandlingRun(HandlingExercise exercise, CarDefinition definition, Arguments arguments)
    {
        int build = arguments.Has("tuned") ? CarUpgradePlan.MaxStageIndex : 0;
        bool wet = arguments.Has("wet");
        float bias = arguments.Get("bias", 0f), pace = arguments.Has("lift") ? 1f : SimpleDriver.FlatOut;
        // Only --late puts a person at the controls, and that needs a Seat, which is disposed of
        // when the constructor ends. Otherwise the car is put on the road directly and this method
        // has to destroy it.
        using var seat = arguments.Has("late") ? new Seat(definition, build, wet, exercise.Road, exercise.Start, exercise.EntryKmh) : null;
        var car = seat?.Car ?? Seat.PutOnRoad(definition, build, wet, exercise.Road, exercise.Start, exercise.EntryKmh);
        // A script moves only the thumb, so the speed is set here, in m/s: 80 km/h becomes 22.2.
        if (exercise.Script != null) car.SetTargetSpeed(exercise.EntryKmh / 3.6f);
        var person = seat == null ? null
            : new Person(seat, arguments.Get("device", InputDevice.Keys), arguments.Get("late", 220f) / 1000f, slides: bias > 0f);
        // The simple driver is added only if there is neither a script nor a person, so that it
        // doesn't steer against them.
        var driver = exercise.Script == null && seat == null ? car.Node.Add(new SimpleDriver { cornerBias = bias, pace = pace }) : null;
        var thumb = exercise.Script != null ? car.Node.Add(new ScriptedThumb { Script = exercise.Script }) : null;

        // Summed step by step, since the road's own distance wraps at the seam of a loop.
        float driven = 0f, length = exercise.End - exercise.Start;
        // Whichever comes first ends the run. The "thumb" exercise is 380 m long, about 17 s at
        // its 80 km/h, so its limit of 6 s ends it before the road does.
        for (float time = 0f; driven < length && time < MathF.Min(LongestSeconds, exercise.Seconds); time += Time.Step)
        {
            person?.Act(Time.Step);
            GameLoop.Advance();
            // The step is measured from where the sum says the car was to where it is now, so
            // rolling backwards takes metres off again.
            driven += exercise.Road.SignedDistanceDelta(exercise.Start + driven, car.RoadDistance);
            Samples.Add(new(
                time, driven, car.Rigidbody.Position.XZ, Turn.Heading(car.Rigidbody.Rotation.Forward), car.SpeedKmh,
                car.BodyDriftAngle, person?.Steering ?? (driver?.Thumb ?? thumb.Thumb).X, car.LateralOffset,
                    car.AdaptiveCornerDeceleration + car.WallScrapeDeceleration,
                car.AppliedGripAcceleration, car.IsWallScraping));
        }
        float atWalls = Samples.Count(sample => sample.AtWall) * Time.Step;
        // Needs at least one sample, so an exercise must have its End beyond its Start and some
        // time to run.
        Label = $"{definition.Id} {definition.drivetrain}  {Samples[^1].Time:0.00} s, {atWalls:0.0} s at walls";
        if (seat == null) car.Node.DestroyNow();
    }

    public string Label { get; }
    public List<Sample> Samples { get; } = [];

    /// <summary>Moves a thumb by the clock, whatever the car does, through the lag and curve of the touch controls.</summary>
    sealed class ScriptedThumb : Component
    {
        /// <summary>
        /// Kept from step to step, since the lag of the pad depends on what went before.
        /// </summary>
        BotInputResponse pad;
        float time;

        public Func<float, Vector2> Script { get; init; }
        public Vector2 Thumb { get; private set; }

        protected override int Order => HookOrder.Input;

        protected override void OnPhysicsStep()
        {
            var car = Node.Get<CarController_V2>();
            // The clock moves on before the script is asked, so the first call gets one step's
            // time and not 0.
            Thumb = Script(time += Time.Step);
            // The pad gets the upward push as slide intent, while the handling bias below takes
            // the thumb's own value.
            pad.Step(
                Thumb.WithY(ArcadeHandlingMath.SlideIntent(Thumb.Y)), SteerInputProfileSettings.LoadDefault().touch,
                UISteeringJoystick.BotPadRate, UISteeringJoystick.BotPadSmoothing, Time.Step);
            car.SetSteeringInput(pad.Steering);
            car.SetHandlingBias(Thumb.Y);
            car.SetSlideCommit(pad.Commitment);
        }
    }
}

/// <summary>A stretch of road, and either a script for the thumb or none, which leaves the driving to the simple driver.</summary>
public sealed record HandlingExercise(RaceTrack Road, float Start, float End, float EntryKmh, float Seconds = float.MaxValue)
{
    public Func<float, Vector2> Script { get; init; }

    /// <summary>
    /// Names other than the four fixed ones are taken for stages, so a new exercise needs its case
    /// above the last.
    /// </summary>
    public static HandlingExercise Named(string name) => name switch
    {
        "hairpin" => On(new TestRoad().Straight(130f, -0.06f).Bend(16f, 180f, -0.06f).Straight(110f, -0.06f), 100f),
        "s" => On(new TestRoad().Straight(90f).Bend(35f, 80f).Straight(10f).Bend(35f, -100f).Straight(90f), 100f),
        "fast" => On(new TestRoad().Straight(120f).Bend(110f, -75f).Straight(120f), 160f),
        "thumb" => new(new TestRoad { HalfWidth = 24f }.Straight(400f).Spawn(), 10f, 390f, 80f, Seconds: 6f) { Script = FlickAndCatch },
        _ => OnStage(name),
    };

    /// <summary>Turn in, push up into a slide, throw it over to the other side, let it straighten.</summary>
    static Vector2 FlickAndCatch(float time) => time switch
    {
        < 0.5f => new(0f, 0f),
        < 1.1f => new(0.35f, 0f),
        < 1.8f => new(0.5f, 1f),
        < 3.8f => new(-0.9f, 1f),
        < 4.4f => new(0.6f, -1f),
        _ => new(0f, 0f),
    };

    /// <summary>
    /// Leaves 10 m of road free at both ends, so the car neither starts nor finishes at the very
    /// edge of the spline.
    /// </summary>
    static HandlingExercise On(TestRoad layout, float entryKmh)
    {
        var road = layout.Spawn();
        return new(road, 10f, road.SplineLength - 10f, entryKmh);
    }

    /// <summary>A whole stage from a standing start, or with "+metres" a flying stretch of it.</summary>
    static HandlingExercise OnStage(string name)
    {
        const float Stretch = 500f, FlyingKmh = 90f;
        string[] parts = name.Split('+', 2);
        var road = RoadView.SpawnStage(parts[0])
            ?? throw new UsageException($"\"{name}\" is neither hairpin, s, fast, thumb nor a stage.");
        float start = road.RaceStartDistance, end = road.RaceEndDistance - 5f;
        // If the stage runs from 50 to 2995 m, "+1200" gives 1250 to 1750 m at 90 km/h, "+2900"
        // stops short at 2995 m, and "+5000" is held to the last 10 m. Text that is no number
        // gives the whole stage from a standstill.
        return parts is [_, var text] && float.TryParse(text, out float metres)
            ? new(road, MathF.Min(start + metres, end - 10f), MathF.Min(start + metres + Stretch, end), FlyingKmh)
            : new(road, start, end, 0f);
    }
}
