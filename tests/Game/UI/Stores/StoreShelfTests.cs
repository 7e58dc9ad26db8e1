/*
 * Checks the store shelf's pages and copies, the elastic pan along a row and the escalator's path
 * and moving mesh. The constructor hangs a shelf on a wall with four slots for the page tests. The
 * pan and the escalator are tested without using that shelf.
 */
using Vantor.Tests.Economy;
using Vantor.UI.Stores;

namespace Vantor.Tests;

public sealed class StoreShelfTests : EconomyTest
{
    readonly Node wall = new("Wall");
    readonly StoreShelfController shelf;

    public StoreShelfTests()
    {
        for (int slot = 0; slot < 4; slot++) new Node($"Slot{slot}", wall).LocalPosition = new Vector3(slot, 1f, 0f);
        shelf = Assets.Load<Template>("Retail/StoreShelf").Instantiate<StoreShelfController>(wall);
    }

    static IReadOnlyList<RetailStoreItem> Wheels => RetailStoreCatalog.For(RetailDepartment.Steering);

    [Fact]
    public void A_page_is_built_once_sized_alike_and_tagged()
    {
        var placed = new List<(int, int)>();
        int copies = 0;
        // From item 4 only two wheels are left, for slots 0 and 1. The first copy of each goes to
        // Record and the further ones to the second callback, hence the 2 taken off the sum.
        Assert.Equal(2, shelf.PopulateCatalogPage(Wheels, 4, Record, _ => copies++));
        Assert.Equal([(0, 4), (1, 5)], placed);
        Assert.Equal(shelf.CopyCountFor(4) + shelf.CopyCountFor(5) - 2, copies);
        Assert.Equal([true, true, false, false], shelf.PriceTags.Select(tag => tag.Node.Active));
        Assert.All(shelf.SpawnedItems, product => Assert.Equal(0.48f, ProductModels.ProductBounds(product).Size.Largest, 0.001f));

        Node kept = shelf.SpawnedItems[0];
        kept.LocalScale = Vector3.Zero;
        shelf.PopulateCatalogPage(Wheels, 4, null, null);
        // Showing the same page again reuses the node and restores the scale that was set to zero.
        Assert.Equal((kept, true), (shelf.SpawnedItems[0], kept.LocalScale != Vector3.Zero));

        // Turning to another page puts the old product out of sight and tags all four slots.
        shelf.PopulateCatalogPage(Wheels, 0, null, null);
        Assert.Equal((false, 4), (kept.Active, shelf.PriceTags.Count(tag => tag.Node.Active)));

        void Record(Node product, int item) => placed.Add((Maths.RoundToInt(ProductModels.ProductBounds(product).Center.X), item));
    }

    [Fact]
    public void Copies_are_the_same_on_every_visit()
    {
        int[] copies = [.. Enumerable.Range(0, 12).Select(shelf.CopyCountFor)];
        Assert.Equal([1, 2, 3], copies.Distinct().Order());
        Assert.Equal(copies, Enumerable.Range(0, 12).Select(shelf.CopyCountFor));
    }

    /// <summary>
    /// At the limit of 0.5 a push still counts in full, giving 0.7. From 0.7 the same push yields
    /// only 0.056, while a pull back counts in full. Nothing goes beyond limit plus overshoot, 0.9,
    /// and a row with a limit of 0 does not move at all.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.2f, 0.5f, 0.7f)]
    [InlineData(0.7f, 0.2f, 0.5f, 0.756f)]
    [InlineData(0.7f, -0.2f, 0.5f, 0.5f)]
    [InlineData(0.8f, 0.5f, 0.5f, 0.9f)]
    [InlineData(0.3f, 0.5f, 0f, 0f)]
    public void A_push_past_the_end_of_the_row_meets_resistance(float current, float delta, float limit, float expected) =>
        Assert.Equal(expected, ShelfBrowseRig.ApplyElasticPan(current, delta, limit, overshoot: 0.4f), 0.0001f);

    /// <summary>
    /// 30 steps of 0.4 make 12, longer than the drawn 11.718, and are kept. 29 make only 11.6, so
    /// the path falls back on the drawn length.
    /// </summary>
    [Theory]
    [InlineData(30, 12f)]
    [InlineData(29, 11.718f)]
    public void The_escalators_chain_closes_if_it_is_long_enough(int steps, float length)
    {
        var path = new EscalatorPath(new EscalatorShape(), 0.4f * steps);
        Assert.Equal(11.718f, path.DrawnLength, 0.001f);
        Assert.Equal(length, path.Length, 0.001f);
        Assert.Equal(path.Points[0], path.PointAt(0f));
        Assert.Equal(4.125f, path.Points.Max(point => point.Y), 0.001f);
    }

    [Fact]
    public void The_escalator_runs_on_one_mesh_from_where_its_steps_stood()
    {
        var belt = Assets.Load<Template>("Retail/Escalator").Instantiate<EscalatorStepBelt>();
        Mesh mesh = belt.Node.Get<MeshRenderer>().Mesh;
        Vector3 before = mesh.ReadPositions()[0];
        // The separate steps have to be switched off, or they would stand still beside the moving
        // mesh.
        Assert.All(belt.Node.Children.ToArray(), step => Assert.False(step.Active));
        GameLoop.AdvanceFor(0.5f);
        Assert.NotEqual(before, mesh.ReadPositions()[0]);
        // The vertices move while the game runs, so the bounds have to enclose them at their new
        // places too.
        Assert.True(mesh.ReadPositions().All(mesh.Bounds.Grown(0.001f).Contains));
    }
}
