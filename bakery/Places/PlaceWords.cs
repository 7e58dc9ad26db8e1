/*
 * Reads the keywords of a place's text into a Place, a list of lamps and a list of cards.
 * PlaceRecipe hands Keywords to SolidReader; PlaceBaker then takes the lamps for its tracer and
 * the cards for its crowns, so the reading must be finished first. The word for text gives a shape
 * back, while the others go through Shapeless and leave their result in these shared properties
 * or, for a view, in a new node.
 */
using Vantor.Bakery.Painting;
using Vantor.Environment;
using Vantor.Places;
using Vantor.Track;

namespace Vantor.Bakery.Places;

/// <summary>A lamp, or with a reach of 0 the sun. Cone is the cosine at which its light ends.</summary>
readonly record struct Lamp(LightChannel Channel, float Power, Vector3 Position, Vector3 Aim, float Reach, float Cone, float Size);

/// <summary>A picture that turns to the viewer: a plant, or the halo of a lamp.</summary>
readonly record struct Card(Node Owner, Material Material, Vector3 Centre, Vector2 Size, Rect Uv, Color Color);

/// <summary>The keywords that a place has beyond those of a solid, and what they gather.</summary>
sealed class PlaceWords(ContentJob job)
{
    static readonly (string Atlas, string Material)[] PlantAtlases =
        [("Foliage/Atlases/Trees", "Materials/Places/Tree"), ("Foliage/Atlases/Verge", "Materials/Places/Herb")];

    readonly Typeface face = DrawnFace.Read(job.ReadText("Fonts/title-face.json"));

    public Place Place { get; } = new();
    public List<Lamp> Lamps { get; } = [];
    public List<Card> Cards { get; } = [];

    public Dictionary<string, SolidWord> Keywords => new()
    {
        ["text"] = (words, _) => Lettering.Write(
            face, words.Word("a text"), words.Number("a height"), words.Option("lean", 0.2f), words.Option("gap", 0f)),
        ["lights"] = Shapeless(SetLights),
        ["air"] = Shapeless(SetAir),
        ["lamp"] = Shapeless(AddLamp),
        ["halo"] = Shapeless(AddHalo),
        ["plant"] = Shapeless(AddPlant),
        ["view"] = Shapeless(AddView),
    };

    static SolidWord Shapeless(Action<SolidArguments, SolidSite> run) => (words, site) =>
    {
        run(words, site);
        return null;
    };

    static T Named<T>(string word) where T : struct, Enum => Enum.TryParse(word, ignoreCase: true, out T value)
        ? value
        : throw new FormatException($"one of {string.Join(", ", Enum.GetNames<T>())}");

    static T Load<T>(string path) where T : Asset => Assets.Load<T>(path) ?? throw new FormatException($"an asset at '{path}'");

    static Color ReadColor(SolidArguments words) => new(new Vector3(words.Row(3, "a colour written r,g,b")));

    static Vector3 PointOf(SolidSite site) => site.Node.PointToWorld(site.Place.Translation);

    /// <summary>
    /// Takes one colour for each light that Place already has, in order; the old values only set
    /// the count.
    /// </summary>
    void SetLights(SolidArguments words, SolidSite site) => Place.lights = [.. Place.lights.Select(_ => ReadColor(words))];

    void SetAir(SolidArguments words, SolidSite site)
    {
        Place.atmosphere = Load<EnvironmentAtmosphereSettings>(words.Word("the path of an atmosphere"));
        Place.air = ReadColor(words).WithAlpha(words.Number("the share that a metre hides"));
        // Without a sky the Place keeps the sky and the time that it has.
        if (words.Text("sky") is not { } time) return;
        (Place.sky, Place.time) = (Load<LevelSky>("Environment/Skies/Pass"), Named<TrackTimeOfDay>(time));
    }

    void AddLamp(SolidArguments words, SolidSite site)
    {
        var channel = Named<LightChannel>(words.Word("a light"));
        // The aim is turned but not moved, and normalised because the site may scale it.
        Vector3 aim = site.Node.DirectionToWorld(Vector3.TransformNormal(words.Option("aim", Vector3.Down), site.Place)).Normalized();
        // Without a cone the cosine is -1, which takes in every direction; a cone of 60 gives 0.5.
        float cone = MathF.Cos(words.Option("cone", 180f) * Maths.Deg2Rad);
        Lamps.Add(new(channel, words.Number("a power"), PointOf(site), aim, words.Option("reach", 0f), cone, words.Option("size", 0.12f)));
    }

    void AddHalo(SolidArguments words, SolidSite site)
    {
        var size = new Vector2(2f * words.Number("a radius"));
        Color color = site.Material.Color.WithAlpha(words.Option("strength", 0.4f));
        Cards.Add(new(site.Node, Load<Material>("Materials/Places/RoundHalo"), PointOf(site), size, new Rect(0, 0, 1, 1), color));
    }

    void AddPlant(SolidArguments words, SolidSite site)
    {
        string motif = words.Word("a motif");
        // The site's upright scale counts too: a height of 2 under a scale of 1.5 gives 3.
        float height = words.Number("a height") * site.Place.Y.Length();
        foreach (var (atlas, material) in PlantAtlases)
        {
            // The first atlas that has the motif wins, so one found in both is taken from the
            // trees.
            if (PaintedAtlas.Load(job, atlas).Named(motif) is not [_, ..] cells) continue;
            Vector3 centre = PointOf(site) + Vector3.Up * height / 2f;
            // The place picks among a motif's cells, so a plant keeps its look from bake to bake
            // but may change it when moved.
            var cell = cells[Noise.Hash((int)(centre.X * 9f), (int)(centre.Z * 9f)) % cells.Length];
            Vector2 size = new Vector2(cell.aspect, 1f) * height;
            Cards.Add(new(site.Node, Load<Material>(material), centre, size, cell.uv, site.Material.Color));
            return;
        }
        throw new FormatException($"a motif of the plants' atlases, not '{motif}'");
    }

    static void AddView(SolidArguments words, SolidSite site)
    {
        var node = new Node(words.Word("a name"), site.Node);
        // Only the site's own transform is applied, as the node hangs under site.Node and its pose
        // is local; PointOf goes on to the world.
        Vector3 eye = Vector3.Transform(new Vector3(words.Row(3, "the place of the eye")), site.Place);
        Vector3 target = Vector3.Transform(new Vector3(words.Row(3, "the point looked at")), site.Place);
        node.SetLocalPose(eye, Turn.Look(target - eye));
        node.Add(new CameraPoint { fieldOfView = words.Number("a field of view") });
    }
}
