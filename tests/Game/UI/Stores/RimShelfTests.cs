/*
 * Checks how a rim shelf fills its nine slots from the day's stock, from a catalogue page or with
 * mere dressing. The three ways share the shelf's spawned items and price tags. Populating again
 * therefore meets the rims of the call before, and ClearRuntime puts them away.
 */
using Vantor.Tests.Economy;
using Vantor.UI.Stores;

namespace Vantor.Tests;

public sealed class RimShelfTests : EconomyTest
{
    readonly RimShelfController shelf;

    public RimShelfTests()
    {
        var wall = new Node("Wall");
        // A slot's X equals its number, so a placed rim's rounded X tells which slot it stands in.
        for (int slot = 0; slot < 9; slot++) new Node($"RimSlot{slot}", wall).LocalPosition = new Vector3(slot, 0f, 0f);
        shelf = Assets.Load<Template>("Retail/RimShelf").Instantiate<RimShelfController>(wall);
    }

    IEnumerable<int> TaggedSlots => Enumerable.Range(0, shelf.SlotCount).Where(slot => shelf.SpawnedPriceTags[slot].Node.Active);

    [Fact]
    public void The_days_rims_stand_in_their_slots_and_are_placed_only_once()
    {
        var (items, stock) = (RetailStoreCatalog.DailyWheelStock, RimShopService.CurrentStock);
        var expected = stock.Where(entry => entry.shelfIndex == 1).Select(entry => (entry.slotIndex, entry.rimId)).Order().ToList();
        var placed = new List<(int, string)>();
        shelf.PopulateDailyStock(items, stock, 1, (rim, item) => placed.Add((Maths.RoundToInt(rim.Position.X), items[item].Id)));
        Assert.Equal(expected, placed);
        Assert.Equal(expected.Select(entry => entry.slotIndex), TaggedSlots);

        Node kept = shelf.SpawnedItems[1];
        (kept.Active, kept.LocalScale) = (false, Vector3.Zero);
        shelf.SpawnedItems[0].DestroyNow();
        // With one rim destroyed, the second call reports one fewer and does not build it again.
        // The hidden, shrunken one is brought back to full size.
        Assert.Equal(expected.Count - 1, shelf.PopulateDailyStock(items, stock, 1, null));
        Assert.Equal((true, Vector3.One), (kept.Active, kept.LocalScale));

        shelf.ClearRuntime();
        // Asking for the labels after clearing must not bring up tags for empty slots.
        shelf.SetCatalogLabelsVisible(true);
        Assert.Empty(TaggedSlots);
        Assert.False(kept.Active || shelf.HasStandingStock);
    }

    [Fact]
    public void A_page_always_pairs_the_same_rims()
    {
        Assert.Equal([0, 4, 5, 6, 7, 9, 11], Enumerable.Range(0, 12).Where(shelf.ShouldPairItem));
        var pairs = new List<Node>();
        // Eight rims from item 4 on are items 4 to 11. Of these the list above pairs 4, 5, 6, 7, 9
        // and 11, hence the six pairs.
        Assert.Equal(8, shelf.PopulateCatalogPage(RetailStoreCatalog.DailyWheelStock, 4, null, pairs.Add));
        shelf.SetPairsVisible(false);
        Assert.Equal(6, pairs.Count(pair => !pair.Active));
    }

    [Fact]
    public void Dressing_fills_every_slot_the_same_way_each_time_and_sells_nothing()
    {
        ((List<Template>)shelf.WheelTemplates).AddRange([Wheel("wheel_deep_five").Template, null, Wheel("wheel_beadlock").Template]);
        // The templates hold a null between two wheels, and still nine rims have to stand there,
        // pairs not counted. The second run must give the same names in the same order.
        shelf.PopulateRuntime();
        List<string> names = [.. shelf.SpawnedItems.Select(rim => rim.Name)];
        shelf.PopulateRuntime();
        Assert.Equal(names, shelf.SpawnedItems.Select(rim => rim.Name));
        Assert.Equal((9, false), (names.Count(name => !name.EndsWith("(Pair)")), shelf.HasStandingStock));
    }
}
