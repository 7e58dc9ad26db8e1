/*
 * Dims the screen around a list of holes and draws a roll bar, hole frames and a caption plate
 * over it. The setters only store state and mark the mesh dirty; BuildMesh later turns that state
 * into triangles, dim first, then writes the texture coordinates of the whole mesh by vertex
 * index. Catches tests touches against the same hole list. The pieces list and the poly array are
 * scratch space: AddStroke and AddGlow draw whatever outline poly holds at that moment, so it must
 * be filled before they are called.
 */
using static Vantor.Engine.Maths;
using static Vantor.UI.Widgets.UiVectorMesh;

namespace Vantor.UI.Tutorial;

/// <summary>Dims the screen under scan lines but for its holes, which it frames. Only the holes let touches through.</summary>
public sealed partial class TutorialSpotlightGraphic : Graphic
{
    const float SmallestHole = 0.5f;
    const float ScanPeriod = 9f, ScanScrollPerSecond = 6f;
    const float RollBarHeight = 260f, RollBarSeconds = 5.5f;
    const float CalloutCut = 8f, TailHalfWidth = 22f, TailOverlap = 3f;

    static readonly Color DimTint = new(0.035f, 0.10f, 0.19f), CalloutFill = new(0.024f, 0.04f, 0.08f, 0.97f);
    static readonly Color Cyan = new(0.22f, 0.82f, 1f), Core = new(0.86f, 0.97f, 1f);
    static readonly Color Deep = new(0.10f, 0.36f, 1f), Violet = new(0.58f, 0.36f, 1f);
    /// <summary>
    /// The centre of the first of the eight scan texture rows, 0.5 / 8 = 0.0625, where the grey is
    /// 1 and bilinear filtering mixes in no other row.
    /// </summary>
    static readonly Vector2 SolidUv = new(0.5f, 0.0625f);

    [Authored] float dimOpacity = 0.82f;

    readonly List<Hole> holes = [];
    readonly List<Rect> pieces = [];
    readonly Vector2[] poly = new Vector2[8];
    float time, pulse01, deniedFlash;
    bool plateShown;
    Rect plateRect;
    float tailX, tailDirection, tailLength;

    public float DimOpacity { get => dimOpacity; set => Change(ref dimOpacity, Clamp01(value)); }
    public override Texture Texture => ScanTexture;

    static Texture ScanTexture => field ??= MakeScanTexture();

    public void SetHoles(IReadOnlyList<Hole>? wanted)
    {
        holes.Clear();
        // A null list makes the comparison false, so it simply clears the holes. A hole must
        // exceed half a unit both ways to count.
        for (int i = 0; i < wanted?.Count; i++)
            if (wanted[i].Rect is { Width: > SmallestHole, Height: > SmallestHole }) holes.Add(wanted[i]);
        MarkMeshDirty();
    }

    /// <summary>
    /// The pulse swings between 0 and 1 about every 1.85 seconds (2π / 3.4).
    /// </summary>
    public void Animate(float now, float denied)
    {
        (time, pulse01, deniedFlash) = (now, 0.5f + 0.5f * MathF.Sin(3.4f * now), Clamp01(denied));
        MarkMeshDirty();
    }

    /// <param name="direction">1 points the tail up, -1 down.</param>
    public void SetCaptionPlate(Rect rect, float tailCentreX, float direction, float length)
    {
        plateShown = true;
        plateRect = rect;
        tailX = tailCentreX;
        tailDirection = direction;
        tailLength = length;
        MarkMeshDirty();
    }

    public void ClearCaptionPlate() => Change(ref plateShown, false);

    public override bool Catches(Vector2 point)
    {
        foreach (Hole hole in holes)
            if (HoleContains(hole, point)) return false;
        return base.Catches(point);
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect area = Rect.Local;
        // Below this opacity the frames and the caption plate vanish too, not just the dim.
        if (area is not { Width: > 0f, Height: > 0f } || dimOpacity <= 0.001f) return;
        // A full denied flash takes a quarter off the dim: 0.82 becomes 0.615.
        AddRectMinusHoles(mesh, area, holes, DimTint.WithAlpha(dimOpacity * (1f - 0.25f * deniedFlash)));
        // Vertices below this count belong to the dim and get scan lines, so nothing else may be
        // added before it.
        int dimmed = mesh.VertexCount;
        AddRollBar(mesh, area);
        foreach (Hole hole in holes) AddTargetFrame(mesh, hole);
        if (plateShown && plateRect is { Width: > 1f, Height: > 1f }) AddCaptionPlate(mesh);

        // Wrapping at one period, every 1.5 seconds, goes unseen because the texture repeats with
        // that same period.
        float scroll = Repeat(ScanScrollPerSecond * time, ScanPeriod);
        var vertices = mesh.Vertices;
        for (int i = 0; i < vertices.Length; i++)
            vertices[i].Uv = new Vector4(i < dimmed ? SolidUv.WithY((scroll + vertices[i].Position.Y) / ScanPeriod) : SolidUv, 0f, 0f);
    }

    static Texture MakeScanTexture()
    {
        // Rows 1 and 7 match, so the bright line at row 0 fades evenly on both sides across the
        // texture's seam.
        ReadOnlySpan<float> greys = [1f, 0.42f, 0.13f, 0.10f, 0.10f, 0.10f, 0.13f, 0.42f];
        var texture = new Texture(1, greys.Length)
        {
            Name = "TutorialSpotlightScanlines",
            Wrap = TextureWrap.Repeat,
            Filter = TextureFilter.Bilinear,
        };
        Span<Color32> rows = texture.Edit<Color32>();
        for (int y = 0; y < greys.Length; y++) rows[y] = new Color(new Vector3(greys[y]));
        return texture;
    }

    static void AddClippedGradient(UiMesh mesh, Rect clip, float y0, float y1, Color atY0, Color atY1)
    {
        // Colours are taken anew at the clipped edges, so pieces of different heights show one
        // unbroken gradient. A clip that starts halfway from y0 to y1 starts with the halfway
        // colour.
        float low = Math.Max(clip.YMin, y0), high = Math.Min(clip.YMax, y1);
        if (high <= low) return;
        AddGradientQuad(mesh, new(clip.XMin, low), new(clip.XMax, low), new(clip.XMax, high), new(clip.XMin, high),
            Color.Lerp(atY0, atY1, InverseLerp(y0, y1, low)), Color.Lerp(atY0, atY1, InverseLerp(y0, y1, high)));
    }

    void AddRollBar(UiMesh mesh, Rect area)
    {
        const float Half = RollBarHeight / 2f;
        // Runs from half a bar above the area to half a bar below it, so the bar is out of sight
        // when it jumps back. An area 1000 high gives a path of 1260.
        float middle = area.YMax + Half - (area.Height + RollBarHeight) * Repeat(time / RollBarSeconds, 1f);
        Color edge = Cyan.WithAlpha(0f), core = Cyan.WithAlpha(0.045f * dimOpacity);
        SplitAroundHoles(area, holes, pieces);
        foreach (Rect piece in pieces)
        {
            AddClippedGradient(mesh, piece, middle - Half, middle, edge, core);
            AddClippedGradient(mesh, piece, middle, middle + Half, core, edge);
        }
    }

    void AddCaptionPlate(UiMesh mesh)
    {
        // Low plates get smaller cuts, 6 for a height of 20, so that the cuts at two corners never
        // meet.
        float cut = Math.Min(CalloutCut, 0.3f * plateRect.Height);
        ChamferedRect(plateRect, cut, poly);
        for (int i = 0; i < poly.Length; i++) AddTriangle(mesh, plateRect.Center, poly[i], poly[(i + 1) % poly.Length], CalloutFill);
        AddStroke(mesh, 1.5f, Cyan);
        if (tailLength < 1f || tailDirection == 0f) return;

        // Keeps the tail's foot on the straight part of the edge: with a cut of 8 its centre stays
        // 30 from either side.
        float x = Clamp(tailX, plateRect.XMin + cut + TailHalfWidth, plateRect.XMax - cut - TailHalfWidth);
        float y = tailDirection > 0f ? plateRect.YMax : plateRect.YMin;
        ReadOnlySpan<Vector2> tail = [new(x - TailHalfWidth, y), new(x, y + tailDirection * tailLength), new(x + TailHalfWidth, y)];
        // The fill starts 3 units inside the plate and is drawn after the plate's stroke, which
        // reaches 1.5 inwards, so it hides the line across the tail's mouth.
        Vector2 overlap = Vector2.UnitY * (TailOverlap * tailDirection);
        AddTriangle(mesh, tail[0] - overlap, tail[2] - overlap, tail[1], CalloutFill);
        AddPolylineBand(mesh, tail, tail.Length, 1.5f, Cyan, Cyan);
    }

    void AddStroke(UiMesh mesh, float halfWidth, Color color) => AddPolygonBand(mesh, poly, poly.Length, -halfWidth, halfWidth, color, color);

    void AddGlow(UiMesh mesh, float from, float to, Color color) => AddPolygonBand(mesh, poly, poly.Length, from, to, color, color.WithAlpha(0f));
}
