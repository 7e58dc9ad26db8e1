/*
 * Checks ray casts, sphere casts and overlaps against boxes, spheres and meshes placed by the At
 * helper. Queries write into an array that the caller owns and return how many entries they
 * filled, or give the single nearest hit through an out parameter. Distances are compared with
 * values worked out from the shapes' near faces, which for a default box lie 0.5 m before its
 * centre.
 */
namespace Vantor.Engine.Tests;

public class QueryTests : SceneTest
{
    [Fact]
    public void AShortListHoldsTheNearestHitsInOrder()
    {
        foreach (float z in new[] { 30f, 10f, 40f, 20f }) At(new(0f, 0f, z)).Add<BoxCollider>();
        var hits = new RayHit[3];
        // Four boxes compete for three places; the furthest is left out, whatever the order they
        // were made in. The direction is 5 long, yet distances are in metres.
        Assert.Equal(3, Physics.Raycast(Vector3.Zero, new(0f, 0f, 5f), hits));
        Assert.Equal([9.5f, 19.5f, 29.5f], hits.Select(hit => hit.Distance));
        // The second box begins at 19.5 m, just beyond the limit.
        Assert.Equal(1, Physics.Raycast(Vector3.Zero, Vector3.Forward, hits, maxDistance: 19f));
        Assert.Equal(0, Physics.Raycast(new(float.NaN), Vector3.Forward, hits));
    }

    /// <summary>
    /// The ray starts inside a box and a sphere, which are not hit from within. It then passes a
    /// trigger, a disabled collider, an inactive node and an ignored layer before it meets the car,
    /// whose collider on a child node reports the body above it.
    /// </summary>
    [Fact]
    public void OnlySolidRunningCollidersOfTheMaskAreHitFromOutside()
    {
        At(Vector3.Zero).Add<BoxCollider>();
        At(Vector3.Zero).Add<SphereCollider>();
        At(new(0f, 0f, 2f)).Add(new BoxCollider { IsTrigger = true });
        At(new(0f, 0f, 4f)).Add(new BoxCollider { Enabled = false });
        At(new(0f, 0f, 6f)).Add<BoxCollider>().Node.Active = false;
        At(new(0f, 0f, 8f)).Add<BoxCollider>().Node.Layer = Layers.IgnoreQueries;
        Body car = At(new(0f, 0f, 10f)).Add<Body>();
        new Node("Box", car.Node).Add<BoxCollider>();

        Assert.True(Physics.Raycast(Vector3.Zero, Vector3.Forward, out RayHit hit));
        Assert.Equal((car, Vector3.Back), (hit.Body, hit.Normal));
        Assert.False(Physics.Raycast(Vector3.Zero, Vector3.Forward, out _, mask: Layers.Mask(Layers.Wall)));
    }

    [Fact]
    public void AMeshFollowsItsNodeAndHasNoBack()
    {
        Node road = At(Vector3.Zero).Add(new MeshCollider { Mesh = Shapes.Floor(new(10f)) }).Node;
        // From below the ray meets only the back of the floor's triangles.
        Assert.False(Physics.Raycast(Vector3.Down, Vector3.Up, out _));

        road.SetPose(new(3000f, 200f, 0f), Turn.AboutRight(-45f));
        // The negative scale mirrors the mesh, which reverses the winding of its triangles; the
        // upper side must still count as the front.
        road.LocalScale = new(-2f, 5f, 1f);
        Assert.True(Physics.Raycast(new(3008f, 210f, 1f), Vector3.Down, out RayHit hit));
        // The slope of 45 degrees rises 1 m over 1 m of z, so at z = 1 the road is at height 201,
        // 9 m below the start.
        Assert.Equal(9f, hit.Distance, 1e-3f);
        Near.Equal(road.Up, hit.Normal);
    }

    /// <summary>
    /// Scaled, both shapes are cubes of 2 m with the near face at z = 9. At x = 1.3 the sphere
    /// passes 0.3 beyond the edge and touches sqrt(0.25 - 0.09) = 0.4 before it, at 8.6. At the
    /// corner the offset is 0.4, which gives 0.3 and 8.7. At 1.4, 1.4 the offset is 0.57, more than
    /// the radius, so it misses.
    /// </summary>
    [Theory]
    [InlineData(0f, 0f, 8.5f)]
    [InlineData(1.3f, 0f, 8.6f)]
    [InlineData(1.24f, 1.32f, 8.7f)]
    [InlineData(1.4f, 1.4f, null)]
    public void ASphereMeetsFacesEdgesAndCornersOfBoxesAndMeshesAlike(float x, float y, float? distance)
    {
        Node node = At(new(0f, 0f, 10f));
        node.LocalScale = new(2f, 1f, 0.5f);
        node.Add(new BoxCollider { Size = new(1f, 2f, 4f) });
        node.Add(new MeshCollider { Mesh = Shapes.Box(new(1f, 2f, 4f)) });
        var hits = new RayHit[4];
        Assert.Equal(distance == null ? 0 : 2, Physics.SphereCast(new(x, y, 0f), 0.5f, Vector3.Forward, hits));
        if (distance is not { } expected) return;
        Assert.All(hits[..2], hit => Assert.Equal(expected, hit.Distance, 1e-3f));
        // The contact point plus one radius along the normal must lead back to the sphere's
        // centre.
        Assert.All(hits[..2], hit => Near.Equal(new(x, y, expected), hit.Point + hit.Normal * 0.5f, 1e-3f));

        var found = new Collider[4];
        // One centimetre before the contact nothing overlaps, one after it both shapes do.
        Assert.Equal(0, Physics.OverlapSphere(new(x, y, expected - 0.01f), 0.5f, found));
        Assert.Equal(2, Physics.OverlapSphere(new(x, y, expected + 0.01f), 0.5f, found));
    }

    [Fact]
    public void ASweepThatStartsInsideReportsNoDistance()
    {
        // A sphere stays round under uneven scale and takes the largest, here 2 m. The first sweep
        // starts 2.2 m from its centre, less than 2 + 0.5, so it already touches; the second
        // travels 5 - 2.5 = 2.5 m.
        At(Vector3.Zero).Add(new SphereCollider { Radius = 1f }).Node.LocalScale = new(1f, 2f, 1f);
        Assert.True(Physics.SphereCast(new(2.2f, 0f, 0f), 0.5f, Vector3.Right, out RayHit hit));
        Assert.Equal(0f, hit.Distance);
        Assert.True(Physics.SphereCast(new(5f, 0f, 0f), 0.5f, Vector3.Left, out hit));
        Assert.Equal(2.5f, hit.Distance, 1e-4f);
    }

    [Fact]
    public void QueriesAndStepsAllocateNothing()
    {
        At(Vector3.Zero).Add(new MeshCollider { Mesh = Shapes.Floor(new(10f)) });
        At(new(0f, 3f, 0f)).Add<BoxCollider>().Node.Add(new Body { Interpolate = true });
        var hits = new RayHit[4];
        void Work()
        {
            GameLoop.Advance();
            Physics.Raycast(new(0f, 9f, 0f), Vector3.Down, hits);
            Physics.SphereCast(new(0f, 9f, 0f), 0.4f, Vector3.Down, out _);
            Physics.OverlapsAny(Vector3.Zero, 1f);
        }
        // The first call may allocate while things are set up; the second must not.
        Work();
        Assert.Equal(0, AllocatedBy(Work));
    }

    static Node At(Vector3 position) => new("Thing") { Position = position };
}
