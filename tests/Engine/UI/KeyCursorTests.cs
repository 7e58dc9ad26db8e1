/*
 * Drives the key cursor with simulated keys, pad axes and pointer moves on small screens built
 * from markup, then checks which control is framed and which buttons were clicked. ShowButtons
 * builds a screen and hangs a listener on its buttons that writes their names into heard; Walk and
 * Press send input and run the frames in which the cursor answers. Places count from the parent's
 * centre unless an anchor says otherwise, with y growing upwards. Input, GameLoop and KeyCursor
 * are static, so a step builds on the state left by the one before. Many asserted tuples press
 * keys or let time pass themselves, so the order of their items matters.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

public sealed class KeyCursorTests : CanvasTest
{
    /// <summary>
    /// Names of the clicked buttons in the order of their clicks. xUnit makes a new instance for
    /// each test case, so the list starts out empty.
    /// </summary>
    readonly List<string> heard = [];

    /// <summary>
    /// The first Enter both finds a control and taps it: play, the largest one that can be used.
    /// Right from shop passes over off, which stands in between but is not interactable, and
    /// reaches wheel. On the slider Right belongs to the value, so the frame stays on volume while
    /// 4 becomes 5.
    /// </summary>
    [Fact]
    public void ArrowsLeadFromControlToControlAndEnterTapsTheFramedOne()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="play" at="0 200" size="500 300"><TouchArea fill="0"/></Button>
              <Button name="shop" at="-200 -200" size="200 100"><TouchArea fill="0"/></Button>
              <Button name="off" at="0 -200" size="100 100" interactable="false"><TouchArea fill="0"/></Button>
              <Button name="wheel" at="200 -200" size="200 100"><TouchArea fill="0"/></Button>
              <Slider name="volume" at="0 -500" size="600 60" maximum="10" wholeNumbers="true" value="4"><TouchArea fill="0"/></Slider>
            </Node>
            """);
        Press(Key.Enter);
        Assert.Equal(("play", "play"), (KeyCursor.Target?.Name, string.Join(" ", heard)));

        Assert.Equal("play shop wheel shop volume volume shop", Walk(Key.Up, Key.Down, Key.Right, Key.Left, Key.Down, Key.Right, Key.Up));
        Assert.Equal(5f, Canvas.Node.FindInChildren<Slider>()!.Value);
        Assert.Equal("volume volume", Walk(Key.Down, Key.Right));
        // Enter on the slider clicks no button. The tuple reads the value 6 first and then lets
        // Walk leave for shop, so the next Enter is heard from there.
        Press(Key.Enter);
        Assert.Equal((6f, "shop"), (Canvas.Node.FindInChildren<Slider>()!.Value, Walk(Key.Up)));
        Press(Key.Enter);
        Assert.Equal(("play shop", InputDevice.Keys), (string.Join(" ", heard), Input.LastDevice));
    }

    /// <summary>
    /// The chip is a child of first and lies at (150, 220), inside the card's own area. Right goes
    /// into it, but Down from first goes to second and not to the chip, so a card's inner buttons
    /// do not lengthen the way through a column of cards.
    /// </summary>
    [Fact]
    public void AChipOnACardIsReachedSidewaysAndTheNextCardBelow()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="first" at="0 300" size="800 400">
                <TouchArea fill="0"/>
                <Button name="chip" at="150 -80" size="250 80"><TouchArea fill="0"/></Button>
              </Button>
              <Button name="second" at="0 -150" size="800 350"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("first chip second first second", Walk(Key.Down, Key.Right, Key.Down, Key.Up, Key.Down));
    }

    /// <summary>
    /// From back to chip there is a gap of 500 sideways, while the card begins 50 above back and
    /// reaches over both. Right must still stay in the row; choosing by distance alone would lead
    /// up to the card.
    /// </summary>
    [Fact]
    public void SidewaysLeadsAlongTheRowThoughACardAboveItIsNearer()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="card" at="0 200" size="900 200"><TouchArea fill="0"/></Button>
              <Button name="back" at="-350 0" size="200 100"><TouchArea fill="0"/></Button>
              <Button name="chip" at="350 0" size="200 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("card back chip back card", Walk(Key.Down, Key.Down, Key.Right, Key.Left, Key.Up));
    }

    /// <summary>
    /// From the card's centre, back is about 300 away and start about 550, yet Down leads to start,
    /// whose upper edge is the higher one (-235 against -255). Back is then reached sideways from
    /// start.
    /// </summary>
    [Fact]
    public void DownLeadsToAPagesWideButtonThoughTheWayBackBesideItIsNearer()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="card" at="-330 0" size="320 240"><TouchArea fill="0"/></Button>
              <Button name="back" at="-380 -300" size="220 90"><TouchArea fill="0"/></Button>
              <Button name="start" at="130 -300" size="740 130"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("start card start back card", Walk(Key.Down, Key.Up, Key.Down, Key.Left, Key.Up));
    }

    /// <summary>
    /// The slider spans x from -35 to 495 and the two buttons -500 to -300, so they share no
    /// column. Its height lies between theirs, though, and both Down and Up must stop at it. The
    /// first arrow begins at tab although the slider is larger.
    /// </summary>
    [Fact]
    public void NoArrowPassesByASliderWhoseNameStandsBetween()
    {
        ShowButtons("""
            <Node size="1000 600">
              <Button name="tab" at="-400 200" size="200 80"><TouchArea fill="0"/></Button>
              <Slider name="value" at="230 100" size="530 80"><TouchArea fill="0"/></Slider>
              <Button name="finish" at="-400 0" size="200 80"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("tab value finish value tab", Walk(Key.Down, Key.Down, Key.Down, Key.Up, Key.Up));
    }

    /// <summary>
    /// Purse and settings have their centres to the right of the card's, but 900 above and below
    /// it. Right therefore leaves the frame where it is, and they are reached by Up and Down alone.
    /// </summary>
    [Fact]
    public void SidewaysLeadsToNothingFarAboveOrBelow()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="purse" at="200 900" size="400 100"><TouchArea fill="0"/></Button>
              <Button name="card" size="900 600"><TouchArea fill="0"/></Button>
              <Button name="settings" at="350 -900" size="100 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("card purse purse card card settings", Walk(Key.Down, Key.Up, Key.Right, Key.Down, Key.Right, Key.Down));
    }

    /// <summary>
    /// The viewport shows two of the four rows, so the cursor has to scroll to reach the rest
    /// before it may leave for back. The pauses cover presses in direct succession, presses during
    /// a scroll, and presses after it has had half a second.
    /// </summary>
    [Theory]
    [InlineData(0f)]
    [InlineData(0.05f)]
    [InlineData(0.5f)]
    public void ALongListIsSeenToItsEndBeforeWhatLiesBeyondHoweverFastTheArrows(float pause)
    {
        ShowList(800, """
            <Button name="one" anchor="0.5 1" at="0 -100" size="600 190"><TouchArea fill="0"/></Button>
            <Button name="two" anchor="0.5 1" at="0 -300" size="600 190"><TouchArea fill="0"/></Button>
            <Button name="three" anchor="0.5 1" at="0 -500" size="600 190"><TouchArea fill="0"/></Button>
            <Button name="four" anchor="0.5 1" at="0 -700" size="600 190"><TouchArea fill="0"/></Button>
            """, """<Button name="back" at="0 -400" size="200 100"><TouchArea fill="0"/></Button>""");
        // Presses one arrow five times with the pause after each and joins the names reached. It
        // adds "in part" to a row that is not wholly inside the viewport.
        string Steps(Key arrow) => string.Join(' ', Enumerable.Range(0, 5).Select(_ =>
        {
            string name = Walk(arrow);
            GameLoop.AdvanceFor(pause);
            Rect list = Canvas.Node.FindInChildren<ScrollView>()!.Viewport.ScreenRect, framed = KeyCursor.Framed!.ScreenRect;
            // With the shorter pauses the scroll may still be under way, so visibility counts from
            // 0.5 seconds on. back lies outside the list and is exempt. The list is grown by 1 to
            // forgive rounding at its edges.
            return name == "back" || pause < 0.5f || list.Grown(1f).Intersection(framed) == framed ? name : name + " in part";
        }));
        // Five steps for four rows test both ends: Down goes on to back, while Up finds nothing
        // above one and stays there.
        Assert.Equal(("one two three four back", "four three two one one"), (Steps(Key.Down), Steps(Key.Up)));
        // Two steps down from one frame three, which has to be scrolled into view, so the Enter
        // shows that the tap lands on the row at its new place.
        Walk(Key.Down, Key.Down);
        Press(Key.Enter);
        Assert.Equal("three", string.Join(' ', heard));
        // A tap made by the cursor must not leave a button hovered, as a resting mouse would.
        Assert.DoesNotContain(Canvas.Node.FindAllInChildren<Button>(), static button => button.IsHovered);
    }

    /// <summary>
    /// In the first case the thumb pushes down and aslant: x climbs to 0.65 but stays weaker than y
    /// at 0.75, so aside must not be reached. In the second y wavers between 0.58 and 0.62; if each
    /// rise counted as a new push, the cursor would run on to three.
    /// </summary>
    [Theory]
    [InlineData("0.3 -0.62, 0.63 -0.75, 0.65 -0.75, 0.2 -0.3")]
    [InlineData("0 -0.62, 0 -0.59, 0 -0.61, 0 -0.58, 0 -0.62")]
    public void AThumbThatTremblesOrPushesAslantLeadsOneStep(string pushes)
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="one" at="-200 300" size="200 200"><TouchArea fill="0"/></Button>
              <Button name="two" at="-200 0" size="200 200"><TouchArea fill="0"/></Button>
              <Button name="aside" at="200 0" size="200 200"><TouchArea fill="0"/></Button>
              <Button name="three" at="-200 -300" size="200 200"><TouchArea fill="0"/></Button>
            </Node>
            """);
        // All four buttons are of one size, so this first arrow frames one, from where the stick
        // takes its single step.
        Press(Key.Down);
        foreach (string push in pushes.Split(", "))
        {
            Push(push);
            GameLoop.Advance();
        }
        // Centres the stick, as Input would otherwise keep the last push.
        Push("0 0");
        Assert.Equal("two", KeyCursor.Target?.Name);

        static void Push(string way)
        {
            float[] axes = [.. way.Split(' ').Select(float.Parse)];
            Input.SendAxis(PadAxis.LeftX, axes[0]);
            Input.SendAxis(PadAxis.LeftY, axes[1]);
        }
    }

    /// <summary>
    /// The right stick moves a free finger instead of a frame, so there is no Target while it is
    /// out. Moving it alone changes nothing; the slider follows only while South is held.
    /// </summary>
    [Fact]
    public void TheRightStickLeadsAFingerThatTheSouthButtonPutsDownUntilAnArrowIsPressed()
    {
        var slider = ShowButtons("""
            <Node fill="0">
              <Slider size="800 60" value="0.5"><TouchArea fill="0"/></Slider>
              <Button name="done" at="0 -500" size="600 100"><TouchArea fill="0"/></Button>
            </Node>
            """).FindInChildren<Slider>()!;
        bool isWanted = true;
        // Gives the place where the finger starts, here the middle of the screen and so the
        // slider's middle. Null means that no hand is wanted, which the end of the test uses to
        // take it away.
        KeyCursor.HandBegins = () => isWanted ? Screen.Size / 2 : null;
        Push(0.6f);
        Assert.Equal((true, null, 0.5f), (KeyCursor.IsHandOut, KeyCursor.Target, slider.Value));
        // South goes down while the finger stands on the slider, so the next push drags the value.
        // The release comes before the stick is centred, and the value read then is the one to be
        // kept.
        Input.SendButton(PadButton.South, down: true);
        Push(0.6f);
        Input.SendButton(PadButton.South, down: false);
        Push(0f);
        float dragged = slider.Value;
        // With South released the same push moves the finger but not the slider, which must keep
        // the value it was dragged to.
        Push(0.6f);
        Push(0f);
        Assert.Equal((true, dragged, InputDevice.Gamepad), (dragged > 0.55f, slider.Value, Input.LastDevice));

        // Walk has to run before IsHandOut is read, since the arrow is what puts the hand away and
        // brings back the frame.
        Assert.Equal(("done", false), (Walk(Key.Down), KeyCursor.IsHandOut));
        Push(0.6f);
        Input.SendButton(PadButton.South, down: true);
        GameLoop.Advance();
        // The hand is taken away while South is still down. Within one frame the pointer must be
        // let go as well, or the drag would stay held with no finger to end it, and the frame
        // returns to done.
        isWanted = false;
        GameLoop.Advance();
        Assert.Equal((false, false, "done"), (KeyCursor.IsHandOut, Input.IsPointerHeld, KeyCursor.Target?.Name));
        Input.SendButton(PadButton.South, down: false);

        // Holds the stick for ten frames, since the finger travels as long as it is pushed. A
        // value of 0 lets it rest.
        static void Push(float right)
        {
            Input.SendAxis(PadAxis.RightX, right);
            for (int frame = 0; frame < 10; frame++) GameLoop.Advance();
        }
    }

    /// <summary>
    /// one spans x from -295 to -105 and two from 105 to 295, so two is not below one. back is less
    /// far aside, but it lies outside the list, and what is in the list comes first.
    /// </summary>
    [Fact]
    public void WhatStandsAsideInALongListIsNotPassedOver()
    {
        ShowList(1600, """
            <Button name="one" anchor="0.5 1" at="-200 -100" size="190 190"><TouchArea fill="0"/></Button>
            <Button name="two" anchor="0.5 1" at="200 -300" size="190 190"><TouchArea fill="0"/></Button>
            """, """<Button name="back" at="0 -120" size="200 100"><TouchArea fill="0"/></Button>""");
        Assert.Equal("one two", Walk(Key.Down, Key.Down));
    }

    /// <summary>
    /// The text holds nothing that could be framed, so arrows from close scroll it while the frame
    /// stays. The first Down merely finds close; the two after it scroll.
    /// </summary>
    [Fact]
    public void ATextWithoutControlsIsScrolledFromTheButtonBelowIt()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <ScrollView size="600 600" content="#text" movement="Clamped">
                <TouchArea fill="0"/>
                <Node id="text" anchor="0.5 1" pivot="0.5 1" size="600 1500"/>
              </ScrollView>
              <ScrollView at="0 600" size="600 300" content="#cards" vertical="false" horizontal="true" movement="Clamped">
                <TouchArea fill="0"/>
                <Node id="cards" anchor="0 0.5" pivot="0 0.5" size="1500 300"/>
              </ScrollView>
              <Button name="close" at="0 -400" size="600 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        // Gives the text's height after half a second for the scroll to settle. The text hangs
        // from its top, so y grows from 0 as later lines come into view.
        float Shown()
        {
            GameLoop.AdvanceFor(0.5f);
            return root.FindDescendant("text")!.Rect().Position.Y;
        }
        Assert.Equal("close close close", Walk(Key.Down, Key.Down, Key.Down));
        float below = Shown();
        Assert.Equal("close", Walk(Key.Up));
        // One step up takes back part of the two steps down, so the text has moved back but is not
        // at its start again.
        Assert.True(below > Shown() && Shown() > 0f);
        // The cards lie two places above the button and move sideways, yet Right from close must
        // not scroll them.
        Assert.Equal(("close", 0f), (Walk(Key.Right), root.FindDescendant("cards")!.Rect().Position.X));
    }

    /// <summary>
    /// The cursor keeps its place in a list when the framed row goes: from three it moves to two,
    /// not to add, which is the largest control on the screen.
    /// </summary>
    [Fact]
    public void OneThatGoesFromAListLeavesItsPlaceToTheNearest()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="add" at="0 600" size="800 200"><TouchArea fill="0"/></Button>
              <ScrollView size="600 600" content="#rows">
                <TouchArea fill="0"/>
                <Node id="rows" size="600 600">
                  <Button name="one" at="0 200" size="600 190"><TouchArea fill="0"/></Button>
                  <Button name="two" size="600 190"><TouchArea fill="0"/></Button>
                  <Button name="three" at="0 -200" size="600 190"><TouchArea fill="0"/></Button>
                </Node>
                <Node id="page" size="600 600" active="false">
                  <Button name="first" at="0 200" size="600 390"><TouchArea fill="0"/></Button>
                  <Button name="last" at="0 -200" size="600 190"><TouchArea fill="0"/></Button>
                </Node>
              </ScrollView>
            </Node>
            """);
        Assert.Equal("add one two three", Walk(Key.Down, Key.Down, Key.Down, Key.Down));
        root.FindDescendant("three")!.Active = false;
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal("two", KeyCursor.Target?.Name);

        // A new page begins anew.
        (root.FindDescendant("rows")!.Active, root.FindDescendant("page")!.Active) = (false, true);
        // Now all rows are gone at once. first covers 600 by 390 and is larger than add with 800
        // by 200, so the cursor begins there.
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal("first", KeyCursor.Target?.Name);
    }

    /// <summary>
    /// buy appears exactly where go was tapped, and twenty quick presses follow. None of them may
    /// pay or even frame anything; it takes an arrow to lead to buy, after which Enter counts at
    /// once.
    /// </summary>
    [Fact]
    public void AHurriedThumbSpendsNoMoneyUntilAnArrowHasLedThere()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="go" size="500 300"><TouchArea fill="0"/></Button>
              <Button name="buy" size="500 300" active="false"><TouchArea fill="0"/></Button>
              <Button name="back" at="0 -400" size="200 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        var buy = root.FindDescendant("buy")!;
        // Both flags are set here, as in the next test. What differs is that these presses follow
        // a tap on another button without a break.
        buy.Get<Button>()!.Guarded = buy.Get<Button>()!.LeadsOn = true;
        Press(Key.Enter);
        buy.Active = true;
        for (int i = 0; i < 20; i++) Press(Key.Enter);
        Assert.Equal(("go", null), (string.Join(" ", heard), KeyCursor.Target));

        Assert.Equal("buy", Walk(Key.Up));
        Press(Key.Enter);
        Assert.Equal("go buy", string.Join(" ", heard));
    }

    /// <summary>
    /// With no hurried tap before it, the first Enter frames the guarded button without clicking
    /// it. The second comes too soon to count, and the one after half a second pays.
    /// </summary>
    [Fact]
    public void ACalmEnterShowsThePriceThatTheNextOnePays()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="buy" size="500 300" guarded="true" leadsOn="true"><TouchArea fill="0"/></Button>
              <Button name="back" at="0 -400" size="200 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Press(Key.Enter);
        Press(Key.Enter);
        Assert.Equal(("buy", ""), (KeyCursor.Target?.Name, string.Join(" ", heard)));
        GameLoop.AdvanceFor(0.5f);
        Press(Key.Enter);
        Assert.Equal("buy", string.Join(" ", heard));
    }

    /// <summary>
    /// Without leadsOn the guarded button is not where the cursor begins, although it is the
    /// largest. The first Enter frames back instead, but does not tap it, since the player has not
    /// seen the frame there yet.
    /// </summary>
    [Fact]
    public void BesideAPriceTheFirstEnterDoesNotGoBack()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="buy" size="500 300" guarded="true"><TouchArea fill="0"/></Button>
              <Button name="back" at="0 -400" size="200 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Press(Key.Enter);
        Assert.Equal(("back", ""), (KeyCursor.Target?.Name, string.Join(" ", heard)));
    }

    /// <summary>
    /// Quick presses on shop all count, as they mean the same button. Once the third has opened the
    /// page, a further press 0.2 seconds later frames first but must not click it.
    /// </summary>
    [Fact]
    public void ADoublePressIsMeantForWhatItBeganOn()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="shop" at="0 200" size="300 100"><TouchArea fill="0"/></Button>
              <Button name="page" fill="0" active="false">
                <TouchArea fill="0"/>
                <Button name="first" at="0 -200" size="500 300"><TouchArea fill="0"/></Button>
                <Button name="second" at="0 -500" size="500 100"><TouchArea fill="0"/></Button>
              </Button>
            </Node>
            """);
        // ShowButtons has subscribed before this handler, so heard already holds the current
        // click. The page therefore opens with the third click and not before.
        root.FindDescendant("shop")!.Get<Button>()!.Clicked += () => root.FindDescendant("page")!.Active = heard.Count == 3;
        for (int press = 0; press < 3; press++) Press(Key.Enter);
        GameLoop.AdvanceFor(0.2f);
        Press(Key.Enter);
        Assert.Equal(("shop shop shop", "first"), (string.Join(" ", heard), KeyCursor.Target?.Name));

        // An arrow tells that the player has seen it.
        Walk(Key.Down);
        Press(Key.Enter);
        Assert.Equal("second", heard[^1]);
    }

    /// <summary>
    /// The card's first and last touch areas are 30 by 30, with the full one of 500 by 300 between
    /// them. Measured by either small one the card would lose to purse (200 by 60), and the first
    /// Enter would go there.
    /// </summary>
    [Fact]
    public void AControlIsAsLargeAsItsLargestPart()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="purse" at="200 400" size="200 60"><TouchArea fill="0"/></Button>
              <Button name="card" size="500 300">
                <TouchArea at="-200 0" size="30 30"/>
                <TouchArea fill="0"/>
                <TouchArea at="200 0" size="30 30"/>
              </Button>
            </Node>
            """);
        Press(Key.Enter);
        Assert.Equal("card", string.Join(" ", heard));
    }

    /// <summary>
    /// second is higher by half a unit, 200.5 against 200. So small a difference must not decide
    /// where the cursor begins, so the order in the markup does.
    /// </summary>
    [Fact]
    public void OfCardsOfASizeTheFirstIsNext()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="first" at="0 300" size="300 200"><With is="Canvas" ownSorting="true"/><TouchArea fill="0"/></Button>
              <Button name="second" size="300 200.5"><With is="Canvas" ownSorting="true"/><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("first", Walk(Key.Down));
    }

    /// <summary>
    /// The popup covers below, so the cursor moves over by itself. It begins at pay, the larger of
    /// the two answers, and not at the backdrop, though that is a button too and fills the screen.
    /// </summary>
    [Fact]
    public void APopupTakesTheCursorAndAPointerHidesIt()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="below" size="300 300"><TouchArea fill="0"/></Button>
              <Button name="backdrop" fill="0" active="false">
                <TouchArea fill="0"/>
                <Button name="cancel" at="-200 0" size="200 100"><TouchArea fill="0"/></Button>
                <Button name="pay" at="200 0" size="300 100"><TouchArea fill="0"/></Button>
              </Button>
            </Node>
            """);
        Assert.Equal("below", Walk(Key.Down));
        root.FindDescendant("backdrop")!.Active = true;
        GameLoop.AdvanceFor(0.5f);
        // Target is read before Walk presses Left, which gives the two names in this order.
        Assert.Equal("pay cancel", KeyCursor.Target!.Name + " " + Walk(Key.Left));

        // While Resting says true, the cursor frames nothing and Enter clicks nothing, even with a
        // popup open.
        KeyCursor.Resting = static () => true;
        Press(Key.Enter);
        Assert.True(KeyCursor.Target == null && heard.Count == 0);
        KeyCursor.Resting = null;
        Touch(PointerAction.Move, new Vector2(50, 50));
        Assert.Null(KeyCursor.Target);
        Press(Key.Enter);    // what waits for a tap anywhere hears of it
        Assert.Null(KeyCursor.Target);
    }

    /// <summary>
    /// The frame must change in the very frame in which the popup opens or goes. While the popup
    /// fades it is no longer interactable, and the cursor must not jump to the opener behind it.
    /// </summary>
    [Fact]
    public void ItIsOnAPopupAsSoonAsThatOpensAndStaysOnItsButtonUntilItHasFaded()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="opener" size="300 100"><TouchArea fill="0"/></Button>
              <OpacityGroup name="popup" fill="0" active="false">
                <TouchArea fill="0"/>
                <Slider at="0 200" size="600 60"><TouchArea fill="0"/></Slider>
                <Button name="close" at="0 -200" size="600 100"><TouchArea fill="0"/></Button>
              </OpacityGroup>
            </Node>
            """);
        var popup = root.FindDescendant("popup")!;
        // Lists the different targets seen over some frames. One frame with another target, or
        // with none, would change the result, so a single name proves that it was there from the
        // first frame on.
        string Frames(int count) => string.Join(' ', Enumerable.Range(0, count).Select(_ =>
        {
            GameLoop.Advance();
            return KeyCursor.Target?.Name;
        }).Distinct());
        Walk(Key.Down);
        popup.Active = true;
        Assert.Equal("close", Frames(20));
        popup.Get<OpacityGroup>()!.Interactable = false;
        Assert.Equal("close", Frames(20));
        popup.Active = false;
        Assert.Equal("opener", Frames(20));
    }

    /// <summary>
    /// The cursor remembers where it stood beneath a popup. It begins at next, the largest, so
    /// coming back to card shows that the place was remembered and not chosen anew.
    /// </summary>
    [Fact]
    public void WhenAPopupClosesItStandsWhereItWas()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="next" at="0 300" size="600 200"><TouchArea fill="0"/></Button>
              <Button name="card" size="200 100"><TouchArea fill="0"/></Button>
              <Button name="popup" fill="0" active="false">
                <TouchArea fill="0"/>
                <Button name="ok" at="0 300" size="300 100"><TouchArea fill="0"/></Button>
              </Button>
            </Node>
            """);
        // Opens or closes the popup, waits half a second and gives what is framed then, or null if
        // nothing is.
        string Open(bool open)
        {
            root.FindDescendant("popup")!.Active = open;
            GameLoop.AdvanceFor(0.5f);
            return KeyCursor.Target?.Name;
        }
        Assert.Equal("next card", Walk(Key.Down, Key.Down));
        Assert.Equal(("ok", "card", "ok"), (Open(true), Open(false), Open(true)));

        // The list was built anew meanwhile.
        Node card = root.FindDescendant("card")!;
        // The copy is another node with another name at the same place, so the cursor can find its
        // way back by the place and not by the node.
        card.Clone(root).Name = "same card";
        card.DestroyNow();
        // The copy was added behind the popup in the order of siblings. The popup is put last
        // again so that it covers the card as before.
        root.FindDescendant("popup")!.SiblingIndex = 2;
        Assert.Equal(("same card", "ok"), (Open(false), Open(true)));

        // An arrow that leads nowhere, there or on the popup, changes nothing.
        Assert.Equal(("ok", "same card"), (Walk(Key.Down), Open(false)));
        Assert.Equal(("same card", "ok", "same card"), (Walk(Key.Left), Open(true), Open(false)));

        // Whoever goes back from it and opens it again begins anew.
        KeyCursor.LeaveBehind();
        // After LeaveBehind the remembered place is gone, so closing the popup leads to next, the
        // largest, and no longer to the card.
        Assert.Equal(("ok", "next", "ok"), (Open(true), Open(false), Open(true)));

        // Whoever takes the mouse meanwhile, or drives, begins anew.
        Touch(PointerAction.Move, new Vector2(50, 50));
        // A pointer move hides the cursor. If it is still hidden after closing, an arrow brings it
        // back, and either way it must be at next.
        Assert.Equal(("next", "next"), (Open(false) ?? Walk(Key.Down), KeyCursor.Target?.Name));
        Assert.Equal("same card", Walk(Key.Down));
        Touch(PointerAction.Move, new Vector2(80, 80));
        // This time the pointer moves before the popup opens, so nothing is framed on it until an
        // arrow comes. When it closes, the card of before must be forgotten.
        Assert.Equal((null, "ok", "next"), (Open(true), Walk(Key.Down), Open(false)));
    }

    /// <summary>
    /// Going back to a guarded button by itself would put the next Enter on a purchase. So nothing
    /// is framed after closing and an Enter does nothing, but the place is kept: Down leads to buy
    /// and not to shelf, the largest.
    /// </summary>
    [Fact]
    public void AfterAPopupAboutAPriceAnArrowLeadsBackToThatPrice()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="shelf" at="0 300" size="600 200"><TouchArea fill="0"/></Button>
              <Button name="buy" size="200 100"><TouchArea fill="0"/></Button>
              <Button name="popup" fill="0" active="false">
                <TouchArea fill="0"/>
                <Button name="close" size="300 100"><TouchArea fill="0"/></Button>
              </Button>
            </Node>
            """);
        root.FindDescendant("buy")!.Get<Button>()!.Guarded = true;
        Assert.Equal("shelf buy", Walk(Key.Down, Key.Down));
        root.FindDescendant("popup")!.Active = true;
        GameLoop.AdvanceFor(0.5f);
        Press(Key.Enter);
        root.FindDescendant("popup")!.Active = false;
        GameLoop.AdvanceFor(0.5f);
        Press(Key.Enter);
        Assert.Equal(("close", null, "buy"), (string.Join(" ", heard), KeyCursor.Target, Walk(Key.Down)));
    }

    /// <summary>
    /// A mouse move of (3, 0) counts as a trembling hand and leaves the frame, while (300, 0) hides
    /// it.
    /// </summary>
    [Fact]
    public void AHandThatRestsOnTheMouseAndTwoKeysAtOnceDoNotChangeTheAnswer()
    {
        ShowButtons("""
            <Node fill="0">
              <Button name="sell" at="200 0" size="300 100"><TouchArea fill="0"/></Button>
              <Button name="keep" at="-200 0" size="200 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Walk(Key.Right, Key.Left);
        Touch(PointerAction.Move, new Vector2(3, 0), Input.MouseId);
        Assert.Equal("keep", KeyCursor.Target?.Name);
        Walk(Key.Right);
        // Left goes down without a frame of its own, so it arrives together with Enter. The arrow
        // has to be taken first: the tap then falls on keep, not on sell, which was framed before.
        Input.SendKey(Key.Left, down: true);
        Press(Key.Enter);
        Assert.Equal("keep", string.Join(" ", heard));

        Touch(PointerAction.Move, new Vector2(300, 0), Input.MouseId);
        Assert.Null(KeyCursor.Target);
    }

    /// <summary>
    /// LeadOn names the control that comes next, so the cursor is on start while the card cannot be
    /// used yet. When the card goes, it returns to row, which was hidden meanwhile, and not to pin,
    /// the largest.
    /// </summary>
    [Fact]
    public void ItRidesInOnWhatATapHasOpenedAndGoesBackToWhatOpenedIt()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="pin" at="0 300" size="300 300"><TouchArea fill="0"/></Button>
              <Button name="row" at="0 -100" size="300 100"><TouchArea fill="0"/></Button>
              <OpacityGroup name="card" fill="0" interactable="false" active="false">
                <Button name="start" at="0 -400" size="300 100"><TouchArea fill="0"/></Button>
              </OpacityGroup>
            </Node>
            """);
        Node row = root.FindDescendant("row")!, card = root.FindDescendant("card")!;
        row.Get<Button>()!.Clicked += () =>
        {
            (row.Active, card.Active) = (false, true);
            KeyCursor.LeadOn(card.FindDescendant("start")!);
        };
        Assert.Equal("pin row", Walk(Key.Down, Key.Down));
        Press(Key.Enter);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal("start", KeyCursor.Target?.Name);
        card.Get<OpacityGroup>()!.Interactable = true;
        // Lets the time of a double press run out, as an Enter too soon after the one on row would
        // not count for start.
        GameLoop.AdvanceFor(Pointers.DoubleClickSeconds);
        Press(Key.Enter);
        Assert.Equal("row start", string.Join(" ", heard));
        (row.Active, card.Active) = (true, false);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal("row", KeyCursor.Target?.Name);
    }

    /// <summary>
    /// Right from pin would lead to shop. But the tap has already announced start, so the arrow
    /// waits until the card can be used and then counts from start, which gives next.
    /// </summary>
    [Fact]
    public void AnArrowThatComesBeforeWhatATapHasOpenedLeadsOnFromThere()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="pin" at="-200 300" size="300 300"><TouchArea fill="0"/></Button>
              <Button name="shop" at="300 300" size="100 100"><TouchArea fill="0"/></Button>
              <OpacityGroup name="card" fill="0" interactable="false" active="false">
                <Button name="start" at="0 -400" size="300 100"><TouchArea fill="0"/></Button>
                <Button name="next" at="300 -400" size="100 100"><TouchArea fill="0"/></Button>
              </OpacityGroup>
            </Node>
            """);
        Node pin = root.FindDescendant("pin")!, card = root.FindDescendant("card")!;
        pin.Get<Button>()!.Clicked += () =>
        {
            card.Active = true;
            KeyCursor.LeadOn(card.FindDescendant("start")!);
        };
        Press(Key.Enter);
        Assert.Equal("start", Walk(Key.Right));
        card.Get<OpacityGroup>()!.Interactable = true;
        GameLoop.Advance();
        Assert.Equal("next", KeyCursor.Target?.Name);
    }

    /// <summary>
    /// Unlike a popup that closes, a menu that returns after a rest does not bring back the old
    /// place: the cursor was on quit and now begins at resume, so a hurried Enter cannot land on
    /// quit.
    /// </summary>
    [Fact]
    public void AMenuThatComesBackAfterDrivingBeginsAtItsFirstAnswer()
    {
        var pause = ShowButtons("""
            <Node fill="0">
              <Button name="resume" at="0 300" size="600 200"><TouchArea fill="0"/></Button>
              <Button name="quit" size="600 100"><TouchArea fill="0"/></Button>
            </Node>
            """);
        // Ties the cursor's rest to the menu, so hiding the menu stands for driving.
        KeyCursor.Resting = () => !pause.Active;
        Assert.Equal("resume quit quit", Walk(Key.Down, Key.Down, Key.Down));
        pause.Active = false;
        Press(Key.Enter);
        pause.Active = true;
        GameLoop.AdvanceFor(0.2f);
        Press(Key.Enter);    // still of the same double press
        Assert.Equal(("resume", ""), (KeyCursor.Target?.Name, string.Join(" ", heard)));
        GameLoop.AdvanceFor(Pointers.DoubleClickSeconds);
        Press(Key.Enter);
        Assert.Equal("resume", string.Join(" ", heard));

        // What still steers leads nowhere.
        pause.Active = false;
        // Down is pressed while the menu is hidden and held for a second after it is back. A held
        // key from before must not step; it takes a release and a new press.
        Input.SendKey(Key.Down, down: true);
        GameLoop.Advance();
        pause.Active = true;
        GameLoop.AdvanceFor(1f);
        Assert.Equal("resume", KeyCursor.Target?.Name);
        Input.SendKey(Key.Down, down: false);
        GameLoop.Advance();
        Assert.Equal("quit", Walk(Key.Down));
    }

    /// <summary>
    /// As long as the cursor has chosen for itself, it moves from purse to next once that larger
    /// button can be used. After arrows have led it to help, it stays there.
    /// </summary>
    [Fact]
    public void ItGoesOnToALargerControlThatOpensLaterUnlessThePlayerLedIt()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="purse" at="200 400" size="200 60"><TouchArea fill="0"/></Button>
              <Button name="help" at="-200 400" size="100 60"><TouchArea fill="0"/></Button>
              <Button name="next" at="0 -400" size="600 120" interactable="false"><TouchArea fill="0"/></Button>
            </Node>
            """);
        var next = root.FindDescendant("next")!.Get<Button>()!;
        string AfterOpening(bool open)
        {
            next.Interactable = open;
            GameLoop.AdvanceFor(0.5f);
            return KeyCursor.Target?.Name;
        }
        Press(Key.Enter);
        // What turns grey keeps it: whoever presses on does not mean what lies beside.
        Assert.Equal(("purse", "next", "next"), (KeyCursor.Target?.Name, AfterOpening(true), AfterOpening(false)));
        // next is framed but grey, so this Enter is lost: it clicks neither next nor purse, where
        // the cursor was before.
        Press(Key.Enter);
        Assert.Equal(("purse", "next"), (string.Join(" ", heard), KeyCursor.Target?.Name));
        Assert.Equal(("purse help", "help"), (Walk(Key.Up, Key.Left), AfterOpening(true)));

        // An arrow that found nothing further is forgotten with the next tap.
        Assert.Equal("help", Walk(Key.Up));
        // The tap on help ends the claim of the arrow before it. When help then goes, the cursor
        // is free to choose next, the largest, though purse is nearer.
        Press(Key.Enter);
        root.FindDescendant("help")!.Active = false;
        Assert.Equal("next", AfterOpening(true));
    }

    /// <summary>
    /// The first arrow makes the cursor appear and finds purse, but it has not led from one control
    /// to another. So it does not count as the player's choice, and the larger next still takes
    /// over.
    /// </summary>
    [Fact]
    public void AnArrowThatComesBeforeTheScreenHoldsNothingBack()
    {
        var root = ShowButtons("""
            <Node fill="0">
              <Button name="purse" at="200 400" size="200 60"><TouchArea fill="0"/></Button>
              <Button name="next" at="0 -400" size="600 120" active="false"><TouchArea fill="0"/></Button>
            </Node>
            """);
        Assert.Equal("purse", Walk(Key.Left));
        root.FindDescendant("next")!.Active = true;
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal("next", KeyCursor.Target?.Name);
    }

    /// <summary>
    /// Shows a list in a viewport of 600 by 400 whose lower edge is at y 0, with another control
    /// beyond it. The rows hang from the top of the content, so a row at y -300 has its centre 300
    /// below that edge; a height above 400 makes the list scroll.
    /// </summary>
    void ShowList(int height, string rows, string beyond) => ShowButtons($"""
        <Node fill="0">
          <ScrollView at="0 200" size="600 400" content="#rows" movement="Clamped">
            <TouchArea fill="0"/>
            <RectClip/>
            <Node id="rows" anchor="0.5 1" pivot="0.5 1" size="600 {height}">{rows}</Node>
          </ScrollView>
          {beyond}
        </Node>
        """);

    /// <summary>
    /// Shows the markup and reports the clicks of its buttons to heard. Buttons that are inactive
    /// at first are included, so popups and pages opened later are heard too. It subscribes before
    /// the tests add handlers of their own, which therefore find the click already written.
    /// </summary>
    Node ShowButtons(string template)
    {
        var root = Show(template);
        foreach (var button in root.FindAllInChildren<Button>()) button.Clicked += () => heard.Add(button.Node.Name);
        return root;
    }

    /// <summary>
    /// Presses the arrows one after the other and joins the names framed after each. Join draws the
    /// items in order, so each name is read before the next press; a missing target leaves an empty
    /// place.
    /// </summary>
    static string Walk(params Key[] arrows) => string.Join(' ', arrows.Select(static arrow =>
    {
        Press(arrow);
        return KeyCursor.Target?.Name;
    }));

    /// <summary>
    /// Runs one frame with the key down and one with it up, so that the next press of the same key
    /// is a new one. No further time passes, which makes presses in a row hurried ones.
    /// </summary>
    static void Press(Key key)
    {
        Input.SendKey(key, down: true);
        GameLoop.Advance();
        Input.SendKey(key, down: false);
        GameLoop.Advance();
    }
}
