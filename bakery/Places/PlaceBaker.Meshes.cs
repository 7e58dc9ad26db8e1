using Vantor.Environment;

namespace Vantor.Bakery.Places;

sealed partial class PlaceBaker
{
    const float CellSize = 5f, LeastMirroredArea = 0.12f, DarkLine = -0.34f, LightLine = 0.3f, LeastCardFill = 0.6f;
    const int OutermostCell = 2;

    // A portrait camera sees a sixth of a room, so the room is cut into cells that can be culled.
    void WriteMeshes(Texture map)
    {
        foreach (var piece in patches.GroupBy(patch => (patch.Owner, Cell: CellOf(patch), Small: IsTooSmallToMirror(patch))))
        {
            var mesh = new MeshBuilder();
            var byMaterial = piece.GroupBy(patch => patch.Material).ToArray();
            var shared = new Dictionary<Corner, int>(ReferenceEqualityComparer.Instance);
            foreach ((int part, var group) in byMaterial.Index())
            {
                foreach (Patch patch in group) WritePatch(mesh, part, patch, map, patch.HasChart ? new(shared.Comparer) : shared);
            }
            Node node = AddPiece(piece.Key.Owner, mesh.ToMesh(), [.. byMaterial.Select(group => group.Key)]);
            if (piece.Key.Small) node.Layer = Place.SmallThingsLayer;
        }
    }

    // Draws are dear too: what is long, and the few faces of the rarer materials, share one cell.
    Int3 CellOf(Patch patch) => patch.Length > 1.5f * CellSize || (patch.Material != surface && patch.Kind != BakeKind.Glow)
        ? new Int3(0, 1, 0)
        : Int3.Round(Vector3.Clamp(patch.Centre.Flat / CellSize, new(-OutermostCell), new(OutermostCell)));

    static bool IsTooSmallToMirror(Patch patch) =>
        patch.Kind is BakeKind.Floor or BakeKind.Loose || (patch.Kind == BakeKind.Lit && patch.Size.X * patch.Size.Y < LeastMirroredArea);

    static Node AddPiece(Node owner, Mesh mesh, Material[] materials)
    {
        var node = new Node("Baked", owner);
        node.SetPose(Vector3.Zero, Quaternion.Identity);
        node.Add(new MeshRenderer { Mesh = mesh, Materials = materials });
        return node;
    }

    // uv0: the place in the light map, then metres for patterns. uv1: the light of a small patch. uv2: a panel's line.
    static void WritePatch(MeshBuilder mesh, int part, Patch patch, Texture map, Dictionary<Corner, int> written)
    {
        bool level = MathF.Abs(patch.Normal.Y) > 0.95f, panel = patch.Kind == BakeKind.Lit && patch.IsPanel;
        Vector3 right = level ? Vector3.Right : Vector3.Normalize(Vector3.Cross(patch.Normal, Vector3.Up));
        Vector3 up = Vector3.Cross(right, patch.Normal);
        foreach (Corner corner in patch.Corners)
        {
            if (!written.TryGetValue(corner, out int vertex))
            {
                vertex = written[corner] = mesh.AddVertex(corner.Position, color: corner.Color);
                Vector2 texel = patch.HasChart ? patch.ChartAt + patch.ShareOf(corner) * ((Vector2)patch.ChartSize - Vector2.One) : default;
                Vector2 uv = patch.TakesLight ? (texel + new Vector2(0.5f)) / new Vector2(map.Width, map.Height) : corner.Uv;
                mesh.Uvs(0).Add(new(uv, Vector3.Dot(corner.Position, right), Vector3.Dot(corner.Position, up)));
                mesh.Uvs(1).Add(patch.HasChart ? default : Vector4.SquareRoot(corner.Light ?? default));
                mesh.Uvs(2).Add(panel ? LineAt(patch, corner) : default);
            }
            mesh.Indices(part).Add(vertex);
        }
    }

    // From -1 to 1 across the panel with y upwards, then the tone of its upper edge and that of the others.
    static Vector4 LineAt(Patch patch, Corner corner)
    {
        Vector2 place = patch.ShareOf(corner) * 2f - Vector2.One;
        place = MathF.Abs(patch.Across.Y) > MathF.Abs(patch.Along.Y)
            ? new(place.Y, place.X * Maths.Sign(patch.Across.Y))
            : new(place.X, place.Y * Maths.Sign(patch.Along.Y));
        return new(place, patch.Normal.Y < -0.5f ? DarkLine : LightLine, patch.Normal.Y > 0.5f ? LightLine : DarkLine);
    }

    // Every corner stands at the card's centre. uv0: the place in its picture, then its offset. uv1: its light.
    void WriteCards()
    {
        foreach (var group in words.Cards.GroupBy(card => (card.Owner, card.Material)))
        {
            var mesh = new MeshBuilder();
            foreach (Card card in group.OrderBy(card => card.Centre.Flat.Length()))
            {
                Vector3 inwards = -card.Centre.Flat.Normalized(), outside = card.Centre + Vector3.Up * card.Size.Y * 0.68f;
                Vector4 light = tracer.LightAt(outside, Vector3.Normalize(inwards * 0.5f + Vector3.Up), MiddleTurn, CornerRays);
                light.X = MathF.Max(light.X, LeastCardFill);
                int first = mesh.VertexCount;
                foreach (Vector2 share in (Vector2[])[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)])
                {
                    mesh.AddVertex(card.Centre, color: card.Color);
                    Vector2 offset = (share - new Vector2(0.5f)) * card.Size;
                    mesh.Uvs(0).Add(new(card.Uv.PointAt(share), offset.X, offset.Y));
                    mesh.Uvs(1).Add(Vector4.SquareRoot(light));
                }
                mesh.AddQuad(first, first + 1, first + 2, first + 3);
            }
            Mesh cards = mesh.ToMesh();
            cards.Bounds = cards.Bounds.Grown(group.Max(card => card.Size.Length()) / 2f);
            AddPiece(group.Key.Owner, cards, [group.Key.Material]);
        }
    }
}
