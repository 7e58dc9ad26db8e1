namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    // Flat polygons, each in one cell of the gallery's atlas and with one shade.
    sealed partial class Gallery
    {
        const float CellMetres = 3f, HazardMetres = 1.4f;       // of surface for each repeat of a cell
        const float CellSize = 0.25f, InsetUv = 0.005859375f, UsableUv = CellSize - 2f * InsetUv;
        const float OwnShade = -1f;                             // the shade follows from the way a face looks

        /// <summary>The cells of the 4 x 4 atlas, from the top left.</summary>
        enum Cell { Weathered, Pale, Stained, Moss, Dark, Housing, Lens, Hazard, Joint, Cap, Shrub }

        static (Vector2 Origin, bool Flat, float Metres) CellOrigin(Cell cell) => (
            new((int)cell % 4 * CellSize, 1f - ((int)cell / 4 + 1) * CellSize),
            cell is Cell.Housing or Cell.Lens or Cell.Joint,
            cell == Cell.Hazard ? HazardMetres : CellMetres);

        /// <summary>Fits a convex polygon into its cell. Its front looks towards the hint, which need not be exact.</summary>
        void Face(ReadOnlySpan<Vector3> pts, Vector3 hint, Cell cell, Vector3 o, float shade = OwnShade, Sub sub = Sub.Gallery)
        {
            if (!Facing(pts, hint, out Vector3 n, out bool forward)) return;
            var (u, v) = TextureAxes(n, hint, o);
            var (origin, flat, metres) = CellOrigin(cell);
            Vector2 low = new(float.MaxValue), high = new(float.MinValue);
            foreach (Vector3 p in pts)
            {
                var at = new Vector2(Vector3.Dot(u, p), Vector3.Dot(v, p));
                (low, high) = (Vector2.Min(low, at), Vector2.Max(high, at));
            }
            float scale = UsableUv / MathF.Max(metres, MathF.Max(high.X - low.X, high.Y - low.Y));
            Color32 colour = ShadeColour(shade >= 0f ? shade : ShadeOf(n, o));
            int first = mesher.vertices.Count;
            foreach (Vector3 p in pts)
            {
                var uv = flat
                    ? origin + new Vector2(CellSize / 2f)
                    : origin + new Vector2(InsetUv + scale * (Vector3.Dot(u, p) - low.X), CellSize - InsetUv - scale * (high.Y - Vector3.Dot(v, p)));
                mesher.Vert(p, n, uv, default, colour);
            }
            Fan(sub, first, pts.Length, forward);
        }

        void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 hint, Cell cell, Vector3 o, float shade = OwnShade, Sub sub = Sub.Gallery) =>
            Face([a, b, c, d], hint, cell, o, shade, sub);

        /// <summary>A piece of a long surface that is cut where its texture repeats; each point comes with its metres in the repeat.</summary>
        void TiledFace(Vector3 hint, Cell cell, float shade, params ReadOnlySpan<(Vector3 Point, Vector2 Metres)> corners)
        {
            Vector3[] pts = [.. corners.ToArray().Select(corner => corner.Point)];
            if (!Facing(pts, hint, out Vector3 n, out bool forward)) return;
            Vector2 origin = CellOrigin(cell).Origin;
            int first = mesher.vertices.Count;
            foreach (var (point, metres) in corners)
            {
                Vector2 share = new(Maths.Clamp01(metres.X / CellMetres), Maths.Clamp01(metres.Y / CellMetres));
                Vector2 uv = new(InsetUv + share.X * UsableUv, CellSize - InsetUv - share.Y * UsableUv);
                mesher.Vert(point, n, origin + uv, default, ShadeColour(shade));
            }
            Fan(Sub.Gallery, first, corners.Length, forward);
        }

        void Fan(Sub sub, int first, int count, bool forward)
        {
            for (int i = 1; i + 1 < count; i++)
                mesher.TriRaw(sub, first, first + (forward ? i : i + 1), first + (forward ? i + 1 : i));
        }

        /// <summary>A polygon's normal, turned to the hint; false for one without area.</summary>
        static bool Facing(ReadOnlySpan<Vector3> pts, Vector3 hint, out Vector3 n, out bool forward)
        {
            n = default;
            for (int i = 1; i + 1 < pts.Length; i++) n += Vector3.Cross(pts[i] - pts[0], pts[i + 1] - pts[0]);
            forward = Vector3.Dot(hint, n) >= 0f;
            if (n.LengthSquared() < 1e-10f) return false;
            n = Vector3.Normalize(forward ? n : -n);
            return true;
        }

        /// <summary>On walls, up in the texture is up in the world.</summary>
        static (Vector3 U, Vector3 V) TextureAxes(Vector3 n, Vector3 hint, Vector3 o)
        {
            bool level = MathF.Abs(n.Y) > 0.7f;
            Vector3 across = MathF.Abs(hint.Y) < 0.9f && hint != default ? hint : o;
            Vector3 u = level ? Level(new(across.Z, 0f, -across.X)) : new Vector3(n.Z, 0f, -n.X).Normalized();
            if (u.LengthSquared() < 1e-6f) u = Level(Vector3.Cross(n, Vector3.UnitZ));
            Vector3 v = Vector3.Cross(n, u).Normalized();
            return !level && v.Y < 0f ? (-u, -v) : (u, v);
        }

        /// <summary>Where a long surface is cut: at the repeats of its texture, and at both ends.</summary>
        static List<float> TileCuts(float lo, float hi)
        {
            const float sliver = 0.05f;
            List<float> cuts = [lo];
            for (float a = MathF.Ceiling(lo / CellMetres) * CellMetres; a < hi - sliver; a += CellMetres)
            {
                if (a > lo + sliver) cuts.Add(a);
            }
            cuts.Add(hi);
            return cuts;
        }

        /// <summary>A coordinate measured from the start of the repeat that holds <paramref name="mid"/>.</summary>
        static float InTile(float v, float mid) => v - MathF.Floor(mid / CellMetres) * CellMetres;

        /// <summary>How dark it is on a face, from 0 under the open sky to 1.</summary>
        static float ShadeOf(Vector3 n, Vector3 o) =>
            n.Y > 0.55f ? 0f : n.Y < -0.55f ? 0.6f : Maths.Clamp01(0.38f - 0.26f * Vector3.Dot(o, Level(n)));

        static Color32 ShadeColour(float shade) => new(ByteOf(shade), 0, 0, 255);

        static byte ByteOf(float share) => (byte)Maths.RoundToInt(Maths.Clamp01(share) * 255f);
    }
}
