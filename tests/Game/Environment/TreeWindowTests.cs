/*
 * Tests which trees a TreeWindow keeps loaded round the eye, and the bounds index that finds boxes
 * near a point. Avenue builds a row of trees in two chunks, and Update places the eye and passes
 * its camera to the window with a budget callback. That callback decides for each addition whether
 * it may happen now, so a test can allow everything or only what is urgent. The window keeps its
 * members and counters between updates, which is why the order of the steps within a test matters.
 */
using Vantor.Environment;

namespace Vantor.Tests.Environment;

public sealed class TreeWindowTests : SceneTest
{
    const int Trees = 60;
    const float Spacing = 4f, Reach = 45f;

    readonly Node eye = new("Eye");

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(5)]
    public void TheIndexFindsWhatASphereTouches(int count)
    {
        var index = new ChunkBoundsIndex();
        index.Build([.. Enumerable.Range(0, count).Select(i => new Bounds(Vector3.Forward * 10f * i, Vector3.One))]);
        // The stale entry shows that a query clears the list before it fills it.
        List<int> found = [7];

        // The sphere spans z from 9 to 31, so it touches boxes 1, 2 and 3 at 10, 20 and 30, as far
        // as they exist.
        index.QuerySphere(Vector3.Forward * 20f, 11f, found);
        Assert.Equal(Enumerable.Range(0, count).Where(i => i is >= 1 and <= 3), found.Order());
        // A miss far away has to be settled at the first box, so one box is evaluated, or none in
        // an empty index.
        index.QuerySphere(Vector3.Right * 500f, -3f, found);
        Assert.Equal((0, Math.Min(1, count)), (found.Count, index.LastEvaluatedBounds));
    }

    [Fact]
    public void TreesInViewComeFirstAndOnlyUrgentOnesPassATightBudget()
    {
        var window = Avenue();
        bool Free(int bytes, bool urgent) => true;
        Update(window, 0f, 0f, Free);
        int first = window.Members;
        // A reach of 45 m at 4 m spacing covers about eleven trees ahead, with some room for those
        // at the edges.
        Assert.InRange(first, 9, 13);
        Assert.Equal((0, first), (window.PendingVisible, window.Adds));

        // While driving, trees that are not yet in view must wait for a budget, and none that is in view does.
        for (float z = 1f; z < 60f; z += 1f) Update(window, z, 0f, (_, urgent) => urgent);
        Assert.Equal((0, 0), (window.LateFrames, window.PendingVisible));
        // Without this the check above could pass idly: the budget did refuse trees, and others
        // were dropped behind the eye.
        Assert.True(window.DeferredAdds > 0 && window.Removes > 0);

        // A look back fills at once, and leaves nothing of what lay ahead.
        Update(window, 60f, 180f, Free);
        Assert.InRange(window.Members - window.VisibleMembers, 0, 2);
        var stats = window.GetStats();
        // Two triangles for each tree, one of trunk and one of canopy, all drawn as one group.
        Assert.Equal((window.Members, 2L * window.Members, 1), (stats.Members, stats.LiveTriangles, stats.DrawnGroups));

        // There is no camera here, only a position 900 m up. No tree is within reach of it, so the
        // window must empty itself.
        window.Update(null, Matrix4x4.Identity, Vector3.Up * 900f, null, 0f, Reach, null, Free);
        Assert.Equal((0, 0), (window.Members, window.GetStats().DrawnGroups));
    }

    [Fact]
    public void WhatIsHiddenIsNotThereAndAFullBufferGrows()
    {
        var window = Avenue(copies: 1400);
        // With no camera and a huge reach, only the chunk filter can leave trees out. It singles
        // out one of two equal chunks, so 30 * 1400 = 42000 members remain, enough to outgrow the
        // first buffer.
        window.Update(null, Matrix4x4.Identity, Vector3.Zero, null, 0f, 1e6f, chunk => chunk == 1, (_, _) => true);
        Assert.Equal(Trees / 2 * 1400, window.Members);
        Assert.True(window.Regrows > 0);
    }

    void Update(TreeWindow window, float z, float heading, Func<int, bool, bool> budget)
    {
        eye.SetPose(Vector3.Forward * z + Vector3.Up * 2f, Turn.AboutUp(heading));
        // The first call creates the camera and later ones reuse it.
        var camera = eye.Get<Camera>() ?? eye.Add(new Camera { isMain = true });
        window.Update(camera, Matrix4x4.Identity, eye.Position, eye.Forward, 20f, Reach, null, budget);
    }

    /// <summary>Trees in a row along z, in two chunks. Each is one triangle of trunk and one of canopy.</summary>
    static TreeWindow Avenue(int copies = 1)
    {
        var mesh = new MeshBuilder();
        foreach (var corner in (Vector3[])[Vector3.Zero, Vector3.Up, Vector3.Right, Vector3.One]) mesh.AddVertex(corner);
        mesh.AddTriangle(0, 1, 2);
        mesh.AddTriangle(1, 2, 3, subMesh: 1);
        var model = TreeFieldData.Snapshot(new() { mesh = mesh.ToMesh(), height = 2f, width = 2f }, tinted: false, rootFade: false);

        // The integer division puts copies trees on each spot: with 1400 copies, trees 0 to 1399
        // share the first one. The number grows while the avenue keeps its length.
        Vector3[] places = [.. Enumerable.Range(0, Trees * copies).Select(i => Vector3.Forward * Spacing * (i / copies))];
        // One record is three floats and six bytes, 18 bytes in all, in the order of places.
        // TreeField reads them by position, so the layout must match its own.
        byte[] packed = [.. places.SelectMany(place => new[] { place.X, place.Y, place.Z }.SelectMany(BitConverter.GetBytes)
            .Concat(new byte[] { 0, 255, 0, 0, 0, 0 }))];
        int half = places.Length / 2;
        int[][] chunks = [[.. Enumerable.Range(0, half)], [.. Enumerable.Range(half, half)]];
        Bounds[] boxes = [.. places.Select(place => new Bounds(place + Vector3.Up, Vector3.One * 2f))];
        // Chunks and boxes refer to trees by their index in the packed data. The places of a chunk
        // lie on one line, so their bounds have no width until Grown adds it.
        return new TreeWindow(null, new TreeField(packed, places.Length, [model], 1f, 1f, null), [new TreeWindow.SetStyle()],
            [[Assets.Load<Material>("Foliage/Materials/Tree"), Assets.Load<Material>("Foliage/Materials/Tree")]], chunks, [0, 0], boxes,
            [.. chunks.Select(chunk => Bounds.Around([.. chunk.Select(tree => places[tree])]).Grown(2f))]);
    }
}
