namespace Vantor.Bakery.Levels;

public sealed partial class RoadStyle
{
    public const int NoStop = 0, StopLineOnly = 1, StopLineAndText = 2;

    public float stopLineWidth = 0.4f;
    public float stopLineSetback = 1.5f;
    public float stopLineFlare = 0.5f;          // the line moves up the side road until the mouth flares no more than this
    public float stopLineMaxSetback = 4.5f;
    public float stopLineInset = 0.05f;
    public string sideStopText = "stop text";
    public float stopTextLineGap = 1.5f, stopTextFullLane = 5f, stopTextMinScale = 0.6f;
    public float stopEndClear = 1f;
    public float sideCentreClear = 1f;

    /// <summary>Which stop markings a side road has room for, where on its path the line lies and how large the text is.</summary>
    public int StopLayout(in JunctionSpans.Span j, out float lineT, out float textScale)
    {
        lineT = textScale = 0f;
        if (!IsOn(j.stopMarking, !j.barricade)) return NoStop;

        lineT = StopSetback(j) + stopLineWidth / 2f;
        float roomBehind = j.length - (lineT + stopLineWidth / 2f + stopEndClear);
        if (roomBehind < 0f) return NoStop;
        if (Kind(sideStopText) is not { glyphs.Length: > 0 } text) return StopLineOnly;

        float lane = j.lanes >= 2 ? j.width / 2f : j.width;
        float textLength = stopTextLineGap + RoadGlyphLayout.Room(glyphSet, text.glyphs, text.glyphAdvance, text.glyphGap);
        textScale = MathF.Min(MathF.Min(lane / MathF.Max(stopTextFullLane, 0.1f), 1f), roomBehind / MathF.Max(textLength, 0.1f));
        return textScale >= stopTextMinScale ? StopLineAndText : StopLineOnly;
    }

    /// <summary>Whether a side road has a centre line, and from where to where on its path.</summary>
    public bool SideCentreLine(in JunctionSpans.Span j, out float t0, out float t1)
    {
        t0 = t1 = 0f;
        if (!IsOn(j.centreLine, j.lanes >= 2 && j.edgeLines && !j.barricade)) return false;
        t0 = StopLayout(j, out float lineT, out _) == NoStop ? j.FlareLength : lineT + stopLineWidth / 2f + sideCentreClear;
        t1 = j.length - sideCentreClear;
        return t1 - t0 > 1f;
    }

    float StopSetback(in JunctionSpans.Span j)
    {
        const float step = 0.1f;
        float setback = stopLineSetback, limit = MathF.Min(j.FlareLength, stopLineMaxSetback);
        while (setback < limit && MathF.Max(j.HalfBehind(setback), j.HalfAhead(setback)) - j.width / 2f > stopLineFlare) setback += step;
        return setback;
    }
}
