namespace Vantor.Bakery.Cars;

/// <summary>The materials of a car; each is one draw call.</summary>
public enum Layer { Paint, Trim, Glass, Gaps, Lens, Rim }

/// <summary>What the trim shader draws on a surface, in place of triangles.</summary>
public enum TrimPattern { None, Bars, Ribs, Mesh, Grid }

/// <summary>What a surface is made of: its material, and what its vertices tell that material.</summary>
/// <param name="Amount">For trim, how much it mirrors; for paint, how far its own colour replaces the car's.</param>
public sealed record Finish(Layer Layer, Vector3 Colour, float Amount, TrimPattern Pattern = TrimPattern.None, float Pitch = .03f)
{
    public static readonly Finish Paint = new(Layer.Paint, Vector3.One, 0);
    public static readonly Finish Glass = new(Layer.Glass, Vector3.One, 0);
    public static readonly Finish Gap = new(Layer.Gaps, Vector3.Zero, 1);
    public static readonly Finish Lens = new(Layer.Lens, Vector3.One, 1);
    public static readonly Finish Black = Trim(0x1A1D24, .12f);
    public static readonly Finish Dark = Trim(0x07090D, 0);
    public static readonly Finish Chrome = Trim(0xDDE3EA, 1);
    public static readonly Finish Satin = Trim(0x8C939E, .4f);
    public static readonly Finish Cloth = Trim(0x24262E, 0);
    public static readonly Finish White = Trim(0xF2F1E8, .05f);

    static readonly Dictionary<string, Finish> ByName = new()
    {
        ["paint"] = Paint,
        ["glass"] = Glass,
        ["black"] = Black,
        ["dark"] = Dark,
        ["chrome"] = Chrome,
        ["satin"] = Satin,
        ["cloth"] = Cloth,
        ["white"] = White,
        ["gloss"] = Trim(0x0E1118, .3f),
        ["grey"] = Trim(0x3B404B, .15f),
        ["tan"] = Trim(0xA9784C, 0),
        ["amber"] = Trim(0xFA8A18, .2f),
        ["red"] = Trim(0xC4141C, .2f),
        ["bars"] = Trim(0x343943, .1f) with { Pattern = TrimPattern.Bars },
        ["ribs"] = Trim(0x343943, .1f) with { Pattern = TrimPattern.Ribs },
        ["mesh"] = Trim(0x343943, .1f) with { Pattern = TrimPattern.Mesh },
        ["grid"] = Trim(0x343943, .1f) with { Pattern = TrimPattern.Grid },
        ["brightbars"] = Trim(0xB8C0CA, .5f) with { Pattern = TrimPattern.Bars },
        ["brightribs"] = Trim(0xB8C0CA, .5f) with { Pattern = TrimPattern.Ribs },
        ["brightmesh"] = Trim(0x9AA2AE, .4f) with { Pattern = TrimPattern.Mesh },
    };

    /// <summary>The finish of that name, paint of its own for a colour such as "F2B632", or null.</summary>
    public static Finish Named(string name) =>
        Color.TryParse("#" + name, out var colour) ? new Finish(Layer.Paint, colour.Rgb, 1) : ByName.GetValueOrDefault(name);

    public static Finish Trim(uint rgb, float shine) => new(Layer.Trim, Color.FromRgb(rgb).Rgb, shine);
}

/// <summary>The panels that can be painted apart, numbered as the paint shader's slots.</summary>
public enum Panel { Body, Bonnet, Roof, Boot, Sill, Spoiler, FrontBumper, RearBumper }
