/*
 * Reads the view and layer lines of a level text into source.Views. A view is added only if its
 * line has no fault, and starts with an empty list of layers; a layer line then joins the last
 * view in that list, so the order of the lines counts. Both kinds belong to the Roadside pass, by
 * which time the style lines have been read.
 */
namespace Vantor.Bakery.Levels;

// The lines of far scenery: a lake in the valley, and what is painted on its far shore.
public sealed partial class LevelReader
{
    const string ViewFolder = "Environment/Views";
    const float Nearest = 60f, Farthest = 1500f;

    void ReadView(LineWords words)
    {
        var (name, side, (start, end)) = (words.Word("the name"), words.Side(), Range(words));
        var view = new LevelView { name = name, side = side, startNode = start.Node, startOffset = start.Offset, endNode = end.Node, endOffset = end.Offset };
        // Left out, near is 0, which no accepted value can be since those start at 60; the water
        // check below takes 0 to mean that there is no near shore.
        view.near = words.Number("near", Nearest, Farthest, 0f);
        view.wallColor = view.floorColor = Color.White;
        view.roadFade = true;
        RoadPlace eye = PlaceAt(Metres(words, words.Option("eye")));
        List<Vector2> far = FarPoints(words);
        var (below, height) = (words.Number("below", 1f, 400f), words.Number("height", 5f, 400f));
        int? water = words.Option("water") is { } kind ? Styled(words, kind, "water", Data.waterStyle?.kinds.Select(known => known.name)) : null;
        if (water != null && view.near <= 0f) words.Fault("a view's water needs a near shore", "add near=, in metres from the eye");
        if (!words.Faulty) source.Views.Add(new LevelSource.View(view, eye, far, height, below, water, []));
    }

    /// <summary>Each point as degrees from the road's direction towards the view's side, and metres.</summary>
    static List<Vector2> FarPoints(LineWords words)
    {
        // The text far=-10:800,20:750,60:600 gives (-10, 800), (20, 750) and (60, 600). Without
        // far= the list stays empty, and the count below reports it.
        List<Vector2> points = [];
        foreach (string[] parts in (words.Option("far")?.Split(',') ?? []).Select(point => point.Split(':')))
        {
            // A bad number is reported by AsNumber and stood in for, so that the points after it
            // are still checked; the fault keeps the view out of the list.
            if (parts is [var degrees, var metres])
                points.Add(new(words.AsNumber(degrees, "a direction", -120f, 180f) ?? 0f, words.AsNumber(metres, "a distance", Nearest, Farthest) ?? Farthest));
            else words.Fault($"\"{string.Join(':', parts)}\" is not a point", "write degrees from the road's direction, a colon and metres");
        }
        if (points.Count < 2 && !words.Faulty) words.Fault("far= needs two points or more", $"write it like: {words.Example}");
        return points;
    }

    /// <summary>A picture on the far curve of the view that was read last.</summary>
    void ReadLayer(LineWords words)
    {
        string name = words.Word("the picture"), path = $"{ViewFolder}/{name}";
        var material = name == null ? null : Assets.Load<Material>(path);
        if (name != null && material == null) words.Fault($"there is no material \"{path}\"", "name one of that folder");
        // Built even when the picture is missing: an option that is not asked for would be
        // reported by Finish as one the line does not take.
        var layer = new ViewLayer
        {
            name = name,
            material = material,
            top = words.Number("top", -60f, 30f),
            width = words.Number("width", 2f, 180f),
            offset = words.Number("offset", -180f, 180f, 0f),
            inset = words.Number("inset", 0f, 500f, 0f),
            fadeSides = words.Number("sides", 0f, 90f, 3f),
            fadeTop = words.Number("fade", 0f, 1f, 0f),
            haze = words.Number("haze", 0f, 1f, 0f),
            tint = Color.White,
            nightLights = words.Number("lights", 0f, 1f, 1f),
        };
        if (source.Views.Count == 0) words.Fault("there is no view for the layer", "write a view line before it");
        else if (!words.Faulty) source.Views[^1].Layers.Add(layer);
    }
}
