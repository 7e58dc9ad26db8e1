/*
 * Bends catalog models along the railway lines into a sector's mesh, and hashes what that mesh is
 * made from. Append and Mix both take their pieces from Owned, so the hash follows the pieces that
 * get built. For a piece, Append fetches a sliced model, lets Bend move its vertices onto the line
 * and adds the triangles to sub-meshes by palette entry. A new input to the mesh has to be mixed
 * into the hash too, or a change to it would go unnoticed.
 */
using System.Collections.Concurrent;
using static Vantor.Bakery.Levels.BuildHash;
using Piece = Vantor.Bakery.Levels.RailSpans.Piece;

namespace Vantor.Bakery.Levels;

/// <summary>Bends the pieces of a railway along their line, into the mesh of a sector's placements.</summary>
public static class RailMesher
{
    const int BuildVersion = 2, Tag = 0x5241494C;
    const float ShortestModel = 0.1f, CutTolerance = 0.001f;

    sealed class State
    {
        /// <summary>
        /// The key holds the kind's hash, so a kind whose hash changed is sliced anew.
        /// </summary>
        public readonly ConcurrentDictionary<(int Kind, uint Hash, int Slabs, float Length), MeshSlice.Sliced> sliced = [];
    }

    /// <summary>The model that a run is made of, and its place in the catalog.</summary>
    readonly record struct RunModel(int Index, PlacementKind Kind, ModelCache.Flat Flat);

    /// <summary>To be called after models or kinds were edited.</summary>
    public static void ClearCache() => LevelScope.State<State>().sliced.Clear();

    public static void Append(float start, float end, PlacementStyle style, PlacementCatalog catalog, MeshBuilder builder)
    {
        foreach (var (piece, kind, model) in Owned(start, end, catalog))
        {
            float length = RailSpans.ModelLength(piece, kind);
            var sliced = Sliced(model, Slabs(piece, kind), length, piece.cut);
            // Maps a vertex of the slice to its index in the builder, -1 until first used.
            // Vertices shared by triangles are thus added once, and those of skipped pieces not at
            // all.
            int[] moved = new int[sliced.vertices.Length];
            Array.Fill(moved, -1);
            for (int i = 0; i < model.Flat.pieces.Length; i++)
            {
                int entry = style.PaletteIndex(PlacementMesher.PieceMaterial(model.Kind, model.Flat, i));
                if (entry < 0) continue;
                var target = builder.Indices(PlacementMesher.Submesh(style.WireSubCount, entry, mid: true));
                Emit(sliced.body[i]);
                if (piece.startCap) Emit(sliced.startCap[i]);
                if (piece.endCap) Emit(sliced.endCap[i]);

                void Emit(int[] triangles)
                {
                    foreach (int vertex in triangles)
                    {
                        if (moved[vertex] < 0) moved[vertex] = Bend(sliced, vertex, piece, length, builder);
                        target.Add(moved[vertex]);
                    }
                }
            }
        }
    }

    /// <summary>A sector without a railway leaves the hash as it is.</summary>
    public static void Mix(ref uint h, float start, float end)
    {
        bool first = true;
        foreach (var (piece, kind, model) in Owned(start, end, PlacementSites.Catalog))
        {
            if (first) MixU(ref h, BuildVersion);
            if (first) MixU(ref h, Tag);
            first = false;
            MixU(ref h, model.Index);
            MixU(ref h, PlacementSites.KindHash.ElementAtOrDefault(model.Index));
            MixF(ref h, RailSpans.ModelLength(piece, kind));
            MixU(ref h, Slabs(piece, kind));
            MixF(ref h, piece.lateral, piece.drop, piece.start, piece.length, piece.cut);
            // Packs both caps into one number: 0 for none, 1 for start, 2 for end, 3 for both.
            MixU(ref h, (piece.startCap ? 1 : 0) + (piece.endCap ? 2 : 0));
            // The curve itself: moving a sample has to change the hash even if the piece's own
            // numbers stay the same.
            for (int i = piece.firstSample; i <= piece.lastSample; i++)
            {
                MixF(ref h, RailSpans.Samples[i].position);
                MixF(ref h, RailSpans.Samples[i].distance);
            }
            // Append picks sub-meshes by these entries, so a reordered palette has to change the
            // hash.
            for (int i = 0; i < model.Flat.pieces.Length; i++)
                MixU(ref h, PlacementSites.Style?.PaletteIndex(PlacementMesher.PieceMaterial(model.Kind, model.Flat, i)) ?? -1);
        }
    }

    /// <summary>A piece on a straight or a wide curve stays whole.</summary>
    public static int Slabs(in Piece piece, in RailKind kind)
    {
        if (kind.slices <= 1) return 1;
        var line = RailSpans.Lines[piece.line];
        // One sample tighter than straightRadius slices the whole piece: with a limit of 800 m, a
        // single 600 m is enough.
        for (int i = piece.firstSample; i <= piece.lastSample; i++)
            if (RailSpans.RadiusAt(line, i) < kind.straightRadius) return kind.slices;
        return 1;
    }

    static IEnumerable<(Piece Piece, RailKind Kind, RunModel Model)> Owned(float start, float end, PlacementCatalog catalog)
    {
        if (RailSpans.Style == null || catalog == null) yield break;
        foreach (Piece piece in RailSpans.Pieces)
        {
            // A piece whose place along the road is not a number belongs to no sector.
            if (float.IsNaN(piece.along) || !PlacementSites.Owns(piece.along, start, end)) continue;
            RailKind kind = RailSpans.Style.Kind(RailSpans.Lines[piece.line].kind);
            if (ModelOf(catalog, kind, piece.run) is { } model) yield return (piece, kind, model);
        }
    }

    static RunModel? ModelOf(PlacementCatalog catalog, in RailKind kind, int run)
    {
        var (id, length) = run switch
        {
            RailSpans.DeckRun => (RailSpans.Style.deck, RailSpans.Style.deckLength),
            RailSpans.TrackRun => (kind.segment, kind.segmentLength),
            _ => (kind.sideRuns[run].kind, kind.sideRuns[run].step),
        };
        int index = catalog.IndexOf(id);
        var found = catalog.kinds.ElementAtOrDefault(index);
        // Null makes Owned leave the piece out, from mesh and hash alike.
        return length > ShortestModel && PlacementMesher.Model(found) is { } flat ? new RunModel(index, found, flat) : null;
    }

    /// <summary>Whole models are sliced once; a shortened one has no end face.</summary>
    static MeshSlice.Sliced Sliced(RunModel model, int slabs, float length, float cut)
    {
        // The model is centred on zero, while the cut counts from its start: length 10 and cut 4
        // keep -5 to -1. This bypasses the cache, as its key holds no cut.
        if (cut < length - CutTolerance) return MeshSlice.Slice(model.Flat, slabs, -length / 2f, length / 2f, cut - length / 2f);
        uint hash = PlacementSites.KindHash.ElementAtOrDefault(model.Index);
        return LevelScope.State<State>().sliced.GetOrAdd((model.Index, hash, slabs, length),
            _ => MeshSlice.Slice(model.Flat, slabs, -length / 2f, length / 2f));
    }

    static int Bend(MeshSlice.Sliced model, int vertex, in Piece piece, float length, MeshBuilder builder)
    {
        Vector3 place = model.vertices[vertex], normal = model.normals[vertex];
        // Z runs from -length / 2 to length / 2. With start 100, length 10 and stretch 1.02, the
        // ends land at 100 and 110.2.
        float distance = piece.start + (length / 2f + place.Z) * piece.stretch;
        Vector3 foot = RailSpans.PointAt(RailSpans.Lines[piece.line], distance, out var along, out _);
        // Level and at right angles to the line, so the track does not lean in a curve. A vertical
        // line has no such direction and falls back to Right.
        Vector3 across = new Vector3(along.Z, 0f, -along.X).NormalizedOr(Vector3.Right);
        // On a slope, along is not at right angles to up, so the turned normal has to be
        // normalized again.
        return builder.AddVertex(
            foot + across * (place.X + piece.lateral) + Vector3.Up * (place.Y - piece.drop),
            (across * normal.X + Vector3.Up * normal.Y + along * normal.Z).Normalized(), model.uv[vertex], model.colors[vertex]);
    }
}
