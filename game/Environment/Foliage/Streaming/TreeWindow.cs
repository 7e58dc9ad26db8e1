/*
 * Keeps meshes for the trees near the camera, in one WindowBuffer per draw group. Update asks the
 * chunk index which chunks are in reach, sorts their trees into removals and adds, removes first,
 * then adds by priority while the budgets last, closes a few gaps and finally lets the buffers
 * publish their draw ranges. The member list and memberOf point at each other and change together
 * in Add and Remove. When a buffer has no room left, Grow lays its whole group out anew.
 */
using System.Runtime.InteropServices;

namespace Vantor.Environment;

/// <summary>
/// Streams the meshes of single trees: those in view come first, the nearest before the others, within a budget of vertices and one of
/// uploads that its owner keeps.
/// </summary>
public sealed partial class TreeWindow : IDisposable
{
    /// <summary>The vertices that all groups may hold together.</summary>
    public const int MaxLiveVertices = 400000;

    /// <summary>
    /// Trees enter and leave at different limits, so that one on the border is not uploaded and
    /// dropped in turn.
    /// </summary>
    const float EnterDegrees = 3f, LeaveDegrees = 6f, EnterPad = 1f, EnterLeadSeconds = 0.15f, LeavePad = 3f, PlanePad = 0.5f;
    /// <summary>
    /// A cosine of 0.966 is a turn of about 15 degrees. InViewBonus has to stay far above the
    /// depths in use, because half of it, 500, tells trees in view from the others by their keys.
    /// </summary>
    const float CutDistance = 20f, CutTurnCos = 0.966f, CompactAbove = 0.2f, InViewBonus = 1000f;
    const int CompactPerFrame = 4;

    /// <summary>
    /// Vertices, trunk indices and canopy indices. With 32768 vertices a group starts with 16-bit
    /// indices; beyond 65536 they become 32-bit.
    /// </summary>
    static readonly BufferSize FirstSize = new(32768, 16384, 49152);

    public readonly record struct Stats(
        int Groups, int DrawnGroups, int Draws, int Members,
        long LiveTriangles, long SubmittedTriangles, long LiveVertices, long VertexCapacity);

    /// <summary>One tree that is there. Its stamp is the last update that found it.</summary>
    struct Member
    {
        public int placement, group, stamp;
        public WindowBuffer.Range range;
    }

    readonly TreeField field;
    readonly SetStyle[] styles;
    readonly WindowBuffer[] groups;
    /// <summary>
    /// Indices held per group, trunks and canopies together. Grow leaves the sums alone, since it
    /// moves trees without changing their counts.
    /// </summary>
    readonly long[] liveIndices;
    readonly Bounds[] boxes;
    readonly List<int[]> chunkTrees = [];
    /// <summary>
    /// chunkIds and chunkTrees run in step: the index answers with places in them, and chunkIds
    /// turns a place into the owner's chunk number.
    /// </summary>
    readonly List<int> chunkIds = [], queryScratch = [], removals = [];
    readonly List<(float Key, int Placement)> adds = [];
    readonly ChunkBoundsIndex chunkIndex = new();

    /// <summary>For each placement its place among the members, or -1.</summary>
    readonly int[] memberOf;
    readonly List<Member> members = [];
    int frameStamp;
    Vector3? lastCamera;
    Vector3 lastForward;

    /// <param name="groupMaterials">For each draw group, the material of its trunks and that of its canopies.</param>
    /// <param name="chunkTier">Only chunks of tier 0 have meshes.</param>
    public TreeWindow(Node parent, TreeField field, SetStyle[] styles, Material[][] groupMaterials, IReadOnlyList<int[]> chunkPlacements,
        int[] chunkTier, Bounds[] placementBounds, Bounds[] chunkBounds)
    {
        (this.field, this.styles, boxes) = (field, styles, placementBounds);
        memberOf = new int[placementBounds.Length];
        Array.Fill(memberOf, -1);
        for (int chunk = 0; chunk < chunkPlacements.Count; chunk++)
        {
            if (chunkTier[chunk] != 0) continue;
            chunkIds.Add(chunk);
            chunkTrees.Add(chunkPlacements[chunk]);
        }
        chunkIndex.Build([.. chunkIds.Select(chunk => chunkBounds[chunk])]);
        groups = [.. groupMaterials.Select((materials, i) => new WindowBuffer(parent, $"TreeWindow {i}", Layout, materials, FirstSize))];
        liveIndices = new long[groups.Length];
    }

    /// <summary>
    /// A view into the list's own storage, so that members can be changed in place. It must be
    /// taken anew after an add or a remove.
    /// </summary>
    Span<Member> Resident => CollectionsMarshal.AsSpan(members);

    /// <summary>Trees that are there.</summary>
    public int Members => members.Count;
    public int Adds { get; private set; }
    public int Removes { get; private set; }
    public int Regrows { get; private set; }
    public int Relocations { get; private set; }

    /// <summary>Trees in view that still wait after the last update, and those that are there.</summary>
    public int PendingVisible { get; private set; }
    public int VisibleMembers { get; private set; }

    /// <summary>Updates that left trees in view waiting, and how many at worst.</summary>
    public int LateFrames { get; private set; }
    public int WorstLate { get; private set; }
    public int DeferredAdds { get; private set; }
    public int LastFrameAdds { get; private set; }
    public int WorstFrameAdds { get; private set; }
    public long UploadBytes => groups.Sum(group => group.UploadBytes);

    public void CollectRenderers(List<Renderer> into) => into.AddRange(groups.Select(group => group.Renderer));

    public Stats GetStats()
    {
        var drawn = Array.FindAll(groups, group => group.Drawing);
        int draws = drawn.Sum(group => (group.TopA > 0 ? 1 : 0) + (group.TopB > 0 ? 1 : 0));
        // Submitted triangles reach up to the top of each region, gaps included: 9000 held indices
        // below tops of 12000 in sum give 3000 live against 4000 submitted.
        return new Stats(groups.Length, drawn.Length, draws, members.Count, liveIndices.Sum(indices => indices / 3), drawn.Sum(group => (group.TopA + group.TopB) / 3L),
            groups.Sum(group => (long)group.LiveVertices), groups.Sum(group => (long)group.VertexCapacity));
    }

    /// <param name="forward">Of the camera in the field's space; none when it is not known.</param>
    /// <param name="outEnd">How deep into the view trees have meshes.</param>
    /// <param name="occluded">Says of a chunk that nothing in it can be seen.</param>
    /// <param name="claimUpload">The owner's budget: so many bytes, and whether they are urgent.</param>
    public void Update(Camera camera, in Matrix4x4 localToWorld, Vector3 eye, Vector3? forward, float speed, float outEnd,
        Func<int, bool> occluded, Func<int, bool, bool> claimUpload)
    {
        frameStamp++;
        // A first update, a jump or a sharp turn counts as a cut: its adds are all claimed as
        // urgent, and trees left waiting are not counted as late.
        bool fills = lastCamera is not { } before || Vector3.Distance(before, eye) > CutDistance
            || (forward is { } ahead && Vector3.Dot(ahead, lastForward) < CutTurnCos);
        (lastCamera, lastForward) = (eye, forward ?? lastForward);

        // Without planes depth and occlusion alone decide, and the default frustums are not read.
        bool hasPlanes = camera != null && forward != null;
        Frustum view = default, enter = default, leave = default;
        if (hasPlanes)
        {
            (view, enter) = (WidenedPlanes(camera, 0f, localToWorld), WidenedPlanes(camera, EnterDegrees, localToWorld));
            leave = WidenedPlanes(camera, LeaveDegrees, localToWorld);
        }
        // With an outEnd of 60 and a speed of 40, trees enter up to 60 + 1 + 6 = 67 and leave
        // beyond 70.
        float enterDepth = outEnd + EnterPad + EnterLeadSeconds * speed, leaveDepth = enterDepth + LeavePad;
        adds.Clear();
        removals.Clear();
        int pending = 0, visible = 0;
        // Reaches as far as trees may stay. Members in chunks outside the sphere get no stamp and
        // are removed for that below.
        chunkIndex.QuerySphere(eye, leaveDepth, queryScratch);
        foreach (int chunk in queryScratch)
        {
            bool hidden = occluded?.Invoke(chunkIds[chunk]) ?? false;
            foreach (int tree in chunkTrees[chunk])
            {
                float depth = NearestDepth(tree, eye, forward);
                bool seen = !hidden && depth <= outEnd && (!hasPlanes || Inside(view, tree, 0f));
                if (memberOf[tree] >= 0)
                {
                    Resident[memberOf[tree]].stamp = frameStamp;
                    // Trees of an occluded chunk go at once, without the slack that depth and
                    // planes allow.
                    if (hidden || depth > leaveDepth || (hasPlanes && !Inside(leave, tree, 2f * PlanePad))) removals.Add(tree);
                    else if (seen) visible++;
                }
                else if (!hidden && depth <= enterDepth && (!hasPlanes || Inside(enter, tree, PlanePad)))
                {
                    // The bonus puts trees in view before the others, with the nearest first in
                    // both: at a depth of 30 the key is -970 in view and 30 out of it.
                    adds.Add((seen ? depth - InViewBonus : depth, tree));
                    if (seen) pending++;
                }
            }
        }
        // The strays are gathered before any is removed, since Remove reorders the list under this
        // span.
        foreach (ref readonly var member in Resident)
            if (member.stamp != frameStamp) removals.Add(member.placement);
        foreach (int tree in removals) Remove(tree);

        adds.Sort(static (a, b) => a.Key.CompareTo(b.Key));
        LastFrameAdds = AddWithin(fills, claimUpload, ref pending, ref visible);
        Compact(claimUpload);
        (PendingVisible, VisibleMembers, WorstFrameAdds) = (Math.Max(0, pending), visible, Math.Max(WorstFrameAdds, LastFrameAdds));
        if (pending > 0 && !fills) (LateFrames, WorstLate) = (LateFrames + 1, Math.Max(WorstLate, pending));
        foreach (var group in groups) group.Apply();
    }

    public void Dispose() => Array.ForEach(groups, group => group.Dispose());

    /// <summary>
    /// Takes the sorted adds in turn until the vertex limit or the owner's budget stops it, and
    /// returns how many trees came in.
    /// </summary>
    int AddWithin(bool fills, Func<int, bool, bool> claimUpload, ref int pending, ref int visible)
    {
        int added = 0;
        long live = groups.Sum(group => (long)group.LiveVertices);
        for (int i = 0; i < adds.Count; i++)
        {
            var (key, tree) = adds[i];
            var need = NeedOf(tree);
            if (need.vertices == 0) continue;
            live += need.vertices;
            // Stops the round rather than trying smaller trees, so a later key does not overtake
            // an earlier one.
            if (live > MaxLiveVertices) break;
            if (!claimUpload(BytesOf(need, GroupOf(tree)), fills || key < -InViewBonus / 2f))
            {
                // Counts this tree and all those behind it. Trees held back by the vertex limit
                // are not counted here.
                DeferredAdds += adds.Count - i;
                break;
            }
            Add(tree);
            added++;
            if (key < -InViewBonus / 2f) (pending, visible) = (pending - 1, visible + 1);
        }
        return added;
    }

    /// <summary>
    /// A failed take leaves nothing taken, so it can be repeated after Grow. The tree is not yet a
    /// member then, which is why its need is passed along.
    /// </summary>
    void Add(int tree)
    {
        int group = GroupOf(tree);
        var (need, buffer) = (NeedOf(tree), groups[group]);
        WindowBuffer.Range range;
        while (!buffer.TryTake(need, out range)) Grow(group, need);
        memberOf[tree] = members.Count;
        members.Add(new Member { placement = tree, group = group, stamp = frameStamp, range = range });
        Upload(members[^1]);
        liveIndices[group] += need.a + need.b;
        Adds++;
    }

    /// <summary>
    /// The last member fills the gap, so the list stays dense: removing tree 5 from [5, 8, 3]
    /// leaves [3, 8], and memberOf[3] becomes 0.
    /// </summary>
    void Remove(int tree)
    {
        int place = memberOf[tree];
        if (place < 0) return;
        var member = members[place];
        groups[member.group].Release(member.range);
        liveIndices[member.group] -= member.range.aCount + member.range.bCount;

        // The last one takes the free place.
        memberOf[members[^1].placement] = place;
        members[place] = members[^1];
        members.RemoveAt(members.Count - 1);
        // Has to follow the move: if the tree is itself the last member, the move has just written
        // its own place back.
        memberOf[tree] = -1;
        Removes++;
    }

    /// <summary>Makes room, and lays all trees of the group out anew.</summary>
    void Grow(int group, BufferSize need)
    {
        // GrowTo drops all ranges of the buffer, even if it had room enough in pieces. The old
        // ranges are therefore replaced below and must not be released.
        groups[group].GrowTo(members.FindAll(member => member.group == group)
            .Aggregate(need, (sum, member) => sum + NeedOf(member.placement)));
        foreach (ref var member in Resident)
        {
            if (member.group != group) continue;
            groups[group].TryTake(NeedOf(member.placement), out member.range);
            Upload(member);
        }
        Regrows++;
    }

    /// <summary>Moves trees from the top of a region that has many gaps into those gaps, so that less is drawn in vain.</summary>
    void Compact(Func<int, bool, bool> claimUpload)
    {
        // The list is searched afresh for each move, because Remove and Add change it. A move also
        // counts in Adds and Removes, and its upload is claimed as not urgent.
        for (int moved = 0; moved < CompactPerFrame; moved++)
        {
            int loose = -1;
            foreach (ref readonly var member in Resident)
                if (loose < 0 && groups[member.group].IsTopOfLooseRegion(member.range, CompactAbove)) loose = member.placement;
            if (loose < 0 || !claimUpload(BytesOf(NeedOf(loose), GroupOf(loose)), false)) return;
            Remove(loose);
            Add(loose);
            Relocations++;
        }
    }

    /// <summary>
    /// Indices count from the first vertex of the whole mesh, and the canopy's vertices follow the
    /// trunk's: with vStart 1000 and 40 trunk vertices, trunk index 3 becomes 1003 and canopy index
    /// 3 becomes 1043.
    /// </summary>
    void Upload(in Member member)
    {
        var (variant, style) = (VariantOf(member.placement), StyleOf(member.placement));
        var (range, buffer) = (member.range, groups[member.group]);
        WriteTree(buffer.WriteVertices<Vertex>(range), 0, field.Get(member.placement), variant, style);
        int[] indices = buffer.Indices(Math.Max(range.aCount, range.bCount));
        for (int i = 0; i < range.aCount; i++) indices[i] = range.vStart + variant.trunk.indices[i];
        // Both parts share one scratch array, so the trunk must be written out before the canopy
        // overwrites it.
        buffer.WriteIndices(0, range);
        int canopy = range.vStart + variant.trunk.positions.Length;
        for (int i = 0; i < range.bCount; i++) indices[i] = canopy + variant.canopy.indices[i];
        buffer.WriteIndices(1, range);
    }

    /// <summary>
    /// A variant number past the end falls back to the last variant.
    /// </summary>
    TreeField.Variant VariantOf(int tree) => field.Variants[Math.Min(field.Get(tree).variant, field.Variants.Length - 1)];

    SetStyle StyleOf(int tree) => styles[Math.Clamp(VariantOf(tree).materialSet, 0, styles.Length - 1)];

    int GroupOf(int tree) => StyleOf(tree).group;

    /// <summary>
    /// Trunk and canopy share one vertex range but lie in separate index regions, so just their
    /// vertices are summed.
    /// </summary>
    BufferSize NeedOf(int tree) => VariantOf(tree) is var model
        ? new(model.trunk.positions.Length + model.canopy.positions.Length, model.trunk.indices.Length, model.canopy.indices.Length)
        : default;

    /// <summary>
    /// Must agree with the index width WindowBuffer chooses: 1800 indices cost 3600 bytes at a
    /// capacity of 32768 and 7200 at 131072.
    /// </summary>
    int BytesOf(BufferSize need, int group) =>
        need.vertices * VertexBytes + (need.a + need.b) * (groups[group].VertexCapacity > WindowBuffer.MostNarrowVertices ? 4 : 2);
}
