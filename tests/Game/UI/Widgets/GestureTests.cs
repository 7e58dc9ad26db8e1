/*
 * Sends fingers, wheel turns, taps and pastes to gesture surfaces, lists, buttons, chips and
 * fields, and compares the events or positions that result. Touch sends a single pointer action,
 * with an id for a second finger, while Tap and Drag make a whole gesture. Where a widget slides
 * or fades, the time between the taps decides what is being tested.
 */
using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class GestureTests : WidgetTest
{
    [Fact]
    public void TwoFingersPinchAndTheOneThatStaysOrbits()
    {
        var surface = Show("""<TouchArea fill="0"><With is="OrbitGestureSurface"/></TouchArea>""").Get<OrbitGestureSurface>();
        float pinched = 0f, orbited = 0f;
        surface.Pinched += change => pinched += change;
        surface.Orbited += move => orbited += move.X;

        Touch(PointerAction.Down, new Vector2(400, 900));
        Touch(PointerAction.Down, new Vector2(600, 900), id: 1);
        Touch(PointerAction.Move, new Vector2(300, 900));
        Touch(PointerAction.Up, new Vector2(300, 900));
        Touch(PointerAction.Move, new Vector2(650, 900), id: 1);
        Touch(PointerAction.Up, new Vector2(650, 900), id: 1);
        // The fingers start 200 apart and end 300 apart, which pinches by 100 and must not orbit.
        // After the first one lifts, the other goes from 600 to 650 and orbits by 50.
        Assert.Equal((100f, 50f, false), (pinched, orbited, surface.Touching));

        Wheel(surface.Node, 1);
        Assert.True(pinched > 100f);
    }

    [Fact]
    public void ATurntableThatIsHiddenMidDragEndsItOnce()
    {
        var surface = Show("""<TouchArea fill="0"><With is="TurntableDragSurface"/></TouchArea>""").Get<TurntableDragSurface>();
        int ends = 0;
        surface.DragEnded += () => ends++;

        Touch(PointerAction.Down, new Vector2(400, 900));
        Touch(PointerAction.Move, new Vector2(500, 900));
        surface.Enabled = false;
        Touch(PointerAction.Up, new Vector2(500, 900));

        // Switching the surface off and lifting the finger could each end the drag; together they
        // may report it once.
        Assert.Equal(1, ends);
    }

    [Fact]
    public void WhoeverTurnsAModelGoesOnWhenAnotherFingerHasTouchedIt()
    {
        var surface = Show("""<TouchArea fill="0"><With is="TurntableDragSurface"/></TouchArea>""").Get<TurntableDragSurface>();
        float turned = 0f;
        surface.Dragged += move => turned += move.X;

        Touch(PointerAction.Down, new Vector2(400, 900));
        Touch(PointerAction.Move, new Vector2(500, 900));
        Touch(PointerAction.Down, new Vector2(600, 900), id: 1);
        Touch(PointerAction.Move, new Vector2(700, 900), id: 1);
        Touch(PointerAction.Up, new Vector2(700, 900), id: 1);
        Touch(PointerAction.Move, new Vector2(550, 900));

        // The first finger turns by 100 and later by 50 more. The 100 units of the second finger
        // must not count, nor may its lifting end the first one's drag.
        Assert.Equal(150f, turned);
    }

    [Theory]
    [InlineData(-30, 100, false)]
    [InlineData(-100, 30, true)]
    public void AShelfKeepsSidewaysDragsAndHandsTheOthersToItsList(float x, float y, bool shelfMoves)
    {
        var list = Show("""
            <Use src="UI/Kit/List"><Set on="content">
              <Use src="UI/Kit/Shelf"><Set on="cues" nudgeWhenShown="false"/><Set on="content"><Image size="3000 200"/></Set></Use>
              <Image size="100 3000"/>
            </Set></Use>
            """).Get<ScrollView>();
        var shelf = list.Node.FindInChildren<ShelfScrollRect>();

        Drag(Middle(shelf.Node), new Vector2(x, y));

        // The longer direction decides: 30 across and 100 up moves the list, 100 across and 30 up
        // the shelf. The other one must stay where it is.
        Assert.Equal((shelfMoves, !shelfMoves), (shelf.Content.Position.X < -20, list.Content.Position.Y > 20));
    }

    [Fact]
    public void TheWheelScrollsAListFurtherWhileItIsDragged()
    {
        var list = Show("""<Use src="UI/Kit/List"><Set on="content"><Image size="100 3000"/></Set></Use>""").Get<ScrollView>();
        Vector2 from = Middle(list.Node);
        Touch(PointerAction.Down, from);
        Touch(PointerAction.Move, from + new Vector2(0, 20));
        Touch(PointerAction.Move, from + new Vector2(0, 100));
        Wheel(list.Node, -2);
        GameLoop.AdvanceFor(0.5f);
        float scrolled = list.Content.Position.Y;
        Touch(PointerAction.Move, from + new Vector2(0, 110));
        // The finger moves on from 100 to 110, so the content must go 10 further from where the
        // wheel left it, and not jump back to the finger's old measure.
        Assert.Equal(scrolled + 10f, list.Content.Position.Y, 0.5f);
    }

    [Fact]
    public void ASideButtonCannotBeTappedUntilItHasSlidInAndGoesOffWhenItHasLeft()
    {
        var slide = Show("""<Use src="UI/Kit/Slab" size="200 100"><With is="SideButtonSlide"/></Use>""").Get<SideButtonSlide>();
        int clicks = 0;
        slide.Node.Get<Button>().Clicked += () => clicks++;

        // This tap comes before the slide has had its time and must not click; the one 0.3 seconds
        // later is the single click expected.
        Tap(slide.Node);
        GameLoop.AdvanceFor(0.3f);
        Tap(slide.Node);
        slide.SetShown(false);
        GameLoop.AdvanceFor(0.3f);

        Assert.Equal((1, false, -280f), (clicks, slide.Node.Active, slide.Node.Rect().Position.X));
    }

    [Fact]
    public void ASideButtonSentAwayStaysAwayWhenItsScreenIsHiddenFirst()
    {
        var screen = Show("""<Image><Use src="UI/Kit/Slab"><With is="SideButtonSlide"/></Use></Image>""");
        var slide = screen.FindInChildren<SideButtonSlide>();
        GameLoop.AdvanceFor(0.3f);

        slide.SetShown(false);
        // No frame runs between sending the button away and hiding its screen, so the slide is cut
        // off at its start and must still count as done.
        screen.Active = false;
        screen.Active = true;

        Assert.False(slide.Node.Active);
    }

    [Fact]
    public void WhatFadesAwayTakesNoMoreTapsAndCanBeCalledBackOnTheWay()
    {
        var fade = Show("""<Use src="UI/Kit/Slab" size="200 100"><With is="ShownFade"/></Use>""").Get<ShownFade>();
        int clicks = 0;
        fade.Node.Get<Button>().Clicked += () => clicks++;
        GameLoop.AdvanceFor(0.3f);

        fade.SetShown(false);
        GameLoop.AdvanceFor(0.04f);
        Tap(fade.Node);
        // At 0.04 seconds the fade is still under way: the node is active, but the tap did not
        // click.
        Assert.Equal((0, true), (clicks, fade.Node.Active));

        fade.SetShown(true);
        // Waiting this long keeps the next tap from being taken for a double click with the one
        // before.
        GameLoop.AdvanceFor(Pointers.DoubleClickSeconds);
        Tap(fade.Node);
        Assert.Equal((1, 1f), (clicks, fade.Node.Get<OpacityGroup>().Alpha));

        fade.SetShown(false);
        GameLoop.AdvanceFor(0.3f);
        Assert.False(fade.Node.Active);
    }

    [Fact]
    public void ATipOpensOnATapAndClosesOnATapElsewhere()
    {
        var tip = Kit<InfoTip>("InfoTip");
        tip.SetText("Help");

        Tap(tip.Node);
        Assert.Equal((true, "Help"), (tip.Node.Find("bubble").Active, TextOf(tip, "bubbleLabel")));
        // A press without travel at the corner of the screen stands for the tap elsewhere.
        Drag(Vector2.One, Vector2.Zero, steps: 0);
        GameLoop.AdvanceFor(0.3f);
        Assert.False(tip.Node.Find("bubble").Active);
        tip.SetText("   ");
        Assert.False(tip.Node.Active);
    }

    [Fact]
    public void ChipsReportOneTapHoweverOftenTheyAreBoundAndAHiddenOneNone()
    {
        var (choice, corner) = (Kit<ChoiceChip>("ChoiceChip"), Kit<CornerChip>("CornerChip", """at="0 400" """));
        var told = new List<object>();
        for (int record = 0; record < 2; record++)
        {
            choice.Value = "day";
            choice.Bind(chip => told.Add(chip.Value));
            corner.Bind(record, "1", Color.Green, tapped => told.Add(tapped));
        }

        Tap(choice.Node);
        Tap(corner.Node);
        corner.Place(shown: false, dt: 0f);
        Tap(corner.Node);

        // Binding again replaces the earlier callback, so two rounds of Bind give one report for
        // each tap, and the corner chip hands over the record of the last round, 1. Once hidden it
        // adds nothing.
        Assert.Equal(["day", 1], told);
    }

    [Fact]
    public void APasteIsOneLineAndObeysTheFieldsRules()
    {
        var field = Kit<TextField>("Field", """characterLimit="6" """);
        field.Validate = (_, _, typed) => typed == '-' ? '\0' : char.ToUpperInvariant(typed);

        field.Paste("\u202a  ab-c\nsecond line");
        field.Paste("\u200e");
        field.Paste("defghi");

        // The first paste loses its direction mark, leading spaces, refused hyphen and second
        // line, which leaves ABC. The second has nothing visible and adds nothing. The third fills
        // the field up to 6 characters with DEF and drops the rest.
        Assert.Equal("ABCDEF", field.Value);
    }

    [Fact]
    public void PulsesFollowTheSettingAndSwitchingThemOnGivesASample()
    {
        var pulses = new List<int>();
        Haptics.Motor = (_, seconds) => pulses.Add(Maths.RoundToInt(seconds * 1000));
        Haptics.Heavy();    // the pad lies on the desk
        Input.SendButton(PadButton.South, down: true);

        Haptics.Light();
        Haptics.Enabled = false;
        Haptics.Heavy();
        Assert.Equal(0, Preferences.GetInt(Haptics.EnabledKey, 1));
        Haptics.Enabled = true;

        // The first Heavy gives no pulse, as no pad button has been pressed yet. Light then gives
        // 12 milliseconds, Heavy is silent while pulses are off, and the 22 comes from switching
        // them on again.
        Assert.Equal([12, 22], pulses);
    }
}
