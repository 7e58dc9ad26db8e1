namespace Vantor.Data;

/// <summary>
/// Makes a rival from a seed and a difficulty. All of it comes from one sequence of draws, so a rival keeps their car
/// from one visit to the next; and so adding, removing or moving a draw changes every rival that players know.
/// </summary>
public static partial class RivalGenerator
{
    const uint SlotSeedStep = 0x9E3779B1;

    static readonly BotRaceArc[] EarlyArcs =
        [BotRaceArc.Auto, BotRaceArc.Steady, BotRaceArc.FastStarter, BotRaceArc.Unstable, BotRaceArc.PressureBreaker];

    static readonly BotRaceArc[] LateArcs =
        [BotRaceArc.Auto, BotRaceArc.Steady, BotRaceArc.LatePusher, BotRaceArc.ComebackDriver, BotRaceArc.FrontRunner];

    /// <summary>0 for the first tier, 1 for the last.</summary>
    public static float CareerDifficulty01(int tier, int tierCount) => tierCount < 2 ? 1 : Maths.InverseLerp(1, tierCount, tier);

    public static GeneratedRivalSheet? Create(
        string contextKey, int slot, float difficulty01, string? displayName = null, CarDefinition? car = null)
    {
        int seed = BotNoise.StringHash(contextKey) ^ (int)((uint)slot * SlotSeedStep);
        return Generate(seed, difficulty01, car, $"generated::{contextKey}::{slot}", displayName.OrIfEmpty($"LOCAL {slot + 1:00}"));
    }

    /// <summary>The seed is stirred first, so that neighbouring numbers give unrelated rivals.</summary>
    public static GeneratedRivalSheet? CreateFromSeed(int seed, float difficulty01, CarDefinition? car = null)
    {
        uint mixed = (uint)seed;
        mixed = (mixed ^ (mixed >> 16)) * 0x85EBCA6B;
        mixed = (mixed ^ (mixed >> 13)) * 0xC2B2AE35;
        mixed ^= mixed >> 16;
        return Generate((int)(mixed << 1), difficulty01, car, $"seeded::{seed}", $"SEED {seed}");
    }

    public static GeneratedRivalSheet? Generate(int seed, float difficulty01, CarDefinition? forcedCar, string id, string displayName)
    {
        float difficulty = Maths.Clamp01(difficulty01);
        var rng = new Rng(seed);

        // Drawn even when a car is forced, which so leaves the rest of the rival as it was.
        var car = PickCar(ref rng, difficulty);
        if (forcedCar is { HasTemplate: true }) car = forcedCar;
        if (car == null) return null;

        var sheet = new GeneratedRivalSheet
        {
            Id = id,
            DisplayName = displayName,
            Seed = seed,
            Difficulty01 = difficulty,
            Car = car,
            Build = PickBuild(ref rng, car, difficulty),
        };
        float loudness = Maths.Clamp01(difficulty * 0.82f + rng.Signed() * 0.22f + 0.06f);
        BuildLook(ref rng, sheet, loudness);
        BuildDrivingSheet(ref rng, sheet);
        return sheet;
    }

    /// <summary>Orders cars from slow to fast, mostly by power and torque for their weight.</summary>
    public static float CarPerformanceScore(CarDefinition car)
    {
        if (car == null) return 0;
        var profile = car.Performance;
        float weight = Math.Max(car.WeightKg, 500);
        float gearing = car.GearRatios is [.., float top] ? car.RedlineRpm / Math.Max(top * car.FinalDriveRatio, 0.01f) * 0.0005f : 0;
        float engine = Math.Max(car.EnginePowerHp, 1) / weight * 1000 + Math.Max(car.PeakTorqueNm, 1) / weight * 400;
        return engine + gearing
            + 2 * (profile.Propulsion.BaseAcceleration + profile.Propulsion.HighSpeedAcceleration + profile.Steering.CornerSpeedRetention)
            + profile.Steering.GripStability + profile.Braking.BrakingStrength;
    }

    static CarDefinition? PickCar(ref Rng rng, float difficulty)
    {
        CarDefinition[] cars = [.. ContentRegistry.Cars.Where(car => car.HasTemplate).OrderBy(CarPerformanceScore)];
        if (cars.Length == 0) return null;
        float position = (cars.Length - 1) * difficulty + Maths.Lerp(2.6f, 1.4f, difficulty) * rng.Signed();
        return cars[Math.Clamp(Maths.RoundToInt(position), 0, cars.Length - 1)];
    }

    /// <summary>Whole stages, and as much of the next kit as the fraction left over.</summary>
    static IReadOnlyList<VehicleUpgradeDefinition> PickBuild(ref Rng rng, CarDefinition car, float difficulty)
    {
        const float SmallestFraction = 0.05f;
        var plan = CarUpgradePlan.For(car);
        float progress = Maths.Clamp(MathF.Pow(difficulty, 0.85f) * 3.8f + 0.2f + rng.Signed() * 0.4f, 0, CarUpgradePlan.MaxStageIndex);
        int stage = (int)progress;
        var nextKit = plan.KitFor(stage + 1);
        int extra = progress - stage > SmallestFraction ? Maths.RoundToInt((progress - stage) * nextKit.Count) : 0;

        List<VehicleUpgradeDefinition> build = [.. plan.InstalledAt(stage)];
        if (stage == 0 && extra > 0 && plan.Maintenance != null) build.Add(plan.Maintenance);
        build.AddRange(nextKit.Take(extra));
        return build;
    }

    static void BuildDrivingSheet(ref Rng rng, GeneratedRivalSheet sheet)
    {
        float difficulty = sheet.Difficulty01;
        float aggression = Lever(ref rng, difficulty, 0.28f, 0.92f);
        float defending = Lever(ref rng, difficulty, 0.30f, 0.95f);
        float flamboyance = Maths.Clamp01(difficulty * 0.2f + rng.Value() * 0.55f + 0.2f);
        (float Aggression, float Defending, float Flamboyance) temperament = rng.Index(6) switch
        {
            0 or 5 => (-0.14f, 0, 0),    // calm
            1 => (0.2f, 0.18f, 0),    // hot-headed
            2 => (0, 0, 0.3f),    // a show-off
            _ => (0, 0, 0),
        };
        sheet.Aggression = Maths.Clamp01(aggression + temperament.Aggression);
        sheet.Defending = Maths.Clamp01(defending + temperament.Defending);
        sheet.DriftFlamboyance = Maths.Clamp01(flamboyance + temperament.Flamboyance);

        var arcs = rng.Chance(difficulty) ? LateArcs : EarlyArcs;
        sheet.RaceArc = arcs[rng.Index(arcs.Length)];
    }

    static float Lever(ref Rng rng, float difficulty, float easiest, float hardest) =>
        Maths.Clamp01(Maths.Lerp(easiest, hardest, difficulty) + rng.Signed() * 0.16f);

    /// <summary>The one sequence of draws. Every method but an index of nothing takes exactly one.</summary>
    internal struct Rng
    {
        Xorshift state;

        public Rng(int seed)
        {
            state = new Xorshift((uint)seed | 1);
            state.Next();
        }

        public float Value() => (state.Next() & 0xFFFFFF) / 16777216f;

        public float Signed() => Value() * 2 - 1;

        public bool Chance(float probability) => Value() < probability;

        public float Range(float min, float max) => (max - min) * Value() + min;

        public int Index(int count) => count < 1 ? 0 : Math.Min((int)(Value() * count), count - 1);
    }
}
