/*
 * Builds plates, soft bands, rounded cards, shades and slanted tags straight into the mesh, for
 * the symbols that BuildMesh draws without a MarkerOutline. AddPlate layers AddCapsule and
 * AddBand, whose edges meet because both take their points from OnCapsule. Helpers that add their
 * own vertices count from the index of their first one, so they can follow other geometry in the
 * same mesh.
 */
namespace Vantor.UI.Widgets;

// The symbols that need no outline.
public sealed partial class MapMarkerGraphic
{
    const int Segments = 48;

    static readonly float[] ShadeColumns = [0f, 0.15f, 0.3f, 0.4f, 0.5f, 0.6f, 0.68f, 0.8f, 1f],
        ShadeRows = [0f, 0.3f, 0.55f, 0.7f, 0.85f, 1f];

    /// <summary>A point of a circle whose two halves are pulled apart sideways.</summary>
    static Vector2 OnCapsule(int segment, float radius, float stretch)
    {
        // The half step keeps points off the vertical axis, so 24 go to each side: segment 11 lies
        // at 86.25 degrees and moves right, segment 12 at 93.75 and moves left.
        Vector2 direction = Vector2.FromAngle(360f * (segment + 0.5f) / Segments);
        return direction * radius + new Vector2(direction.X >= 0f ? stretch : -stretch, 0f);
    }

    /// <summary>
    /// The rim fades outwards from its radius, the fill inwards, onto the rim beneath it. With
    /// radii of 20 and 18 the rim is gone at 21.6, and the fill is solid to 16.4.
    /// </summary>
    void AddPlate(UiMesh mesh, Vector2 centre, float rimRadius, float fillRadius, float stretch)
    {
        AddCapsule(mesh, centre, rimRadius, stretch, rimColor);
        AddBand(mesh, centre, rimRadius, rimRadius + EdgeFeather, stretch, rimColor);
        AddCapsule(mesh, centre, fillRadius - EdgeFeather, stretch, Color);
        AddBand(mesh, centre, fillRadius - EdgeFeather, fillRadius, stretch, Color);
    }

    static void AddCapsule(UiMesh mesh, Vector2 centre, float radius, float stretch, Color color)
    {
        int hub = mesh.Add(centre, color);
        for (int i = 0; i < Segments; i++)
        {
            mesh.Add(centre + OnCapsule(i, radius, stretch), color);
            mesh.AddTriangle(hub, hub + 1 + i, hub + 1 + (i + 1) % Segments);
        }
    }

    /// <summary>Fades out from the inner radius to the outer.</summary>
    static void AddBand(UiMesh mesh, Vector2 centre, float inner, float outer, float stretch, Color color)
    {
        // Read before anything is added: the pairs then lie at first + 2i for the inner point and
        // one more for the outer.
        int first = mesh.VertexCount;
        for (int i = 0; i < Segments; i++)
        {
            mesh.Add(centre + OnCapsule(i, inner, stretch), color);
            mesh.Add(centre + OnCapsule(i, outer, stretch), color.WithAlpha(0f));
            int next = first + 2 * ((i + 1) % Segments);
            mesh.AddQuad(first + 2 * i, first + 2 * i + 1, next + 1, next);
        }
    }

    void AddRoundedCard(UiMesh mesh, Rect box, float radius)
    {
        const int PerCorner = Segments / 4 + 1, Count = 4 * PerCorner;
        Rect centres = box.Grown(-radius);
        int hub = mesh.Add(box.Center, Color);
        for (int i = 0; i < Count; i++)
        {
            int corner = i / PerCorner;
            var centre = new Vector2(corner is 0 or 3 ? centres.XMax : centres.XMin, corner < 2 ? centres.YMax : centres.YMin);
            // Subtracting the corner repeats the angle at which the last one ended: points 12 and
            // 13 both stand at 90 degrees, about different centres, and the top side runs between
            // them.
            mesh.Add(centre + Vector2.FromAngle(360f * (i - corner) / Segments) * radius, Color);
            mesh.AddTriangle(hub, hub + 1 + i, hub + 1 + (i + 1) % Count);
        }
    }

    // Darkest behind the words on the left and along the bottom.
    void AddShade(UiMesh mesh, Rect box)
    {
        foreach (float down in ShadeRows)
        {
            foreach (float across in ShadeColumns)
            {
                // Clamped first, since a negative base with a fractional exponent gives NaN. For
                // an opaque Color the larger fade leaves 0.92 at the bottom left, 0.55 at the
                // bottom right and 0 at the top right.
                float rowFade = MathF.Pow(Maths.Clamp01((down - 0.55f) / 0.45f), 1.5f);
                float columnFade = MathF.Pow(Maths.Clamp01(1f - (across - 0.3f) / 0.38f), 1.3f);
                Color tone = Color.Lerp(Color, rimColor, (1f - down) * 0.45f * (1f - across));
                int vertex =
                    mesh.Add(
                        box.PointAt(new Vector2(across, 1f - down)), tone.WithAlpha(MathF.Max(0.55f * rowFade, 0.92f * columnFade) * Color.A));
                // Reaches back one whole row, so the vertices must be added row by row without
                // others between them.
                if (down > 0f && across > 0f)
                    mesh.AddQuad(vertex - ShadeColumns.Length - 1, vertex - ShadeColumns.Length, vertex, vertex - 1);
            }
        }
    }

    static void AddSlant(UiMesh mesh, Rect box, float lean, Color color) =>
        mesh.Fill([box.Min, new Vector2(box.XMax - lean, box.YMin), box.Max, new Vector2(box.XMin + lean, box.YMax)], color);
}
