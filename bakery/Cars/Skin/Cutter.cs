/*
 * Builds the car's skin: body and cabin are covered with painted faces, holes and creases are cut,
 * and then regions are laid over one another in layers. A later layer replaces or adapts the
 * region of the faces it hits, so the order in Run decides what ends up on top. Most steps read an
 * outline from a statement, cut it from the shared skin through a chart and pass the faces to
 * Change. The version decides how much detail is cut, and in the near one an outline of a lamp or
 * detail that hits nothing is an error.
 */
namespace Vantor.Bakery.Cars;

/// <summary>Lays the skin over body and cabin and cuts into it what the text says: arches, panels, windows, lamps and grilles.</summary>
public sealed partial class Cutter(CarText text, BodyShape body, CabinShape cabin, CarVersion version)
{
    const float SealWidth = .014f;

    readonly Skin skin = new();
    int pieces;

    /// <summary>The frame of each lamp's lens, which is its light chart.</summary>
    public Dictionary<CarStatement, ChartFrame> LampFrames { get; } = [];

    /// <summary>In which all panes lie.</summary>
    public ChartFrame WindowFrame { get; } = Glazing.FrameOf(cabin);

    /// <summary>
    /// What precedes Shade removes faces or divides them along creases; what follows gives faces
    /// new regions. Highlights come before the details, so that a lamp or grille cut later replaces
    /// the light on its faces. A second call would go on with the same skin and piece count.
    /// </summary>
    public Skin Run()
    {
        skin.Cover(body, version.GridStep, new Region(Finish.Paint));
        skin.Cover(cabin, version.GridStep, new Region(Finish.Paint));
        CutOpenings();
        CutCreases();
        skin.Shade();
        if (!version.IsFar) CutHighlights();
        CutPanels();
        if (version.IsNear) CutDoors();
        CutCabinFloor();
        foreach (var statement in text.All("glass", "cut", "lamp", "popup")) Cut(statement);
        CutArchTrim();
        return skin;
    }

    void Cut(CarStatement statement)
    {
        if (statement.Key == "glass") CutGlass(statement);
        else if (statement.Key == "popup") CutPopUpWell(statement);
        else if (statement.Key == "lamp") CutLamp(statement);
        else CutDetail(statement);
    }

    /// <summary>Takes the body away from side to side, as between a truck's cab and its bed.</summary>
    void CutOpenings()
    {
        // The usual side chart leaves out faces near the centre line; here the whole body is
        // covered, so that the opening goes right across.
        var chart = Chart.Side(body) with { Covers = face => face.Shell == body };
        foreach (var outline in text.All("open").SelectMany(opening => Outline.Read(opening, chart.FromText)))
            skin.Remove(outline.CutFrom(skin, chart));
    }

    void CutCreases()
    {
        foreach (var arch in body.Arches)
        {
            skin.Remove(skin.Inside(Beside(arch), vertex => arch.Distance(vertex.Position)));
            if (version.IsFar) continue;
            // Edges are laid along the lip here, and for a bolted-on arch along its outer edge
            // too, where CutArchTrim later ends its ring.
            skin.Divide(Beside(arch), vertex => arch.Distance(vertex.Position) - arch.Lip);
            if (arch.IsBoltedOn) skin.Divide(Beside(arch), vertex => arch.Distance(vertex.Position) - arch.Edge);
        }
        foreach (var ridge in body.Ridges.Where(ridge => ridge.IsCreased))
        {
            var deck = skin.Select(face => face.Shell == body && face.OnTop && ridge.Spans(face.Centre));
            // A creased ridge starts to rise at depth 0 and is level from depth Width on, so the
            // faces need edges along both lines. A soft ridge has no such break and is passed
            // over.
            skin.Divide(deck, vertex => ridge.Depth(vertex.Position));
            skin.Divide(deck, vertex => ridge.Depth(vertex.Position) - ridge.Width);
        }
    }

    /// <summary>
    /// A rough choice that spares the exact distance for faces far off: a radius of .33 and an edge
    /// of .03 take in centres less than .46 from the arch along z.
    /// </summary>
    List<SkinFace> Beside(Arch arch) => skin.Select(face => face.Shell == body && !face.OnTop && face.Centre.X > .35
        && Math.Abs(face.Centre.Z - arch.Z) < arch.Radius + arch.Edge + .1);

    void CutArchTrim()
    {
        foreach (var arch in body.Arches.Where(arch => arch.Trim != null && !version.IsFar))
        {
            double width = arch.IsBoltedOn ? arch.Edge : arch.Lip;
            // The wheel opening itself is already gone, so what lies within this distance is just
            // a ring round it. Running last, the trim covers any detail that reaches into the
            // ring.
            var ring = skin.Inside(Beside(arch), vertex => arch.Distance(vertex.Position) - width);
            Change(ring, _ => new Region(arch.Trim) { Depth = arch.IsBoltedOn ? 0 : -.004f, Wall = arch.Trim });
        }
    }

    void CutGlass(CarStatement statement)
    {
        var chart = Chart.Cabin(cabin);
        var seal = new Region(statement.FinishOr("seal", Finish.Black));
        var pane = new Region(version.IsNear ? Finish.Glass : Finish.Glass with { Amount = 1 }) { IsWindow = true, Frame = WindowFrame };
        foreach (var outline in Outline.Read(statement, chart.FromText))
        {
            // The seal is cut first and wider, then the pane replaces its middle and leaves a rim
            // of SealWidth showing. The other order would cover the glass.
            if (!version.IsFar) Change(outline.Grown(SealWidth).CutFrom(skin, chart), _ => seal);
            Change(outline.CutFrom(skin, chart), _ => pane);
        }
    }

    void CutPopUpWell(CarStatement statement)
    {
        if (version.IsFar) return;
        var chart = Chart.FromAbove(face => face.Shell == body && face.T > body.Shoulder);
        var lid = Outline.Read(statement, chart.FromText)[0];
        Change(lid.Grown(-.003f).CutFrom(skin, chart), _ => new Region(Finish.Dark) { Depth = .012f });
    }

    void CutLamp(CarStatement statement)
    {
        var chart = ChartOf(statement);
        var outline = Outline.Read(statement, chart.FromText)[0];
        // The frame is kept even when a coarser version finds no faces for the lens.
        var frame = LampFrames[statement] = ChartFrame.Around(chart, outline);
        CutBezel(statement, outline, chart);
        var lens = new Region(Finish.Lens) { Depth = DepthOf(statement.Number("sink", .008)), Frame = frame, Lamp = statement };
        Change(Found(statement, outline.CutFrom(skin, chart)), _ => lens);
    }

    void CutDetail(CarStatement statement)
    {
        var chart = ChartOf(statement);
        foreach (var outline in Outline.Read(statement, chart.FromText).Where(IsWorthCutting))
        {
            var frame = ChartFrame.Around(chart, outline);
            CutBezel(statement, outline, chart);
            Apply(statement, Found(statement, outline.CutFrom(skin, chart)), frame, 0);
            // Inner shapes are drawn in the unit square of the outer frame and touch only faces
            // that carry this very frame, so they cannot spill over the outer outline. Their sinks
            // add up: .02 outside and .01 inside give .03.
            foreach (var inner in statement.Inner.Where(_ => !version.IsFar))
            {
                foreach (var shape in Outline.Read(inner, frame.FromUnit, frame.Size.Y).Where(IsWorthCutting))
                    Apply(inner, shape.CutFrom(skin, chart, face => face.Region.Frame == frame), frame, statement.Number("sink", 0));
            }
        }
    }

    void CutBezel(CarStatement statement, Outline outline, Chart chart)
    {
        float width = (float)statement.Number("bezel", 0);
        // A bezel of .015 is cut in the near version alone, one of .02 or more in all but the far
        // one. Callers cut the outline itself afterwards, which leaves the bezel as a rim.
        if (width <= 0 || !version.IsNear && width < .02f || version.IsFar) return;
        var bezel = new Region(statement.FinishOr("of", Finish.Black));
        Change(outline.Grown(width).CutFrom(skin, chart), region => bezel with { Panel = region.Panel });
    }

    void Apply(CarStatement statement, List<SkinFace> faces, ChartFrame frame, double outerDepth)
    {
        if (statement.Word(0) == "gap")
        {
            // A gap changes no finish, just the piece number. The sign marks "left", while the
            // counter still rises, so no two gaps share a number.
            int piece = statement.Has("left") ? -++pieces : ++pieces;
            if (version.IsNear) Change(faces, region => region with { Piece = piece });
            return;
        }

        var finish = statement.FinishNamed(statement.Word(0));
        finish = finish with { Pitch = (float)statement.Number("pitch", finish.Pitch) };
        // DepthOf can turn a slight sink into 0, and a painted cut is then treated as a stripe
        // below. Otherwise a painted cut keeps the panel of each face, while other finishes drop
        // it.
        var cut = new Region(finish)
        {
            Depth = DepthOf(outerDepth + statement.Number("sink", 0)),
            IsRamp = statement.Has("ramp"),
            Wall = statement.FinishOr("wall", Finish.Dark),
            Frame = frame,
        };

        // A stripe is only paint: the gaps and the line of light run on through it, and it keeps off glass and trim.
        if (finish.Layer == Layer.Paint && cut.Depth == 0 && outerDepth == 0 && statement.Key == "cut")
            Change(faces, region => region.Finish.Layer == Layer.Paint ? region with { Finish = finish } : region);
        else
            Change(faces, region => finish.Layer == Layer.Paint ? cut with { Panel = region.Panel } : cut);
    }

    Chart ChartOf(CarStatement statement)
    {
        var points = statement.Points();
        // The mean first coordinate tells rail charts where to measure the way up the body: points
        // at .4 and .8 give .6. Without points it is the centre, 0.
        double around = points.Count > 0 ? points.Average(point => point[0]) : 0;
        return Chart.Named(statement.Word(1), around, body, cabin) ?? throw statement.Error($"'{statement.Word(1)}' is no chart");
    }

    List<SkinFace> Found(CarStatement statement, List<SkinFace> faces) =>
        faces.Count > 0 || !version.IsNear ? faces : throw statement.Error("this outline misses the car");

    /// <summary>
    /// With a SmallestCut of .05, a strip of .3 by .008 is dropped, since its short side is under
    /// .01.
    /// </summary>
    bool IsWorthCutting(Outline outline) => Math.Max(outline.Size.X, outline.Size.Y) >= version.SmallestCut
        && Math.Min(outline.Size.X, outline.Size.Y) >= version.SmallestCut / 5;

    /// <summary>A step costs a wall of triangles, so it is only made where it can be seen.</summary>
    float DepthOf(double metres) => version.IsFar || Math.Abs(metres) < version.SmallestCut / 5 ? 0 : (float)metres;

    static void Change(List<SkinFace> faces, Func<Region, Region> change)
    {
        // Regions are matched by reference and changed once each, so faces that shared a region
        // object go on sharing one.
        var changed = new Dictionary<Region, Region>(ReferenceEqualityComparer.Instance);
        foreach (var face in faces)
        {
            if (!changed.TryGetValue(face.Region, out var region)) changed[face.Region] = region = change(face.Region);
            face.Region = region;
        }
    }
}
