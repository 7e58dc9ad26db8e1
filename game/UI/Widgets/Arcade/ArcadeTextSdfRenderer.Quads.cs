/*
 * Rewrites a label's finished mesh each time it is built, through OnPreRenderText, which Activate
 * hooks to the label. Collect records the arcade letters, a sort puts neighbours side by side,
 * WriteQuads stretches their quads in place, and FitGeometry scales the result into the label's
 * box. The order matters: WriteQuads looks for neighbours only at adjacent indices, and
 * FitGeometry measures the upright ink again with the slant that WriteCorner has already given the
 * vertices.
 */
using System.Runtime.InteropServices;
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

public sealed partial class ArcadeTextSdfRenderer
{
    const float SdfSpreadFactor = 2f;
    const int MaxNeighbourPages = 4;
    const float EdgeAllowance = 1.5f;    // design pixels
    const float GlowSigmas = 3.5f;

    readonly List<GlyphRecord> glyphs = [];

    /// <summary>In design pixels: how far the quads reach past the ink, and how far the effects themselves do.</summary>
    public static (float Reach, float Notional) RequiredReach(ArcadeTextPalette p, ArcadeTextEffect effect)
    {
        float offset = Math.Max(Math.Abs(p.shadowOffset.X), Math.Abs(p.shadowOffset.Y)), around = ReachAround(p, effect);
        var fine = effect == ArcadeTextEffect.LayeredArcade ? new Vector2(p.fineEdgeOffset, p.fineEdgeWidth) : Vector2.Zero;
        // Reach sizes the quads; Notional only decides on the range warning. With shadow offset 4,
        // shadow width 3, 5 around and no fine edge, they are 11.5 and 8.5.
        return (Widest(2f), Widest(1f));

        float Widest(float times) =>
            Math.Max(Math.Max(offset + times * p.shadowWidth, times * around), fine.X + times * fine.Y) + EdgeAllowance;
    }

    /// <summary>
    /// A layered glow 6 wide with a blur of 2 reaches 6 + 3.5 * 2 = 13, unless the outline is
    /// wider.
    /// </summary>
    static float ReachAround(ArcadeTextPalette p, ArcadeTextEffect effect) => effect == ArcadeTextEffect.LayeredArcade
        ? Math.Max(p.outerOutlineWidth, p.glowWidth + GlowSigmas * Math.Max(0f, p.glowBlur))
        : p.chromeContourWidth;

    void OnPreRenderText(UiMesh mesh)
    {
        if (lease == null) return;
        lease.EnsurePages();
        var (reach, notionalReach) = RequiredReach(ArcadeTextPalette.Current, effect);
        glyphs.Clear();
        foreach (ref var character in label.Layout.Characters)
            Collect(mesh, character, notionalReach);
        // With no arcade letters the native mesh stays as it was, unfitted.
        if (glyphs.Count == 0) return;

        glyphs.Sort(static (a, b) => (a.LineKey, a.Ink.Center.X).CompareTo((b.LineKey, b.Ink.Center.X)));
        WriteQuads(mesh, reach);
        if (fitInk) FitGeometry(mesh);
    }

    void Collect(UiMesh mesh, in TextCharacter character, float notionalReach)
    {
        if (character is not { Vertex: >= 0, Glyph: { } glyph } || !IsArcade(mesh.SectionOf(character.Vertex).Material)) return;
        var font = glyph.Font;
        if (character.Has(CharacterStyle.Italic))
        {
            WarnOnce(font, "Skewed (italic) glyph quads keep native styling.");
            return;
        }

        // At 2 design pixels to a texel and a gradient scale of 10, the range is 10. A shortfall
        // only warns; the letter is still collected.
        float range = DesignSize / font.PointSize * font.GradientScale / SdfSpreadFactor;
        if (notionalReach > range)
        {
            WarnOnce(font, $"{font.Name} has {range:0.##} design pixels of SDF range; wide effects are range-limited, not a full V8 match. "
                + "Face gradient remains enabled.");
        }

        float scale = character.Size / font.PointSize;
        // Corners 0 and 2 lie diagonally opposite, so their mean is the quad's centre. The ink box
        // is built around it.
        var middle = (mesh.Vertices[character.Vertex].Position + mesh.Vertices[character.Vertex + 2].Position).XY / 2f;
        // UvAt and WriteCorner divide by the scale, so letters of almost no size are left out.
        if (scale < 1e-6f) return;
        glyphs.Add(new GlyphRecord(glyph, character.Vertex, scale, character.Origin.Y, Rect.FromCenter(middle, glyph.Box().Size * scale)));
    }

    /// <summary>
    /// Expects the left letter first. Scales may differ by a thousandth at most, since one atlas
    /// offset has to serve the whole quad.
    /// </summary>
    static bool AreNeighbours(in GlyphRecord a, in GlyphRecord b) =>
        a.LineKey == b.LineKey && a.Glyph.Font == b.Glyph.Font && b.Glyph.Page < MaxNeighbourPages
        && Math.Abs(a.Scale - b.Scale) <= 0.001f * a.Scale && b.Ink.Center.X > a.Ink.Center.X + 0.001f;

    // Each letter owns the stretch from its own middle to its neighbour's; at the ends of a line, out to the reach.
    void WriteQuads(UiMesh mesh, float reach)
    {
        var all = CollectionsMarshal.AsSpan(glyphs);
        for (int i = 0; i < all.Length; i++)
        {
            var own = all[i];
            GlyphRecord? next = i + 1 < all.Length && AreNeighbours(own, all[i + 1]) ? all[i + 1] : null;
            // Covers the height of both letters, so a tall neighbour's effects are not cut off
            // above a low letter.
            var around = own.Ink.Union(next?.Ink ?? own.Ink).Grown(reach * own.UnitsPerDesignPixel);
            float left = i > 0 && AreNeighbours(all[i - 1], own) ? own.Ink.Center.X : own.Ink.XMin - reach * own.UnitsPerDesignPixel;
            float right = Math.Max(next?.Ink.Center.X ?? around.XMax, left + 0.0001f);
            WriteCorner(mesh, 0, new Vector2(left, around.YMin), own, next);
            WriteCorner(mesh, 1, new Vector2(left, around.YMax), own, next);
            WriteCorner(mesh, 2, new Vector2(right, around.YMax), own, next);
            WriteCorner(mesh, 3, new Vector2(right, around.YMin), own, next);
        }
    }

    void WriteCorner(UiMesh mesh, int corner, Vector2 point, in GlyphRecord own, in GlyphRecord? next)
    {
        var vertex = mesh[own.Start + corner];
        // Without a neighbour the subtraction yields null and the offset becomes zero. Texture
        // coordinates come from the upright point; only the position is slanted.
        Vector2 uv = own.UvAt(point), toNeighbour = next?.UvAt(point) - uv ?? Vector2.Zero;
        vertex.Position = new Vector3(Vector2.Transform(point, Slant(own.Baseline)), vertex.Position.Z);
        vertex.Uv0 = new Vector4(uv, vertex.Uv0.Z, vertex.Uv0.W);
        // The page, counted from 1, is added to the left bound: 0.25 on page 2 becomes 3.25, while
        // zero stands for no neighbour.
        vertex.Uv1 = next is { } neighbour ? neighbour.Safe + Vector4.UnitX * (neighbour.Glyph.Page + 1) : Vector4.Zero;
        vertex.Uv2 = new Vector4((point.Y - own.Baseline) / own.UnitsPerDesignPixel, 0f, toNeighbour.X, toNeighbour.Y);
        vertex.Uv3 = own.Safe;
        mesh[own.Start + corner] = vertex;
    }

    /// <summary>
    /// Shifts x by -lean for each unit above the baseline. At -12 degrees lean is about -0.21, so a
    /// point 100 up moves some 21 to the right.
    /// </summary>
    Matrix3x2 Slant(float baseline) => new(1f, 0f, -lean, 1f, lean * baseline, 0f);

    void FitGeometry(UiMesh mesh)
    {
        Rect ink = glyphs[0].Ink.Transformed(Slant(glyphs[0].Baseline)), margins = EffectMargins(ArcadeTextPalette.Current);
        float largestUnit = 0f;
        foreach (var glyph in glyphs)
        {
            ink = ink.Union(glyph.Ink.Transformed(Slant(glyph.Baseline)));
            // Margins follow the largest letter, so they suffice for all sizes in the text.
            largestUnit = Math.Max(largestUnit, glyph.UnitsPerDesignPixel);
        }

        Rect content = Rect.FromMinMax(ink.Min + margins.Min * largestUnit, ink.Max + margins.Max * largestUnit), box = label.TextBox;
        var ratio = box.Size / Vector2.Max(content.Size, new Vector2(0.001f));
        // Enlarges as well as shrinks. Content of 200 by 50 in a box of 100 by 50 gives 0.5.
        float fit = Math.Max(0f, Math.Min(ratio.X, ratio.Y));
        var middle = box.Center;
        // Puts the ink's own edge on the box's edge, so the effects spill over it on that side.
        if (label.Align == TextAlign.Left) middle.X = box.XMin + (content.Center.X - ink.XMin) * fit;
        if (label.Align == TextAlign.Right) middle.X = box.XMax + (content.Center.X - ink.XMax) * fit;
        // Letters that kept their native look are moved as well, so they stay in place among the
        // others.
        foreach (ref var vertex in mesh.Vertices)
        {
            vertex.Position = new Vector3(middle + (vertex.Position.XY - content.Center) * fit, vertex.Position.Z);
            vertex.Uv.W *= fit;
        }
    }

    /// <summary>The box, in design pixels, that the effects draw around a single point of ink.</summary>
    Rect EffectMargins(ArcadeTextPalette p)
    {
        var margins = Disc(p.shadowWidth, p.shadowOffset).Union(Disc(ReachAround(p, effect), Vector2.Zero));
        if (effect == ArcadeTextEffect.LayeredArcade) margins = margins.Union(Disc(p.fineEdgeWidth, new Vector2(0f, p.fineEdgeOffset)));
        return margins.Grown(cropMargin);

        // A positive Y offset points down, and the slant shifts it sideways: (0, 10) at a lean of
        // -0.21 becomes (-2.1, -10).
        Rect Disc(float radius, Vector2 offset) => new Rect(offset.X + lean * offset.Y, -offset.Y, 0f, 0f).Grown(radius + EdgeAllowance);
    }

    /// <param name="Start">The first vertex of its quad.</param>
    /// <param name="Scale">Label units for each atlas texel.</param>
    /// <param name="Ink">Its box in the label's space, upright and without padding.</param>
    readonly record struct GlyphRecord(Glyph Glyph, int Start, float Scale, float Baseline, Rect Ink)
    {
        /// <summary>
        /// Rounds to quarter units, so baselines of 10 and 10.1 both give 40 and share a line.
        /// </summary>
        public int LineKey => Maths.RoundToInt(Baseline * 4f);
        public float UnitsPerDesignPixel => Scale * Glyph.Font.PointSize / DesignSize;

        /// <summary>The part of the page that may be sampled without touching another letter.</summary>
        public Vector4 Safe
        {
            get
            {
                // Stops half a texel short of the full padding, so that bilinear filtering does
                // not reach beyond it.
                var uv = Glyph.Uv(Glyph.Font.Padding - 0.5f);
                return new Vector4(uv.Min, uv.XMax, uv.YMax);
            }
        }

        /// <summary>
        /// Also holds outside the ink, where it runs on in a straight line past the letter's own
        /// box.
        /// </summary>
        public Vector2 UvAt(Vector2 point) => Glyph.Uv().Min + (point - Ink.Min) / (Glyph.Font.PageSize * Scale);
    }
}
