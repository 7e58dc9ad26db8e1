/*
 * Shows single kit controls on a canvas and works them with simulated pointer, wheel and keyboard
 * input, then checks positions, values and events. Time moves only as the game loop is advanced,
 * so glides and springs can be measured frame by frame. Heights grow upwards: content with a
 * larger Y has been scrolled further down its list. The list tests share one markup of ten slabs,
 * and the text field tests type through the Type helper.
 */
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

/// <summary>The kit's controls as a player uses them: through the window's pointer and keyboard input.</summary>
public sealed class KitTests : CanvasTest
{
    /// <summary>
    /// Ten slabs are more than the 500 units of height can show, so the list has something to
    /// scroll and its first and last rows are not in sight together.
    /// </summary>
    const string ListOfSlabs = """
        <Use src="UI/Kit/List" size="600 500">
          <Set on="content">
            <Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/>
            <Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/><Use src="UI/Kit/Slab"/>
          </Set>
        </Use>
        """;

    [Fact]
    public void ASlabSinksUnderAFingerAndClicksOnlyWhileItMayBeUsed()
    {
        var slab = Show("""<Use src="UI/Kit/Slab"/>""").Get<Slab>();
        int clicks = 0;
        slab.Node.Get<Button>().Clicked += () => clicks++;
        float restingHeight = Middle(slab.Label.Node).Y;

        Touch(PointerAction.Down, Middle(slab.Node));
        GameLoop.AdvanceFor(0.1f);
        // The label sinks 11 units with the slab while the finger is down.
        Assert.Equal(restingHeight - 11, Middle(slab.Label.Node).Y, 0.01f);
        Touch(PointerAction.Up, Middle(slab.Node));
        // The second tap comes after the button is switched off, so the count has to stay at the
        // one click from before.
        slab.Node.Get<Button>().Interactable = false;
        Tap(slab.Node);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void OneTabOfARowIsOnAndASwitchFlips()
    {
        var row = Show("""<RowLayout><Use src="UI/Kit/Tab" isOn="true"/><Use src="UI/Kit/Tab"/><Use src="UI/Kit/Switch"/></RowLayout>""");
        var toggles = row.FindAllInChildren<Toggle>();
        // Index 2 is the switch, which one tap turns on. Tapping tab 1 turns tab 0 off, and
        // tapping it again must leave it on, because a row cannot be without a chosen tab.
        foreach (int tapped in (int[])[2, 1, 1])
            Tap(toggles[tapped].Node);
        Assert.Equal([false, true, true], toggles.Select(toggle => toggle.IsOn));
    }

    [Fact]
    public void ASliderJumpsToAPressButNotWhenItsHandleIsTaken()
    {
        var slider = Show("""<Use src="UI/Kit/Slider" size="452 92" maximum="100" value="50" wholeNumbers="true"/>""").Get<Slider>();
        var told = new List<float>();
        slider.Changed += told.Add;
        var middle = Middle(slider.Node);
        // The handle travels 400 units for 100 values. Taken 20 units off its middle and moved by
        // 9, it goes from 50 to 52.25, rounded to 52; a jump to the press would have given 55
        // first.
        Drag(middle + new Vector2(20, 0), new Vector2(9, 0), steps: 1);
        // This press misses the handle, so the value jumps to 25 at once, and the drag far past
        // the end stops at 0.
        Drag(middle - new Vector2(100, 0), new Vector2(-900, 0), steps: 1);
        // Moves the handle without raising Changed, which is why 75 is missing from the list of
        // told values.
        slider.SetWithoutNotice(75);
        Assert.Equal([52f, 25f, 0f], told);
        AssertNear(middle + new Vector2(100, 0), Middle(slider.Node.FindDescendant("handle")));
    }

    [Fact]
    public void AListTakesTheDragAndItsRowsTheTaps()
    {
        var list = Show(ListOfSlabs).Get<ScrollView>();
        var clicked = new List<int>();
        foreach (var button in list.Node.FindAllInChildren<Button>())
            button.Clicked += () => clicked.Add(button.Node.SiblingIndex);

        Drag(Middle(list.Node), new Vector2(0, 100));
        // Taken at the release, so that the movement measured afterwards comes from the glide
        // alone.
        float released = list.Content.Position.Y;
        GameLoop.AdvanceFor(0.2f);
        Assert.True(list.Content.Position.Y > released + 20, "It glides on.");
        Assert.Empty(clicked);

        // Zero is the bottom end. Row 0 is then out of sight above, and a tap at its place must
        // not reach it, while row 9 answers.
        list.NormalizedPosition = Vector2.Zero;
        Tap(list.Content.Node.Child(0));
        Tap(list.Content.Node.Child(9));
        Assert.Equal([9], clicked);
    }

    /// <summary>
    /// The last two numbers bound the movement per frame as shares of a 60-unit step. In the second
    /// case the final move is only 6 units, yet the list must keep going at 54 to 60 a frame; after
    /// a rest of 0.12 seconds it may drift 3 at most.
    /// </summary>
    [Theory]
    [InlineData(0f, 1f, 0.9f, 1f)]
    [InlineData(0f, 0.1f, 0.9f, 1f)]
    [InlineData(0.12f, 0f, 0f, 0.05f)]
    public void AListFollowsAQuickFingerAndKeepsThePaceAtWhichItWasLetGo(float restSeconds, float lastShare, float slowest, float fastest)
    {
        const float Step = 60f;
        var list = Show(ListOfSlabs).Get<ScrollView>();
        Vector2 finger = Middle(list.Node) - new Vector2(0f, 200f);
        Touch(PointerAction.Down, finger);
        for (int i = 0; i < 5; i++) Touch(PointerAction.Move, finger += new Vector2(0f, Step));
        // The list follows the finger less the distance that it takes for a press to become a
        // drag.
        Assert.Equal(5 * Step - Pointers.DragThreshold, list.Content.Position.Y, 0.1f);
        GameLoop.AdvanceFor(restSeconds);

        // It is let go somewhere within a frame.
        Input.SendPointer(new PointerInput(0, PointerAction.Move, finger += new Vector2(0f, lastShare * Step)));
        for (int frame = 0; frame < 2; frame++)
        {
            float before = list.Content.Position.Y;
            if (frame == 0) Touch(PointerAction.Up, finger);
            else GameLoop.Advance();
            Assert.InRange(list.Content.Position.Y - before, slowest * Step, fastest * Step + 0.1f);
        }
    }

    [Fact]
    public void AListIsCaughtWhereItIsOnItsWayBackFromItsEnd()
    {
        var list = Show(ListOfSlabs).Get<ScrollView>();
        Vector2 middle = Middle(list.Node);
        Drag(middle, new Vector2(0f, -400f));
        // Pressing while the list springs back must hold it there. The move that follows only uses
        // up the drag threshold, so the content may not shift yet.
        Touch(PointerAction.Down, middle);
        float caught = list.Content.Position.Y;
        Touch(PointerAction.Move, middle - new Vector2(0f, Pointers.DragThreshold));
        Assert.True(caught < -20f);
        Assert.Equal(caught, list.Content.Position.Y, 0.1f);
    }

    [Theory]
    [InlineData(ScrollMovement.Elastic, -150)]
    [InlineData(ScrollMovement.Clamped, 0)]
    public void AListPulledPastItsTopComesBack(ScrollMovement movement, float stretched)
    {
        var list = Show(ListOfSlabs).Get<ScrollView>();
        list.Movement = movement;
        Drag(Middle(list.Node), new Vector2(0, -400));
        // The stretched value is negative, so the larger factor gives the lower bound: -150 allows
        // -180 to -120. For the clamped list both bounds are 0, and it may not leave its top at
        // all.
        Assert.InRange(list.Content.Position.Y, stretched * 1.2f, stretched * 0.8f);
        GameLoop.AdvanceFor(1.5f);
        Assert.Equal(1f, list.NormalizedPosition.Y, 0.001f);
    }

    [Fact]
    public void TheWheelAndTheBarScrollAsFarAsTheListGoes()
    {
        var list = Show(ListOfSlabs).Get<ScrollView>();
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, Middle(list.Node), new Vector2(0, -2)));
        GameLoop.Advance();
        // After one frame only part of the way is covered, which shows that the wheel scrolls
        // smoothly; half a second later the two notches have arrived in full.
        Assert.InRange(list.Content.Position.Y, 0.1f * list.WheelSensitivity, 0.8f * list.WheelSensitivity);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(2f * list.WheelSensitivity, list.Content.Position.Y, 0.01f);
        Drag(Middle(list.Node.FindDescendant("handle")), new Vector2(0, -900));
        Assert.Equal(0f, list.NormalizedPosition.Y, 0.001f);
    }

    [Fact]
    public void AFieldTakesTypingWhileItHasTheFocus()
    {
        var field = Show("""<Use src="UI/Kit/Field" characterLimit="6"/>""").Get<TextField>();
        // Returning the null character refuses a character; anything else is taken in the returned
        // form, here in capitals.
        field.Validate = (_, _, typed) => typed == '!' ? '\0' : char.ToUpperInvariant(typed);
        string submitted = null;
        field.Submitted += text => submitted = text;

        Type("early");
        Tap(field.Node);
        Assert.True(Input.WantsText);
        // The "!" is refused and the emoji takes two of the six places, so the field fills up as
        // MIX😀A. Left steps before the A, and the two Backspaces remove the whole emoji and the X,
        // leaving MIA with the caret before the A.
        Type("mi!x😀a and more", Key.Left, Key.Backspace, Key.Backspace);
        Type("<b>", Key.Enter);
        Type("late");
        // The label counts six characters, so the angle brackets are shown as typed and not read
        // as markup.
        Assert.Equal(("MI<B>A", "MI<B>A", 6), (submitted, field.Value, field.Label.CharacterCount));
        Assert.False(Input.WantsText || field.Placeholder.Enabled);
    }

    [Fact]
    public void WhatIsMarkedInAFieldGivesWayToWhatIsTyped()
    {
        var field = Show("""<Use src="UI/Kit/Field" characterLimit="6"/>""").Get<TextField>();
        field.Value = "Mika86";
        field.Focus();
        Input.SendKey(Key.LeftShift, down: true);
        // With Shift held, two steps left from the end mark "86". The field is full at six
        // characters, so "95" fits only because the marked text goes first.
        Type("", Key.Left, Key.Left);
        Input.SendKey(Key.LeftShift, down: false);
        Type("95");
        Assert.Equal("Mika95", field.Value);

        Input.SendKey(Key.LeftControl, down: true);
        Type("", Key.A);
        Input.SendKey(Key.LeftControl, down: false);
        // After Control and A, "Ren" replaces everything; Left and Delete then remove the "n".
        Type("Ren", Key.Left, Key.Delete);
        Assert.Equal("Re", field.Value);

        // Two taps in a row mark the text, so typing replaces it.
        Tap(field.Node);
        Tap(field.Node);
        Type("Tuva");
        Assert.Equal("Tuva", field.Value);
    }

    [Fact]
    public void ALongLineSlidesToKeepTheCaretInSightUntilATapElsewhere()
    {
        var field = Show("""<Use src="UI/Kit/Field" size="300 104" characterLimit="0"/>""").Get<TextField>();
        field.Focus();
        Type("far more than this field has room for");
        Assert.True(field.Node.Rect().Contains(Middle(field.Node.FindDescendant("Caret"))));
        // A drag of no length is a press and release near the screen's corner, outside the field.
        // It takes the focus away, and the text slides back to its start.
        Drag(Vector2.One, Vector2.Zero);
        Assert.False(field.IsFocused);
        Assert.Equal(0f, field.Label.Rect.Position.X, 0.01f);
    }

    /// <summary>
    /// Sends the text before the keys, then runs one frame. Keys are only pressed and never
    /// released here, so callers hold and let go of Shift or Control themselves.
    /// </summary>
    static void Type(string text, params Key[] keys)
    {
        Input.SendText(text);
        foreach (var key in keys)
            Input.SendKey(key, down: true);
        GameLoop.Advance();
    }
}
