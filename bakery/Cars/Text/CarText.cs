namespace Vantor.Bakery.Cars;

/// <summary>The statements of a ".car" file, and the stations by which they name places along the car. See docs/cars.md.</summary>
public sealed class CarText
{
    static readonly string[] Keys =
    [
        "axles", "wheels", "rim", "paint", "tone", "bulb", "plan", "ends", "rail", "edge", "barrel", "crown", "ridge", "flare",
        "cabin", "roof", "gutter", "bumpers", "sill", "bonnet", "boot", "door", "glass", "cut", "lamp", "popup",
        "mirror", "blade", "fins", "flaps", "scoop", "louvres", "aerial", "wing", "plate", "badge", "exhaust", "open", "block", "tube",
    ];

    readonly List<CarStatement> statements = [];

    public CarText(string source)
    {
        foreach (var line in Statement.Split("", source)) Add(new CarStatement(this, line.Line, line.Keyword, line.Arguments));
        PlaceStations();
    }

    /// <summary>Of the badges; the game's title face if there is none.</summary>
    public Typeface TitleFace { get; init; }

    /// <summary>What the badge "code" shows, such as "26R-PT".</summary>
    public string EngineCode { get; init; }

    /// <summary>z of nose, front axle, middle, rear axle and tail (N F M R T), and of the cabin's corners (A B D E).</summary>
    public Dictionary<char, double> Stations { get; } = [];

    public double this[char station] => Stations[station];

    public IEnumerable<CarStatement> All(params string[] keys) => statements.Where(statement => keys.Contains(statement.Key));

    public CarStatement Required(string key) => All(key).FirstOrDefault() ?? throw new CarTextException(1, $"'{key}' is missing");

    /// <summary>The statement, or an empty one whose options all fall back.</summary>
    public CarStatement Optional(string key) => All(key).FirstOrDefault() ?? new CarStatement(this, 0, key, []);

    /// <summary>Once a car is built, a word that nothing has read can only be a mistake.</summary>
    public void RejectUnreadWords()
    {
        foreach (var statement in statements.SelectMany(outer => outer.Inner.Prepend(outer)))
        {
            if (statement.FirstUnreadWord is { } word) throw statement.Error($"'{word}' means nothing here");
        }
    }

    void Add(CarStatement statement)
    {
        if (Keys.Contains(statement.Key)) statements.Add(statement);
        else if (statement.Key != "in") throw statement.Error($"'{statement.Key}' is no statement");
        else if (statements is [.., { Key: "cut" or "lamp" or "popup" } outer]) outer.Inner.Add(statement);
        else throw statement.Error("'in' must follow a cut or a lamp");
    }

    void PlaceStations()
    {
        var axles = Required("axles");
        double half = axles.Number("base", 2.5) / 2;
        Stations['F'] = half;
        Stations['M'] = 0;
        Stations['R'] = -half;
        Stations['N'] = half + axles.Number("front", .8);
        Stations['T'] = -half - axles.Number("tail", .8);

        var cabin = Required("cabin");
        const string corners = "ABDE";
        for (int i = 0; i < corners.Length; i++) Stations[corners[i]] = cabin.Number(i);
    }
}
