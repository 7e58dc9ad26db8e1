using Vantor.Bakery.Levels;
using Vantor.Car.Preview;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>One line of the artwork's text: what is pictured where, and from where. The text explains its own words.</summary>
public sealed class Shot(Statement line)
{
    public const string File = "Artwork/Stills.shots";

    public string Path => line.Words[0];
    public string Level => line.Words[1];
    public TrackConditions Conditions => new(Enum.Parse<TrackTimeOfDay>(line.Words[3]), Has("rain") ? TrackWeather.Rain : TrackWeather.Clear);
    public bool Parked => Has("parked");
    public bool Boosts => Has("nitro");
    public Vector3 Eye => Triple("eye", "0,2,-8");
    public Vector3 Aim => Triple("aim", "0,3,30");
    public float Lens => Number("lens", 55f);
    public float Roll => Number("roll", 0f);
    public float Lane => Number("lane", -1.3f);
    public float Gap => Number("gap", 7f);

    /// <summary>Metres from the place to a chain that closes the road; 0 for none.</summary>
    public float Chain => Number("chain", 0f);

    /// <summary>Where the road begins in a picture that is to lie under snow, as a share of its height from the top.</summary>
    public float? SnowFrom => Has("snow") ? 0.32f : null;

    Int2 Size => Path.Split('/')[0] switch
    {
        _ when Path.StartsWith(DialogueLine.PictureFolder) => new Int2(1080, 1680),
        "CutsceneFx" => new Int2(1080, 1920),
        TrackDefinition.KeyArtFolder => new Int2(960, 1080),
        "App" => new Int2(512, 512),
        _ => new Int2(684, 1012),
    };

    /// <summary>Metres along the level's road.</summary>
    public float Place
    {
        get
        {
            string[] parts = line.Words[2].Split('+');
            var leg = LevelDraft.Of(Level).Source.Course.Legs.Find(leg => leg.Name == parts[0]) ?? throw Fault($"no leg \"{parts[0]}\"");
            return leg.Start + float.Parse(parts.ElementAtOrDefault(1) ?? "0");
        }
    }

    public static Shot[] ReadAll() => [.. Statement.Split(File, LevelDraft.ReadContent(File)).Select(line => new Shot(line))];

    /// <summary>The studio for it, in which road, camera and cars are then put.</summary>
    public PreviewStudioRig SetUpStudio() => new Node("Studio").Add(new PreviewStudioRig
    {
        outputName = Path,
        width = Size.X,
        height = Size.Y,
        backgroundTrack = Array.Find(ContentRegistry.Tracks, track => track.LevelKey == Level),
        cars = [.. Option("cars", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(SlotFor)],
    });

    /// <summary>A model, or a driver's own car.</summary>
    public PlayerEntry CarNamed(string name)
    {
        var driver = Assets.Exists("BotDrivers/" + name) ? Assets.Load<BotDriverDefinition>("BotDrivers/" + name) : null;
        CarDefinition car = driver?.preferredCar ?? ContentRegistry.Cars.FirstOrDefault(car => car.Name == name && car.HasTemplate)
            ?? Assets.Load<CarDefinition>("Trucks/" + name) ?? throw Fault($"no car or driver \"{name}\"");
        return new PlayerEntry(car, null, null, driver);
    }

    PreviewCarSlot SlotFor(string car) =>
        new() { label = car, headlights = Conditions.LightsOn, driftSmoke = Has("drift"), randomize = false };

    bool Has(string flag) => line.Words.Contains(flag);

    string Option(string key, string fallback) => Array.Find(line.Words, word => word.StartsWith(key + '='))?[(key.Length + 1)..] ?? fallback;

    float Number(string key, float fallback) => float.Parse(Option(key, $"{fallback}"));

    Vector3 Triple(string key, string fallback) => Option(key, fallback).Split(',').Select(float.Parse).ToArray() is [var x, var y, var z]
        ? new Vector3(x, y, z)
        : throw Fault($"{key} takes three numbers");

    UsageException Fault(string problem) => new($"{File}({line.Line}): {problem}");
}
