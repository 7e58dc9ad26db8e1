namespace Vantor.Story;

// Generated drivers. The same key gives the same driver for as long as the game runs.
public static partial class RaceConfigFactory
{
    public const string LocalRivalName = "LOCAL RIVAL";
    public const string CustomerCarName = "CUSTOMER CAR";

    const float ShowroomDirt = 0.02f;

    static readonly Dictionary<string, BotDriverDefinition> GeneratedRivals = [];

    static RaceConfigFactory() => GameLoop.Resetting += ForgetRivals;

    public static BotDriverDefinition? GeneratedLocal(string contextKey, int slot, float difficulty01, string displayName) => Generated(
        $"{contextKey}#{slot}",
        $"GeneratedRival_{contextKey}_{slot:00}",
        () => RivalGenerator.Create(contextKey, slot, difficulty01, displayName)!);

    public static BotDriverDefinition? GeneratedCustomer(string contextKey, float difficulty01, string displayName, CarDefinition? car) =>
        Generated(
            $"{contextKey}#0#{car?.Id}",
            $"GeneratedRival_{contextKey}_00",
            () => WashedForHandOver(RivalGenerator.Create(contextKey, 0, difficulty01, displayName, car))!);

    // The car is part of the key, because a regular changes cars and keeps everything else.
    public static BotDriverDefinition? GeneratedRegular(
        string seedKey, string cacheKey, float difficulty01, string displayName, CarDefinition car, BotRaceArc arc) => Generated(
        $"{cacheKey}#regular.{(int)arc}#{car?.Id}",
        $"GeneratedRegular_{cacheKey}",
        () => (RivalGenerator.Create(seedKey, 0, difficulty01, displayName, car) is { } sheet ? sheet with { RaceArc = arc } : null)!);

    /// <summary>Another save uses the same keys for other rivals.</summary>
    public static void ForgetRivals() => GeneratedRivals.Clear();

    /// <summary>The cars that can be put on the road, the weakest first.</summary>
    internal static List<CarDefinition> CarsByPerformance() =>
        [.. ContentRegistry.Cars.Where(car => car.HasTemplate).OrderBy(RivalGenerator.CarPerformanceScore)];

    static BotDriverDefinition? Generated(string cacheKey, string assetName, Func<GeneratedRivalSheet> generate)
    {
        if (GeneratedRivals.TryGetValue(cacheKey, out var known)) return known;
        if (generate() is not { } sheet) return null;
        var driver = new BotDriverDefinition { Name = assetName };
        driver.ConfigureGeneratedRuntime(sheet);
        return GeneratedRivals[cacheKey] = driver;
    }

    static GeneratedRivalSheet? WashedForHandOver(GeneratedRivalSheet? sheet)
    {
        if (sheet == null) return null;
        var washed = VehicleWearSettings.Uniform(ShowroomDirt, 0, 0, sheet.Visual.Wear.PatternSeed);
        return sheet with { Visual = sheet.Visual with { Wear = washed } };
    }
}
