/*
 * Builds the car's meshes in one pass over the thinned triangles, writing each face and then
 * whatever its three edges call for. An edge with a neighbour may get a wall or a gap, and an open
 * edge of the body gets a piece of underside. Everything is collected for the right half and
 * mirrored at the end. The collecting meshes are never emptied, so Write is meant to be called
 * once per writer.
 */
using static Vantor.Bakery.Cars.ThinnedSkin;

namespace Vantor.Bakery.Cars;

/// <summary>Turns the thinned right half into both sides of a car: faces, walls of sunken parts, panel gaps and the underside.</summary>
public sealed class SkinWriter(ThinnedSkin skin, BodyShape body, CarVersion version)
{
    const float ArchReturn = .022f;

    readonly CarMesh half = new(), leftOnly = new();
    readonly Dictionary<CarStatement, CarMesh> lensHalves = [];

    public (CarMesh Shell, Dictionary<CarStatement, CarMesh> Lenses) Write()
    {
        foreach (var triangle in skin.Triangles)
        {
            WriteFace(triangle);
            for (int edge = 0; edge < 3; edge++) WriteEdge(triangle, edge);
        }
        var shell = half.BothSides();
        // Added once the half has been doubled, so that the gaps of negative pieces land on the
        // mirrored side only.
        shell.AddMirrored(leftOnly);
        return (shell, lensHalves.ToDictionary(lens => lens.Key, lens => lens.Value.BothSides()));
    }

    void WriteFace(ThinnedSkin.Triangle triangle)
    {
        var region = triangle.Region;
        var mesh = half;
        if (region.Lamp != null && !lensHalves.TryGetValue(region.Lamp, out mesh)) lensHalves[region.Lamp] = mesh = new CarMesh();
        mesh.Triangle(region.Finish.Layer, VertexOf(triangle.Corners[0]), VertexOf(triangle.Corners[1]), VertexOf(triangle.Corners[2]));
    }

    static CarVertex VertexOf(Corner corner)
    {
        var (region, source) = (corner.Region, corner.Vertex.Source);
        var vertex = CarVertex.Of(PlaceOf(corner), corner.Normal, region.Finish, region.Panel);
        if (region.Finish.Layer == Layer.Lens) return vertex with { Uv = new Vector4(region.Frame.Unit(source), 0, 0) };
        // The 1 in Z marks a window pane; Glazing looks for it when it gathers the edges of the
        // glass.
        if (region.IsWindow) return vertex with { Uv = new Vector4(region.Frame.Unit(source), 1, 0) };
        if (region.Finish.Pattern != TrimPattern.None && region.Frame != null)
        {
            // Unit times Size gives metres, and the pitch turns them into cells: halfway along a
            // frame of .4 with a pitch of .02 is cell 10.
            var cells = region.Frame.Unit(source) * region.Frame.Size / region.Finish.Pitch;
            return vertex with { Uv = new Vector4(cells, (float)region.Finish.Pattern, 0) };
        }
        if (region.Finish.Layer != Layer.Paint) return vertex;

        const float shadePerMetre = 14;
        // Sunken paint darkens with depth until 1/14 metre, about .071. A highlight of 1 at a
        // depth of .02 gives 1 - .28 = .72; paint standing proud loses nothing.
        float light = region.Highlight - Math.Clamp(region.DepthAt(source) * shadePerMetre, 0, 1);
        return vertex with { Uv = vertex.Uv with { Y = light } };
    }

    static Vector3 PlaceOf(Corner corner)
    {
        var vertex = corner.Vertex;
        if (corner.Region.Depth == 0) return vertex.Position;
        var outward = Vector3.Zero;
        // Summing over all triangles at the vertex, instead of taking this corner's normal, gives
        // its corners one common direction, so regions of equal depth stay joined across a crease.
        foreach (var triangle in vertex.Triangles) outward += triangle.At(vertex).Normal;
        // Keeps the point in the centre plane, where it has to meet its mirror image.
        if (vertex.Source.IsOnCentreLine) outward.X = 0;
        return vertex.Position - outward.Normalized() * corner.Region.DepthAt(vertex.Source);
    }

    void WriteEdge(ThinnedSkin.Triangle triangle, int edge)
    {
        Corner from = triangle.Corners[edge], to = triangle.Corners[(edge + 1) % 3];
        if (triangle.Across(edge) is not { } other)
        {
            // The centre line is open only because this is one half; mirroring closes it.
            bool onCentreLine = from.Vertex.Source.IsOnCentreLine && to.Vertex.Source.IsOnCentreLine;
            if (from.Vertex.Source.Shell == body && !onCentreLine) WriteUnderside(PlaceOf(from), PlaceOf(to));
            return;
        }

        var (near, far) = (triangle.Region, other.Region);
        // Both triangles come by this edge, and the strict comparison lets only the shallower one
        // write the wall. At equal depth a ramp counts as the shallower.
        if (near.Depth < far.Depth || near.Depth == far.Depth && near.IsRamp && !far.IsRamp)
        {
            var (wall, panel) = far.Depth > 0 ? (far.Wall, far.Panel) : (near.Wall, near.Panel);
            // The edge is taken backwards, from its end to its start, so that the wall's winding
            // agrees with the face beside it.
            half.Quad(PlaceOf(to), PlaceOf(from), PlaceOf(other.At(from.Vertex)), PlaceOf(other.At(to.Vertex)), wall, panel);
        }
        else if (near.Depth == far.Depth && near.Piece < far.Piece && near.Finish.Layer == Layer.Paint && far.Finish.Layer == Layer.Paint)
        {
            (near.Piece < 0 ? leftOnly : half).Gap(PlaceOf(from), PlaceOf(to), from.Normal, to.Normal);
        }
    }

    /// <summary>The open edge of lip and arches is turned in and closed to the centre line, which makes floor and wheel wells.</summary>
    void WriteUnderside(Vector3 from, Vector3 to)
    {
        // Where both ends lie more than .5 out, a black strip comes first and the floor starts at
        // its inner edge: an edge at .8 gets a strip to .778, then floor to 0.
        if (version.IsNear && Math.Min(from.X, to.X) > .5f)
        {
            var inwards = Vector3.Left * ArchReturn;
            half.Quad(to, from, from + inwards, to + inwards, Finish.Black);
            (from, to) = (from + inwards, to + inwards);
        }
        half.Quad(to, from, from.WithX(0), to.WithX(0), Finish.Dark);
    }
}
