namespace Vantor.Bakery.Levels;

public enum RoadMarkShape { Crossing, Belt, Symbol }

public enum RoadMarkColour { White, Coloured }

/// <summary>One thing that can be painted on a road: a crossing, a coloured belt along the edge, a symbol or a word.</summary>
public sealed class RoadMarkKind
{
    public string id = "mark";
    public RoadMarkShape shape = RoadMarkShape.Crossing;
    public RoadMarkColour colour = RoadMarkColour.White;
    public float wear = 1f;

    // Crossings
    public float barWidth = 0.45f, barGap = 0.45f, length = 4f, edgeInset = 0.25f;
    public float stopLineBack = 2f, stopLineDepth = 0.45f;
    public float cutLines;              // lines break this far beyond each end
    public float cutAids = 1.5f;        // guides, bars and dots keep this far from the stop lines

    // Belts
    public float beltGap, beltEdgeInset = 0.12f, cutAtCrossing = 4.6f;

    // Symbols
    public string[] glyphs = ["diamond"];
    public bool unitBox = true;
    public Vector2 size = new(1.5f, 5f);
    public float stroke = 0.2f, stretch = 1f, strokeStep = 0.5f, mitreFloor = 0.35f;
    public float glyphAdvance = 2.4f, glyphGap = 1f;

    public static RoadMarkKind[] Defaults() =>
    [
        new() { id = "crossing" },
        new() { id = "school belt", shape = RoadMarkShape.Belt, colour = RoadMarkColour.Coloured },
        new() { id = "crossing ahead", shape = RoadMarkShape.Symbol },
        StopText(),
    ];

    public static RoadMarkKind StopText() => new()
    {
        id = "stop text",
        shape = RoadMarkShape.Symbol,
        wear = 0.6f,
        glyphs = ["tome", "ma", "re"],
        unitBox = false,
        stroke = 0.15f,
        stretch = 2f,
        strokeStep = 0.2f,
        mitreFloor = 0.5f,
    };
}
