using Vantor.Data;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>One car's way through one exercise, step by step.</summary>
public sealed class HandlingRun
{
    public readonly record struct Sample(
        float Time, float Distance, Vector2 Place, float Heading, float Kmh, float BodySlip, float Thumb, float Lateral,
        float Braking, float Cornering, bool AtWall);

    const float LongestSeconds = 240f;

    public HandlingRun(HandlingExercise exercise, CarDefinition definition, Arguments arguments)
    {
        var car = EnterExercise(exercise, definition, arguments);
        float bias = arguments.Get("bias", 0f), pace = arguments.Has("lift") ? 1f : SimpleDriver.FlatOut;
        float late = arguments.Get("late", -1f);
        var driver = exercise.Script == null ? car.Node.Add(new SimpleDriver { cornerBias = bias, pace = pace }) : null;
        var thumb = driver == null ? car.Node.Add(new ScriptedThumb { Script = exercise.Script, OnKeys = arguments.Has("keys") }) : null;
        var person = driver != null && late >= 0f
            ? car.Node.Add(new LateThumb(driver, late / 1000f, 1f / arguments.Get("fps", 60f), arguments.Has("keys")))
            : null;

        // Summed step by step, since the road's own distance wraps at the seam of a loop.
        float driven = 0f, length = exercise.End - exercise.Start;
        for (float time = 0f; driven < length && time < MathF.Min(LongestSeconds, exercise.Seconds); time += Time.Step)
        {
            GameLoop.Advance();
            driven += exercise.Road.SignedDistanceDelta(exercise.Start + driven, car.RoadDistance);
            Samples.Add(new(
                time, driven, car.Rigidbody.Position.XZ, Turn.Heading(car.Rigidbody.Rotation.Forward), car.SpeedKmh,
                car.BodyDriftAngle, (person?.Thumb ?? driver?.Thumb ?? thumb.Thumb).X, car.LateralOffset,
                    car.AdaptiveCornerDeceleration + car.WallScrapeDeceleration,
                car.AppliedGripAcceleration, car.IsWallScraping));
        }
        float atWalls = Samples.Count(sample => sample.AtWall) * Time.Step;
        Label = $"{definition.Id} {definition.drivetrain}  {Samples[^1].Time:0.00} s, {atWalls:0.0} s at walls";
        car.Node.DestroyNow();
    }

    public string Label { get; }
    public List<Sample> Samples { get; } = [];

    static CarController_V2 EnterExercise(HandlingExercise exercise, CarDefinition definition, Arguments arguments)
    {
        var car = CarRig.SpawnBare();
        car.ApplyDefinition(definition);
        if (arguments.Has("tuned")) car.ApplyUpgrades(CarUpgradePlan.For(definition).FullBuild());
        car.SetWetness(arguments.Has("wet") ? 1f : 0f);
        if (exercise.Script != null) car.SetTargetSpeed(exercise.EntryKmh / 3.6f);
        car.SetRoad(exercise.Road);
        car.TeleportToDistance(exercise.Start, exercise.EntryKmh / 3.6f);
        while (car.Gear < car.MaximumGear && car.CurrentGearTopSpeed < car.ActualSpeed) car.ShiftUp();
        return car;
    }

    /// <summary>Moves a thumb by the clock, whatever the car does, through the lag and curve of the touch controls.</summary>
    sealed class ScriptedThumb : Component
    {
        BotInputResponse pad;
        float time;

        public Func<float, Vector2> Script { get; init; }
        public bool OnKeys { get; init; }
        public Vector2 Thumb { get; private set; }

        protected override int Order => HookOrder.Input;

        protected override void OnPhysicsStep()
        {
            var car = Node.Get<CarController_V2>();
            Thumb = Script(time += Time.Step);
            var settings = SteerInputProfileSettings.LoadDefault();
            pad.Step(
                Thumb.WithY(ArcadeHandlingMath.SlideIntent(Thumb.Y)), OnKeys ? settings.keyboard : settings.touch,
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

    public static HandlingExercise Named(string name) => name switch
    {
        "hairpin" => On(new TestRoad().Straight(130f, -0.06f).Bend(16f, 180f, -0.06f).Straight(110f, -0.06f), 100f),
        "s" => On(new TestRoad().Straight(90f).Bend(35f, 80f).Straight(10f).Bend(35f, -100f).Straight(90f), 100f),
        "fast" => On(new TestRoad().Straight(120f).Bend(110f, -75f).Straight(120f), 160f),
        "taps" => new(new TestRoad { HalfWidth = 24f }.Straight(400f).Spawn(), 10f, 390f, 110f, Seconds: 6f) { Script = TapTwice },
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

    /// <summary>The same short tap with the thumb low and high, as without and with W.</summary>
    static Vector2 TapTwice(float time) => new(time % 3f is > 1.5f and < 1.65f ? 1f : 0f, time < 3f ? 0f : 1f);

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
            ?? throw new UsageException($"\"{name}\" is neither hairpin, s, fast, thumb, taps nor a stage.");
        float start = road.RaceStartDistance, end = road.RaceEndDistance - 5f;
        return parts is [_, var text] && float.TryParse(text, out float metres)
            ? new(road, MathF.Min(start + metres, end - 10f), MathF.Min(start + metres + Stretch, end), FlyingKmh)
            : new(road, start, end, 0f);
    }
}
