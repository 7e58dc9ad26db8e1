/*
 * Plays the retail hall through taps, drags and keys, and checks the purse, the inventory, the
 * focus and the camera. A test usually calls Open to enter at a department, TapProduct to bring
 * one article into focus, and the inherited PayTwice to settle the popup. Hall and Eye read the
 * live area at the moment of use, so a position to compare with has to be copied first. Camera
 * tests step single frames, because their limits apply to what happens between two pictures.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class RetailStoreTests : StoreTest
{
    /// <summary>
    /// The base constructor boots the game before this body runs, so the notice is released with
    /// the game already up.
    /// </summary>
    public RetailStoreTests() : base("late") => ComingSoonNotice.Held = false;

    static RetailStoreArea Hall => MenuAreaManager.Instance.Get<RetailStoreArea>();

    static Vector3 Eye => Hall.AreaCamera.Node.Position;

    [Fact]
    public void A_rim_is_picked_off_the_shelf_tried_on_bought_once_and_fitted()
    {
        SetPurse(50_000, 0);
        Player.Navigator.OpenGarage();
        Player.WaitFor<GarageScreenView>().Tap("CUSTOMIZE").Wait(0.5f).Tap("WHEELS").Wait(0.5f).Tap("SHOP");
        Player.WaitFor<RetailStoreScreenView>().CheckScreen();
        // Takes a rim of which the player has no copy, so that the count after the purchase must
        // be exactly 1. The greatest name makes the choice independent of the order of the stock.
        RetailStoreItem rim = RetailStoreCatalog.DailyWheelStock.Where(rim => Copies(rim) == 0).MaxBy(rim => rim.DisplayName);
        List<UICue> heard = [];
        // The event is static and would go on filling the list, so the handler is taken off right
        // after the tap. Removing it works because two delegates to the same list's Add compare
        // equal.
        UIAudio.Played += heard.Add;
        TapProduct(rim);
        UIAudio.Played -= heard.Add;
        Assert.Equal([UICue.Click], heard);
        Assert.True(Hall.HasFocusedItem && Player.Sees("IN STOCK"));
        Node dots = Player.View<RetailStoreScreenView>().Node.FindDescendant("pageDots");
        Assert.Equal(1f, dots.LocalScale.X);

        // What the panel loses goes under the black.
        for (Player.CheckScreen().TapNow("TRY ON"); !Player.Navigator.Host.HidesAll; Player.Frame()) Assert.True(dots.Active);
        // The loop above steps frame by frame until the host hides everything, and the dots have
        // to stay active up to then. Only after the picture has settled may they be gone.
        Player.Settle().Wait(0.5f).CheckScreen();
        Assert.False(dots.Active);
        Assert.True(Hall.IsPartPreviewActive);
        Player.Tap("buyButton");
        // The second tap lands on the same pixel as the first and must not buy again: one price
        // leaves the purse and one copy arrives.
        PayTwice().CheckScreen();
        Assert.Equal((50_000 - rim.Price, 1), (Purse.Silver, Copies(rim)));
        Assert.True(Player.Sees("YOU OWN 1"));

        // Two steps back undo both the preview and the focus; the third, below, leaves the hall
        // for the garage.
        Player.Back().Wait(0.5f).Back().Wait(0.5f);
        Assert.Equal((false, false), (Hall.IsPartPreviewActive, Hall.HasFocusedItem));
        Player.Back().WaitFor<GarageScreenView>().Wait(0.5f);

        // It is in sight among all the others.
        int card = Player.View<GarageScreenView>().Items.ToList().FindIndex(item => item is PartEntry { Item: { } copy } && copy.definitionId == rim.Id);
        // The index was found among the view's items but is used on the grid's cards, so both have
        // to keep the same order.
        var grid = Player.View<GarageScreenView>().Node.FindInChildren<VerticalCardGrid>(Search.ActiveOnly);
        Player.Tap(grid.Cards[card].VisualRect.Node).Wait(0.5f).Tap("FIT");
        Assert.Equal(rim.Id, SelectionState.SelectedWheelForCurrentCar.Id);
    }

    /// <summary>
    /// For five frames from the panel's appearance, the lower edge of the camera's picture has to
    /// lie no higher than the panel's top. Otherwise a strip between the two would be drawn by
    /// neither. Settling first would skip the very frames in question.
    /// </summary>
    [Fact]
    public void From_the_first_frame_on_the_hall_is_drawn_down_to_the_panel_that_hides_the_rest()
    {
        Open(StoreIntent.Rims);
        Player.TapNow("ShelfCard_1");
        UiRect panel = Player.View<RetailStoreScreenView>().Node.FindDescendant("focusDock").Rect();
        Player.WaitUntil(() => panel.Node.IsActiveInTree, "the rim's panel");
        for (int frame = 0; frame < 5; frame++, Player.Frame())
            Assert.InRange(Hall.AreaCamera.SeenPart.Value.YMin * Screen.Height, 0f, panel.ScreenRect.YMax);
    }

    [Fact]
    public void A_window_that_is_made_narrower_shows_as_much_of_the_shelf()
    {
        Open(StoreIntent.Rims);
        // Marks the world point 3 units deep behind the screen's corner pixel. Viewport X is a
        // share of the width, so if the point keeps its X in the narrower window, the same stretch
        // of shelf is in view.
        Vector3 edge = Hall.AreaCamera.ScreenToRay(Vector2.Zero).PointAt(3f);
        float before = Hall.AreaCamera.WorldToViewport(edge).X;
        Screen.Size = new Int2(540, 1260);
        Player.Frame();
        Assert.Equal(before, Hall.AreaCamera.WorldToViewport(edge).X, 3);
    }

    /// <summary>
    /// Follows the lower edge of the camera's picture through opening and closing a rim and then
    /// the catalogue. Between two readings it may shift by at most a tenth of the viewport, and it
    /// has to end in the range in which it began.
    /// </summary>
    [Fact]
    public void The_halls_end_comes_and_goes_with_the_panel_and_never_at_once()
    {
        Open(StoreIntent.Rims);
        float before = HallEnd();
        Assert.InRange(before, 0.1f, 0.5f);
        foreach (Action step in (Action[])
            [() => Player.TapNow("ShelfCard_1"), () => Player.Press(Key.Escape), () => Player.TapNow("catalogueButton"), () => Player.Press(Key.Escape)])
        {
            step();
            for (int frame = 0; frame < 50; frame++, Player.Frame())
            {
                float now = HallEnd();
                Assert.InRange(MathF.Abs(now - before), 0f, 0.1f);
                before = now;
            }
            // The last reading is kept across this call, so the first one of the next step also
            // catches a jump made while settling.
            Player.Settle();
        }
        Assert.InRange(before, 0.1f, 0.5f);

        // Without a restricted part the camera fills the viewport, which counts as an end of 0.
        static float HallEnd() => Hall.AreaCamera.SeenPart?.YMin ?? 0f;
    }

    /// <summary>
    /// Looks twice on the way back: 0.1 seconds after Escape, with the camera still close, no tag
    /// may be active, and a second later they have to be back.
    /// </summary>
    [Fact]
    public void On_the_way_back_from_a_rim_no_price_tag_fills_the_picture()
    {
        Open(StoreIntent.Rims);
        Assert.True(ShowsPriceTags());
        Player.Tap("ShelfCard_1").Wait(1f).Press(Key.Escape).Wait(0.1f);
        Assert.False(ShowsPriceTags());
        Player.Wait(1f);
        Assert.True(ShowsPriceTags());

        static bool ShowsPriceTags() => Hall.Node.FindInChildren<RimPriceTag>(Search.ActiveOnly) != null;
    }

    /// <summary>
    /// Puts a finger down 0.1 seconds into the camera's move and drags it 4 pixels at a time, 160
    /// in all. The limit of 0.35 holds for a single step, since the position is read anew before
    /// each one; the whole way may be longer.
    /// </summary>
    [Fact]
    public void A_drag_that_begins_while_the_camera_goes_to_a_rim_does_not_throw_it_there()
    {
        Open(StoreIntent.Rims);
        Player.TapNow("ShelfCard_1").Wait(0.1f);
        var finger = (Vector2)Screen.Size * new Vector2(0.5f, 0.7f);
        Player.Touch(PointerAction.Down, finger);
        for (int frame = 0; frame < 40; frame++)
        {
            Vector3 before = Eye;
            Player.Touch(PointerAction.Move, finger += 4f * Vector2.UnitX);
            Assert.InRange(Vector3.Distance(before, Eye), 0f, 0.35f);
        }
        Player.Touch(PointerAction.Up, finger);
    }

    /// <summary>
    /// Measures the camera's way over one frame before and after a second tap on the next button,
    /// given in mid-move. Less than half the pace would be a halt, more than double a jump.
    /// </summary>
    [Fact]
    public void Whoever_goes_on_before_the_camera_has_come_to_a_rim_sees_it_move_on()
    {
        Open(StoreIntent.Rims);
        Player.Tap("ShelfCard_1").Wait(1f).TapNow("nextButton").Wait(0.2f);
        float pace = Pace();
        Player.TapNow("nextButton");
        Assert.InRange(Pace(), 0.5f * pace, 2f * pace);

        float Pace()
        {
            Vector3 before = Eye;
            Player.Frame();
            return Vector3.Distance(before, Eye);
        }
    }

    /// <summary>
    /// Tries the purchase first with an empty purse, where paying must change neither purse nor
    /// inventory, and then with 20,000 Silver. The item stays in focus between the two, so the
    /// second attempt starts at the buy button.
    /// </summary>
    [Theory]
    [InlineData(StoreIntent.SteeringWheels, "Circuit Flat")]
    [InlineData(StoreIntent.Hangers, "Alley Cat")]
    [InlineData(StoreIntent.Stickers, "Drift Kana")]
    public void What_is_too_dear_or_locked_says_so_and_costs_nothing_until_it_is_paid_for(StoreIntent intent, string name)
    {
        SetPurse(0, 0);
        Open(intent).CheckScreen();
        // Asks the hall for its department, so the hall has to be open already.
        RetailStoreItem item = ItemsOf(Hall.ActiveDepartment).First(item => item.DisplayName == name);
        TapProduct(item);
        Player.CheckScreen().Tap("buyButton").CheckScreen();
        PayTwice().Back();
        Assert.Equal(((0, 0), 0), (Purse, Copies(item)));

        SetPurse(20_000, 0);
        Player.Tap("buyButton");
        // Stickers put a choice into the popup. Its first slab is tapped here, before PayTwice
        // presses the last one.
        if (intent == StoreIntent.Stickers) Player.CheckScreen().Tap(Player.Popups.Top.Node.FindInChildren<Slab>().Node);
        PayTwice();
        Assert.Equal(((20_000 - item.Price, 0), 1), (Purse, Copies(item)));
        // Purse and copies have to survive a restart. The item from before can still be used,
        // because copies are counted by id and not by reference.
        Player.CheckScreen().Restart("--screen Sample");
        Assert.Equal(((20_000 - item.Price, 0), 1), (Purse, Copies(item)));
    }

    [Fact]
    public void The_stamp_on_a_bought_rim_stays_at_the_shelf_when_it_is_tried_on()
    {
        SetPurse(20_000, 0);
        Open(StoreIntent.Rims);
        TapProduct(RetailStoreCatalog.DailyWheelStock[0]);
        Player.Tap("buyButton");
        // Waits for the stamp before trying on; otherwise its absence at the end would prove
        // nothing.
        PayTwice().WaitForText("OWNED").Tap("TRY ON");
        Assert.False(Player.Sees("OWNED"));
    }

    /// <summary>
    /// Leaves the purse 100 Silver short and adds exactly the Gold that the formula asks for 100.
    /// Both end at 0, so neither too much Gold is taken nor any Silver left over.
    /// </summary>
    [Fact]
    public void Gold_makes_up_for_the_Silver_that_a_sticker_lacks()
    {
        Open(StoreIntent.Stickers);
        RetailStoreItem item = ItemsOf(RetailDepartment.Stickers).First(item => item.DisplayName == "Drift Kana");
        int gold = EconomyFormulas.GoldFor(100);
        SetPurse(item.Price - 100, gold);
        TapProduct(item);
        Player.Tap("buyButton").CheckScreen().Tap(Player.Popups.Top.Node.FindInChildren<Slab>().Node);
        PayTwice();
        Assert.Equal(((0, 0), 1), (Purse, Copies(item)));
    }

    [Fact]
    public void A_locked_part_is_had_at_once_for_Gold_and_stays_unlocked()
    {
        SetPurse(20_000, 1000);
        Open(StoreIntent.SteeringWheels);
        // With the experience at 0, the item with the highest required level is locked. This has
        // to happen before the tap, because the panel is then expected to show the level.
        StorySave.Data.xp = 0;
        RetailStoreItem item = ItemsOf(RetailDepartment.Steering).MaxBy(item => item.RequiredLevel);
        TapProduct(item);
        Assert.True(Player.Sees($"LEVEL {item.RequiredLevel}"));
        Player.Tap("buyButton").CheckScreen();
        PayTwice();
        // The Silver stays at 20,000 although it is there to spend: a locked part is paid for in
        // Gold alone, by an amount derived from its price.
        Assert.Equal(((20_000, 1000 - ContentLocks.SkipGold(item.Price)), 1), (Purse, Copies(item)));
        Assert.True(Player.Sees("YOU OWN ONE"));
    }

    [Fact]
    public void Drags_and_the_wheel_move_along_the_shelves_and_never_end_in_a_tap()
    {
        Open(StoreIntent.Rims);
        Vector3 opened = Eye;
        Player.Drag("worldCatalogScroll", new Vector2(-400f, 0f)).Wait(0.5f);
        Assert.False(Hall.HasFocusedItem);
        Assert.True(Eye.Z > opened.Z + 0.5f, "the camera follows the drag to the next shelf");

        // A drag far longer than the row runs into its end. Repeating it must leave the camera
        // within 0.01 of the same place, which shows that the end holds.
        Player.Drag("worldCatalogScroll", new Vector2(4000f, 0f)).Wait(0.5f);
        Vector3 end = Eye;
        Player.Drag("worldCatalogScroll", new Vector2(4000f, 0f)).Wait(0.5f);
        Assert.Equal(end.Z, Eye.Z, 0.01f);

        // One notch of the wheel brings the camera 0.28 nearer. Fifty more would make another 14,
        // but the approach stops at 4.3 - 2.5 = 1.8 in total.
        Player.Scroll("worldCatalogScroll", 1f);
        Assert.Equal(end.X - 0.28f, Eye.X, 0.01f);
        Player.Scroll("worldCatalogScroll", 50f);
        Assert.Equal(end.X - (4.3f - 2.5f), Eye.X, 0.01f);
    }

    /// <summary>
    /// Steps back from item 0 to the last one and forward to 0 again, and the page has to follow
    /// both times. ChangePage wraps in the same way with nothing in focus.
    /// </summary>
    [Fact]
    public void Stepping_on_turns_the_shelfs_pages_and_wraps()
    {
        Open(StoreIntent.Stickers);
        int last = ItemsOf(RetailDepartment.Stickers).Count - 1;
        TapProduct(ItemsOf(RetailDepartment.Stickers)[0]);
        Player.Tap("previousButton").Wait(0.5f);
        Assert.Equal((true, Hall.PageCount - 1), (Hall.IsItemFocused(last), Hall.ActivePage));
        // A slip of 40 pixels on the button still has to count as a press and not as a drag of the
        // shelf.
        Player.Drag("nextButton", new Vector2(40f, 0f)).Wait(0.5f).CheckScreen();    // an unsteady hand
        Assert.Equal((true, 0), (Hall.IsItemFocused(0), Hall.ActivePage));

        Player.Back();
        Hall.ChangePage(-1);
        Assert.Equal(Hall.PageCount - 1, Hall.ActivePage);
    }

    [Fact]
    public void New_stock_replaces_the_old_under_the_players_eyes()
    {
        Open(StoreIntent.Rims);
        string[] before = [.. RetailStoreCatalog.DailyWheelStock.Select(item => item.Id)];
        Clock.Wait(hours: 24);
        Player.Wait(0.1f).CheckScreen();
        // Needs at least one rim that was not there the day before; First throws if the stock has
        // not changed.
        RetailStoreItem arrival = RetailStoreCatalog.DailyWheelStock.First(item => !before.Contains(item.Id));
        TapProduct(arrival);
        Assert.True(Player.Sees("IN STOCK"));

        while (RimShopService.IsInStock(arrival.Id)) Clock.Wait(hours: 24);
        // The rim is still in focus while the clock has run on, day by day, until it left the
        // stock. Trying to buy it now must report that, and trying it on is no longer offered.
        Player.Tap("buyButton").CheckScreen();
        Assert.True(Player.Sees("OUT OF STOCK") && !Player.Sees("TRY ON"));
    }

    [Fact]
    public void Without_shelves_the_goods_hang_behind_a_strip_that_scrolls()
    {
        // Opens and leaves the hall once, so that its shelves and rows exist and can be removed.
        // The next visit then has to show its goods without them.
        Open(StoreIntent.Rims).Back();
        foreach (var shelf in Hall.Node.FindAllInChildren<StoreShelfController>()) shelf.Node.DestroyNow();
        foreach (var row in Hall.Node.FindAllInChildren<StoreShelfBrowseRow>()) row.Node.DestroyNow();
        Open(StoreIntent.SteeringWheels).Wait(0.2f);
        var items = ItemsOf(RetailDepartment.Steering);
        Node first = Product("DISPLAY_" + items[0].Id);
        float left = first.Position.Z;
        Player.Drag("worldCatalogScroll", new Vector2(-300f, 0f));
        Assert.NotEqual(left, first.Position.Z);
        // Lets the strip come to rest, since the pixel taken next is only good as long as the
        // goods stand still.
        Player.Wait(2f);
        // Takes the last product in tree order that lies left of the screen's right edge. Goods
        // further along the strip are active too, but could not be tapped.
        Vector2 shown = Hall.Node.Tree().Where(node => node.IsActiveInTree && node.Name.StartsWith("DISPLAY_steering"))
            .Select(node => Hall.AreaCamera.WorldToScreen(node.Position).XY).Last(pixel => pixel.X < Screen.Width);
        Player.TapAt(shown).Wait(0.6f);
        Assert.True(Hall.HasFocusedItem);
        Player.Back();
        Assert.False(Hall.HasFocusedItem);
    }

    static IReadOnlyList<RetailStoreItem> ItemsOf(RetailDepartment department) => RetailStoreCatalog.For(department);

    static int Copies(RetailStoreItem item) => ItemInventory.All.Count(copy => copy.definitionId == item.Id);

    /// <summary>
    /// Finds the first active node by the end of its name and throws if there is none. Callers put
    /// a separator before the id, so that an id which merely ends another one does not match.
    /// </summary>
    static Node Product(string name) => Hall.Node.Tree().First(node => node.IsActiveInTree && node.Name.EndsWith(name));

    /// <summary>
    /// Spreads two fingers from 80 to 280 pixels apart around a fixed middle. The camera has to
    /// come forward by more than 0.1 and hardly move sideways, since the middle stays where it is.
    /// </summary>
    [Fact]
    public void Two_fingers_that_spread_bring_the_shelf_between_them_nearer()
    {
        Open(StoreIntent.Rims);
        Node camera = Hall.AreaCamera.Node;
        Vector3 before = Eye;
        for (int step = 0; step <= 5; step++)
        {
            Vector2 middle = (Vector2)Screen.Size * new Vector2(0.5f, 0.7f), aside = new(40f + 20f * step, 0f);
            PointerAction action = step == 0 ? PointerAction.Down : PointerAction.Move;
            // Both pointers are sent before the frame runs, so the game sees them move together.
            // One at a time would shift the middle and look like a drag.
            Input.SendPointer(new PointerInput(1, action, middle - aside));
            Input.SendPointer(new PointerInput(2, action, middle + aside));
            Player.Frame();
        }
        Assert.Equal(0f, Vector3.Dot(Eye - before, camera.Right), 0.01f);
        Assert.True(Vector3.Dot(Eye - before, camera.Forward) > 0.1f);
    }

    Tools.ScriptedPlayer Open(StoreIntent intent)
    {
        Player.Navigator.OpenRetailStore(intent);
        // Waiting for the view is not enough to tap a product; the extra 0.3 seconds give the hall
        // time to come up.
        return Player.WaitFor<RetailStoreScreenView>().Wait(0.3f);
    }

    // A product in the hall, through the pointer.
    void TapProduct(RetailStoreItem item)
    {
        // Aims at the middle of the model's bounds, as a node's own position need not lie on the
        // model. The product has to be on the screen already, because nothing scrolls to it.
        Vector3 centre = ProductModels.ProductBounds(Product(" - " + item.Id)).Center;
        Player.TapAt(Hall.AreaCamera.WorldToScreen(centre).XY).Settle().Wait(0.6f);
    }
}
