/*
 * Drives the carousel, the grid, the catalogue picker and single cards with made-up touches, wheel
 * turns and keys, then checks what they reported and where they stand. Carousel builds a settled
 * row whose events write into told. A test sends input, lets GameLoop run frames so that glides
 * and fades can happen, and compares told as a whole, so a missing, surplus or misplaced report
 * fails.
 */
using Vantor.Audio;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class CardTests : WidgetTest
{
    /// <summary>
    /// xUnit makes a new instance for each test and theory row, so this starts empty without being
    /// cleared.
    /// </summary>
    readonly List<string> told = [];

    [Fact]
    public void ATapChoosesACardAndASecondOrAShortDragConfirmsItOnce()
    {
        var carousel = Carousel(5);

        // Without travel the drag is a plain press beside the middle card. It gives the one "chose
        // 1"; the tap and the 30 unit drag below then confirm once each.
        Drag(new Vector2(950, 1080), Vector2.Zero, steps: 0);
        GameLoop.AdvanceFor(1f);
        Assert.Equal(540f, Middle(carousel.Cards[1].VisualRect.Node).X, 0.5f);
        Tap(carousel.Cards[1].Node);
        Drag(Middle(carousel.Cards[1].Node), new Vector2(30, 0));

        Assert.Equal(["chose 1", "confirmed 1", "confirmed 1"], told);
        Assert.Equal(24f, carousel.Cards[2].VisualRect.ScreenRect.XMin - carousel.Cards[1].VisualRect.ScreenRect.XMax, 0.5f);
    }

    [Fact]
    public void AnUnsteadyHandPressesTheButtonOnACardAndNotTheCard()
    {
        var carousel = Carousel(3);
        Button button = new Node("button", carousel.Cards[0].Node).Add<Button>();
        button.Node.Add<TouchArea>();
        button.Clicked += () => told.Add("button");
        GameLoop.Advance();
        Drag(Middle(button.Node), new Vector2(30, 0));
        Assert.Equal(["button"], told);
    }

    [Fact]
    public void WhoeverLeadsARowBackToWhereItWasOpensNothing()
    {
        Vector2 finger = Middle(Carousel(5).Cards[0].Node);
        Touch(PointerAction.Down, finger);
        // The finger goes 80 units left and comes back, so down and up lie on the same spot.
        // Judging by those two points alone would take this for a tap and confirm card 0.
        foreach (float way in new[] { -40f, -80f, -40f, 0f }) Touch(PointerAction.Move, finger + new Vector2(way, 0f));
        Touch(PointerAction.Up, finger);
        Assert.Empty(told);
    }

    [Fact]
    public void DragAndWheelMoveTheChoiceNoFurtherThanItsLimit()
    {
        var carousel = Carousel(5);
        carousel.SelectableLimit = 2;

        // Cards run from 0 to 4, but the limit stops this long drag and the wheel step after it at
        // 2.
        Drag(new Vector2(1000, 1080), new Vector2(-2400, 0), steps: 20);
        Wheel(carousel.Node, -1);
        GameLoop.AdvanceFor(0.2f);
        Assert.False(carousel.Node.FindDescendant("rightArrow").Get<Image>().Enabled);
        Wheel(carousel.Node, 1);
        // Lowering the limit pulls the choice from 1 to 0 without a report: told still ends with
        // the "chose 1" of the wheel.
        carousel.SelectableLimit = 0;

        Assert.Equal(["chose 1", "chose 2", "chose 1"], told);
        Assert.Equal((0, true), (carousel.SelectedIndex, Heard.Contains(UICue.Focus)));
    }

    [Fact]
    public void AnArrowGlidesToTheNextCardAndNeverLeaps()
    {
        var carousel = Carousel(5);
        UiRect arrow = carousel.Node.FindDescendant("rightArrow").Rect();
        List<float> places = [arrow.ScreenRect.Center.X];
        // The wheel turns once, in the initialiser. Forty places give 39 steps; the longest must
        // be at least 1, so that the arrow moved at all, and at most 40, so that no frame leaps.
        for (Wheel(carousel.Node, -1); places.Count < 40; GameLoop.Advance()) places.Add(arrow.ScreenRect.Center.X);
        Assert.InRange(places.Zip(places.Skip(1), (before, now) => Math.Abs(now - before)).Max(), 1f, 40f);
    }

    [Fact]
    public void ALockThatOpensFadesAsItsCardLightsUp()
    {
        var card = Carousel(3).Cards[0];
        var (picture, sign) = (card.Node.FindDescendant("picture").Get<Graphic>(), card.Node.FindDescendant("lockSign").Get<OpacityGroup>());
        card.SetLocked(true, immediate: true);
        List<float> light = [picture.Tint.R];
        for (card.SetLocked(false); light.Count < 40; light.Add(picture.Tint.R)) GameLoop.Advance();
        Assert.InRange(light.Zip(light.Skip(1), (before, now) => now - before).Max(), 0.01f, 0.25f);
        Assert.Equal((1f, false), (light[^1], sign.Node.Active));
    }

    [Fact]
    public void ALightSwipeOnATouchpadTurnsOneCardAndABrokenOffPressNone()
    {
        var carousel = Carousel(5);
        // Twelve turns of 0.1 make 1.2 and must give one card and one sound, so small amounts are
        // gathered, neither dropped nor counted singly.
        for (int i = 0; i < 12; i++) Wheel(carousel.Node, -0.1f);
        Assert.Equal([UICue.Focus], Heard);
        Touch(PointerAction.Down, Middle(carousel.Cards[1].Node));
        Touch(PointerAction.Move, Middle(carousel.Cards[1].Node) + new Vector2(30, 0));
        // Ended with Up, this 30 unit move would confirm card 1; Cancel must leave told as it was.
        Touch(PointerAction.Cancel, Middle(carousel.Cards[1].Node) + new Vector2(30, 0));
        Assert.Equal(["chose 1"], told);
    }

    [Fact]
    public void AStrongSwipeOnATouchpadIsFollowedCardByCard()
    {
        var carousel = Carousel(9);
        for (int i = 0; i < 20; i++) Wheel(carousel.Node, -0.7f);
        Assert.Equal(2, carousel.SelectedIndex);
    }

    [Fact]
    public void AnArrowMovesTheChoiceItsWay()
    {
        var carousel = Carousel(3);

        Tap(carousel.Node.FindDescendant("rightArrow"));
        GameLoop.AdvanceFor(1f);
        Tap(carousel.Node.FindDescendant("rightArrow"));
        GameLoop.AdvanceFor(1f);
        Tap(carousel.Node.FindDescendant("leftArrow"));

        Assert.Equal(["chose 1", "chose 2", "chose 1"], told);
    }

    [Theory, InlineData(1000, 0.15f, "chose 1"), InlineData(900, 0.1f, "chose 1"), InlineData(1000, 0.3f, "chose 1, chose 2")]
    public void ADoubleClickBesideTheChoiceMovesItOnceAndQuickTapsMoveItOnAndOn(float x, float apart, string moves)
    {
        Carousel(5);
        for (int tap = 0; tap < 2; tap++)
        {
            Drag(new Vector2(x, 1080), Vector2.Zero, steps: 0);
            // Two time steps are taken off, so apart is the time from press to press if Drag
            // itself takes two.
            GameLoop.AdvanceFor(apart - 2f * Time.Step);
        }
        Assert.Equal(moves, string.Join(", ", told));
    }

    [Fact]
    public void EnterRightAfterAnArrowTakesTheCardThatTheArrowChose()
    {
        Carousel(5);
        // Each key is down for a frame and up for a frame. The second Right, two frames after the
        // first, must not move the choice on to 2, and Enter must confirm 1.
        foreach (Key key in new[] { Key.Right, Key.Right, Key.Enter })
        {
            Input.SendKey(key, down: true);
            GameLoop.Advance();
            Input.SendKey(key, down: false);
            GameLoop.Advance();
        }
        Assert.Equal(["chose 1", "confirmed 1"], told);
        Assert.Contains(UICue.Focus, Heard);
    }

    [Fact]
    public void TheConfirmAnimationHandsOverOnceTakesNoInputAndLeavesNoTrace()
    {
        var carousel = Carousel(3);
        var beside = Show("""<Use src="UI/Kit/Slab" at="0 -900"/>""");
        // ToList reads the rects now; a lazy Select would read them after the reset and compare
        // them with themselves.
        var before = carousel.Cards.Select(card => card.VisualRect.ScreenRect).ToList();

        Assert.True(carousel.PlaySelectionTransition(Canvas.Node, () => told.Add("completed"), () => told.Add("finished")));
        Assert.False(carousel.PlaySelectionTransition(Canvas.Node, null));
        Tap(carousel.Node);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(0f, beside.Get<OpacityGroup>().Alpha);
        Assert.True(carousel.Cards[1].VisualRect.ScreenRect.XMin > 1080);

        // The reset must undo the animation: no OpacityGroup stays on the slab, the cards are back
        // on their noted rects, and a tap confirms again.
        carousel.ResetSelectionTransition();
        Assert.Null(beside.Get<OpacityGroup>());
        Assert.All(before.Index(), card => AssertNear(card.Item, carousel.Cards[card.Index].VisualRect.ScreenRect));
        Tap(carousel.Cards[0].Node);
        Assert.Equal(["completed", "finished", "confirmed 0"], told);
    }

    /// <summary>
    /// A Plate used as glow must have a white halo, since white leaves a multiplied colour as it
    /// is. A card without a glow, or with another kind of graphic, passes through the fallback to
    /// One.
    /// </summary>
    [Fact]
    public void EveryCardsGlowTakesTheColourThatCodeGivesIt() => Assert.All(
        Assets.PathsIn("UI", ".xml").SelectMany(path => Assets.Load<Template>(path).Root.FindAllInChildren<SelectionCard>()),
        card => Assert.Equal(Vector3.One, (card.GlowImage as Plate)?.Halo.Rgb ?? Vector3.One));

    [Fact]
    public void CardsOfAnotherTemplateReplaceTheRowAndTheSameOnesStay()
    {
        var carousel = Carousel(3);
        var (first, other) = (carousel.Cards[0], Assets.Load<Template>("UI/Kit/CarCard"));

        carousel.EnsureCardCount(2);
        Assert.Same(first, carousel.Cards[0]);
        carousel.EnsureCardCount(4, other);
        GameLoop.Advance();

        Assert.False(first.IsAlive());
        Assert.Equal(4, carousel.Node.FindAllInChildren<SelectionCard>().Count);
    }

    [Theory]
    [InlineData("Kit/GridCard")]
    [InlineData("Menu/Screens/Garage/CarCard")]
    [InlineData("Menu/Screens/Garage/RimCard", """<With is="Canvas"/>""")]
    [InlineData("Menu/Screens/RetailStore/Card")]
    public void ACardShowsThatAFingerIsOnIt(string template, string parts = "")
    {
        Node card = Show($"""<Use src="UI/{template}">{parts}</Use>""");
        GameLoop.AdvanceFor(1f);
        int redrawn = 0;
        foreach (Plate plate in card.FindAllInChildren<Plate>()) plate.MeshDirtied += () => redrawn++;
        Touch(PointerAction.Down, Middle(card));
        Assert.NotEqual(0, redrawn);
    }

    [Theory]
    [InlineData("SelectionCard")]
    [InlineData("CarCard")]
    public void ARenderedPictureSurvivesNewWordsButNotANewSprite(string template)
    {
        var card = Kit<SelectionCard>(template);
        var photo = new Texture(8, 8);
        // Looks afresh on each call and leaves out images that are not running, which may still
        // hold the photo.
        bool ShowsPhoto() => card.Node.FindAllInChildren<RawImage>().Exists(image => image.IsRunning && image.Picture == photo);

        card.SetArtworkTexture(photo, CarPreviewCards.FullRect);
        card.SetDetails("HEADER", "TITLE");
        Assert.True(ShowsPhoto());
        card.SetContent("TITLE", Assets.Load<Sprite>("UI/Icons/flag"));
        Assert.False(ShowsPhoto());
    }

    [Fact]
    public void APictureThatComesLateFadesIntoANewCard()
    {
        var card = Kit<SelectionCard>("CarCard");
        // No picture comes at first and a tenth of a second goes by, so the texture below is late
        // and must fade in.
        card.SetArtworkTexture(null, default);
        GameLoop.AdvanceFor(0.1f);
        card.SetArtworkTexture(Texture.White, CarPreviewCards.FullRect);
        RawImage photo = card.Node.FindAllInChildren<RawImage>().Find(image => image.Picture == Texture.White);
        Assert.InRange(photo.Alpha, 0f, 0.1f);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal(1f, photo.Alpha);
    }

    [Fact]
    public void AGridCentresItsColumnsScrollsToItsChoiceAndKeepsALeadCardFirst()
    {
        var grid = Kit<VerticalCardGrid>("CardGrid", """cellSize="320 320" spacing="16 16" padding="20 32 20 20" """);
        grid.SelectionChanged += index => told.Add($"chose {index}");
        grid.Confirmed += index => told.Add($"confirmed {index}");

        grid.EnsureCardCount(5, Assets.Load<Template>("UI/Kit/CarCard"));
        Assert.Equal(["LeadCard", "RuntimeCard_1"], grid.Cards.Take(2).Select(card => card.Node.Name));
        grid.EnsureCardCount(5);
        GameLoop.Advance();
        // Two columns of 320 and a gap of 16 make 656, which leaves 172 on either side in a panel
        // 1000 wide. Five cards need three rows: 3 * 320 + 2 * 16 + 32 + 20 = 1044.
        Assert.Equal((172f, 1044f), (grid.Cards[0].RectTransform.OffsetMin.X, grid.Cards[0].RectTransform.Parent.Height));

        Tap(grid.Cards[1].Node);
        Tap(grid.Cards[1].Node);
        grid.Select(99, notify: true);
        Assert.Equal(["chose 1", "confirmed 1", "chose 4"], told);

        // It glides there, and takes no card away from under the finger in one frame.
        float Bottom() => grid.Cards[4].RectTransform.ScreenRect.YMin - grid.Node.Rect().ScreenRect.YMin;
        float hidden = Bottom();
        GameLoop.Advance();
        // Bottom is negative while the card is cut off, so hidden / 2 is the upper bound. From
        // -200 the next frame must land between -199 and -100, at most halfway to the edge.
        Assert.InRange(Bottom(), hidden + 1f, hidden / 2f);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(20f, Bottom(), 0.1f);
    }

    [Fact]
    public void AGridShrinksToItsRowsAndItsCueStepsOneRowWhenThereAreMore()
    {
        var grid = Kit<VerticalCardGrid>("CardGrid", """fitToRows="true" """);
        var (panel, cue) = (grid.Node.Rect(), grid.Node.FindInChildren<ScrollEdgeCue>());
        float bottom = panel.ScreenRect.YMin;

        grid.EnsureCardCount(2);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal((356f, bottom, false), (panel.Height, panel.ScreenRect.YMin, cue.Node.Active));
        grid.EnsureCardCount(15);
        GameLoop.AdvanceFor(0.3f);
        Tap(cue.Node);
        GameLoop.AdvanceFor(0.5f);

        Assert.Equal(700f, panel.Height);
        Assert.Equal(grid.RowStep, grid.Cards[0].RectTransform.Parent.Position.Y, 0.1f);
    }

    [Fact]
    public void TabsTellOfANewCategoryAndTheGridTakesTheRoomOfWhatIsHidden()
    {
        var picker = Kit<CatalogPicker>("CatalogPicker");
        picker.CategoryChanged += told.Add;
        picker.SetCategories(["Rims", "", "Tires"], "Paint");
        GameLoop.Advance();
        float height = picker.Grid.Node.Rect().Height;

        // Paint is not among the categories, so Rims is already the current one and its tap tells
        // nothing, nor does the second tap on Tires.
        foreach (string tab in (string[])["Tab_Rims", "Tab_Tires", "Tab_Tires"])
            Tap(picker.Node.FindDescendant(tab));
        picker.SetCategories([], null);
        picker.SetStoreShown(false);

        Assert.Equal(["Tires"], told);
        Assert.Single(Heard, UICue.TabRight);
        // The grid grows by the 92 and 96 units that the hidden tabs and store leave free.
        Assert.Equal(height + 92 + 96, picker.Grid.Node.Rect().Height);
    }

    HorizontalCarousel Carousel(int cards)
    {
        var carousel = Kit<HorizontalCarousel>("Carousel");
        // The cards are made before the events are hooked, so filling the row writes nothing into
        // told.
        carousel.EnsureCardCount(cards);
        carousel.SelectionChanged += index => told.Add($"chose {index}");
        carousel.Confirmed += index => told.Add($"confirmed {index}");
        GameLoop.AdvanceFor(1.5f);
        return carousel;
    }
}
