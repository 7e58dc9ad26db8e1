/*
 * Describes the opponents of the ranked ladder and keeps their roster. An identity stores plain
 * ids and numbers, and its Resolve methods turn them into a car, a stance and a muffler on
 * request. The library is loaded through a KeptAsset until InvalidateCache makes it forget, and
 * GetByKey searches its list.
 */
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Data;

/// <summary>One opponent of the ranked ladder: their name, rating, car and way of driving.</summary>
public sealed class RankedBotIdentity
{
    public string key = "";
    public string displayName = "";
    public int nameIndex = -1;    // in the pool of names, so that a new roster hands out only unused ones
    public int elo;
    public float skill01;

    public string carId = "";
    public int performanceStage;
    public string wheelId = "";
    public string paintPresetId = "", paintColorId = "";
    public string rimFinishId = "", rimColorId = "";
    public string exhaustId = "", spoilerId = "";
    public int mufflerVariant;
    public float frontCamber, rearCamber, frontOffset, rearOffset, bodyDrop;
    /// <summary>
    /// Scale and width need a start of their own, since the 0 that suits camber, offset and drop
    /// would leave no wheel.
    /// </summary>
    public float wheelScale = StanceTuning.StockWheelScale;
    public float wheelWidth = StanceTuning.DefaultWheelWidth;

    // The driving sheet, each from 0 to 1.
    public int seed = 1;
    public float pace = 0.6f, corneringSkill = 0.6f, brakingSkill = 0.6f, lineAccuracy = 0.6f, consistency = 0.6f;
    public float aggression = 0.5f, defending = 0.5f, riskTaking = 0.4f, mistakeProneness = 0.3f;
    public float recovery = 0.6f, stamina = 0.7f, finisher = 0.5f, hunger = 0.5f, composure = 0.6f, complacency = 0.3f;
    public float driftFlamboyance = 0.5f;

    public CarDefinition? ResolveCar() => ContentRegistry.GetCarById(carId);

    public StanceSettings ResolveStance() => GarageCustomizationStore.WithinLimits(new()
    {
        FrontCamber = frontCamber,
        RearCamber = rearCamber,
        FrontOffset = frontOffset,
        RearOffset = rearOffset,
        BodyDrop = bodyDrop,
        WheelScale = wheelScale,
        WheelWidth = wheelWidth,
    });

    /// <summary>
    /// Limited before the cast, because C# casts any integer to an enum: -3 becomes 0 and 99
    /// becomes StraightPipe. A variant numbered above StraightPipe cannot be reached until this
    /// bound is moved.
    /// </summary>
    public MufflerVariant ResolveMuffler() => (MufflerVariant)Math.Clamp(mufflerVariant, 0, (int)MufflerVariant.StraightPipe);
}

/// <summary>The roster of ranked opponents.</summary>
public sealed class RankedBotIdentityLibrary : Asset
{
    public const string ResourcePath = "Ranked/RankedBotIdentityLibrary";
    public const string NamePoolResourcePath = "Ranked/RankedBotNames";

    static readonly KeptAsset<RankedBotIdentityLibrary> Kept = new(ResourcePath);

    public int generationSeed = 2408;
    public List<RankedBotIdentity> identities = [];

    public int GenerationSeed => generationSeed;
    public List<RankedBotIdentity> Identities => identities ??= [];
    public int Count => Identities.Count;

    public static RankedBotIdentityLibrary? Load() => Kept.Load();

    public static void InvalidateCache() => Kept.Forget();

    /// <summary>
    /// The comparison respects case, and RankedBotCapture lower-cases its keys, so roster keys must
    /// be in lower case to match a captured one. A blank key finds nothing, even though new
    /// identities start with one.
    /// </summary>
    public RankedBotIdentity? GetByKey(string key) =>
        string.IsNullOrWhiteSpace(key) ? null : Identities.Find(identity => identity?.key == key);
}
