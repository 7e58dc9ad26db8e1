/*
 * Checks the storage screen and the grouping of parts behind it. The first tests walk through the
 * real screen and back into the garage, where the fitted part, the view or the chosen car must
 * match what was picked. The last two call StoragePartProvider directly, one on the real inventory
 * and one on records made by hand, to pin down which copies share a group and how groups are
 * sorted.
 */
using Vantor.UI.Garage;
using Vantor.UI.Storage;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class StorageTests() : GarageTest("--save mid --open-held")
{
    [Fact]
    public void A_slow_double_click_on_sort_opens_one_menu()
    {
        Open("STORAGE", "PARTS");
        Vector2 button = Player.Locate("sortButton");
        // The second tap comes 0.27 seconds after the first release, when the menu may already be
        // opening. One Back must then leave no popup, which shows that a second menu was not
        // stacked on the first.
        Player.Touch(PointerAction.Down, button).Wait(0.15f).Touch(PointerAction.Up, button).Wait(0.27f).TapAt(button).Settle();
        Assert.True(Player.Popups.IsOpen);
        Assert.False(Player.Back().Popups.IsOpen);
    }

    [Fact]
    public void Parts_and_coupons_lead_from_the_storage_to_their_place_in_the_garage()
    {
        SteeringWheelDefinition wheel = ContentRegistry.SteeringWheels[0];
        // The id follows this one copy, so the check below cannot be met by another wheel of the
        // same kind.
        string copyId = SteeringWheelInventory.Grant(wheel, ItemAcquisitionSource.Reward).instanceId;
        CouponWallet.Grant(CouponCategory.Performance, 6, "test");
        Open("STORAGE", "BODY").WaitForText("NO PARTS IN THIS CATEGORY");
        Open("CABIN", "sortButton", "NAME").CheckScreen().WaitForText("NEW · 1 LOOSE");
        Open("NEW · 1 LOOSE").CheckScreen();
        Open("FIT TO CURRENT CAR").WaitFor<GarageScreenView>().Settle();
        // Fitting from the storage must also mark the copy as seen, or it would go on being
        // counted as new.
        Assert.True(ItemInventory.Get(copyId) is { IsFitted: true, storageSeen: true });

        Player.Back();
        Open("STORAGE", "BOOSTERS").CheckScreen();
        Open("COUPONS", "PERFORMANCE COUPON", "OPEN IN GARAGE").WaitFor<GarageScreenView>().Settle();
        Assert.Equal(GarageView.Performance, Garage.Current);
    }

    [Fact]
    public void A_few_parts_are_seen_whole_after_the_window_has_changed()
    {
        Open("STORAGE");
        Screen.Size = new Int2(720, 1280);
        var scroll = Player.Wait(0.5f).View<StorageScreenView>().Node.FindInChildren<ScrollView>();
        // Content as high as its viewport, within one pixel, leaves nothing to scroll and nothing
        // cut off.
        Assert.Equal(scroll.Content.Height, scroll.Viewport.Height, 1f);
    }

    [Fact]
    public void Back_from_the_storage_the_chosen_car_has_the_card_in_the_middle()
    {
        OwnedCarData second = CarInventory.AddCar("Akira", CarAcquisitionSource.Reward);
        TapCard(item => item == second);
        Open("SELECT", "STORAGE").Back().WaitFor<GarageScreenView>().Wait(0.7f);
        int middle = Garage.Node.FindInChildren<HorizontalCarousel>().SelectedIndex;
        // The focused car and the carousel's middle card are checked separately, as one could be
        // right while the other fell back to the first car.
        Assert.Equal((second, second), (Garage.FocusedCar, Garage.Items[middle]));
    }

    [Fact]
    public void A_set_of_rims_won_on_the_wheel_lies_with_one_from_the_shop()
    {
        // A rim that is not owned yet, so that the two grants below are its only copies and Loose
        // must be exactly 2.
        WheelSpinPrize prize = WheelSpinPool.Prizes.First(prize => prize.Kind == WheelSpinPrizeKind.Rim && !ItemInventory.Owns(ItemKind.Rim, prize.DefinitionId));
        RimInventory.Grant(ContentRegistry.GetWheelById(prize.DefinitionId), ItemAcquisitionSource.Store);
        prize.Grant();
        Assert.Equal(2, Assert.Single(StoragePartProvider.Read(), group => group.DefinitionId == prize.DefinitionId).Loose);
    }

    [Fact]
    public void Copies_are_grouped_by_their_settings_and_sorted()
    {
        List<StoragePartGroup> groups = StoragePartProvider.Group(
        [
            Rim("rim_a", "chrome", mountedOn: "x", ticks: 1), Rim("rim_a", "chrome", mountedOn: "y", ticks: 2, car: "sold"),
            Rim("rim_b", "gloss", mountedOn: "", ticks: 9, car: "sold"), Rim("rim_a", "matte", mountedOn: "", ticks: 0, seen: false),
        ]);
        // Names and values in the key carry their length in front: 5 for rim_a, 10 for rim_finish,
        // 6 for chrome. The mounted_rim setting is left out, so the copies on x and y share a
        // group. This is read before Sorted reorders the list.
        Assert.Equal(("0:5:rim_a10:rim_finish6:chrome", 1, 1), (groups[0].DisplayKey, groups[0].Loose, groups[0].Fitted));
        Assert.True(groups[0].Copies[1].Unresolved);
        // The chrome group takes its newest copy's ticks, 2 out of 1 and 2. By relevance the matte
        // rim with 0 comes first although it is the oldest, as it is the one not yet seen.
        Assert.Equal([0L, 2, 9], Sorted(StorageSort.Relevance));
        Assert.Equal([9L, 2, 0], Sorted(StorageSort.Recent));

        // Sorts the shared list in place, so each call starts from the order the last one left.
        long[] Sorted(StorageSort sort)
        {
            StoragePartProvider.Sort(groups, sort);
            return [.. groups.Select(group => group.AcquiredUtcTicks)];
        }

        static OwnedItemData Rim(string id, string finish, string mountedOn, long ticks, string car = "", bool seen = true) => new()
        {
            definitionId = id,
            fittedCarInstanceId = car,
            acquiredUtcTicks = ticks,
            storageSeen = seen,
            settings = [new() { key = "rim_finish", value = finish }, new() { key = "mounted_rim", value = mountedOn }],
        };
    }
}
