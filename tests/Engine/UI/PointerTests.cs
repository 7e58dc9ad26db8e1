/*
 * Sends taps, drags, wheel turns and mouse moves through the engine's input and checks which
 * handlers and buttons they reach, and in what order. A test shows a piece of markup, hangs probes
 * or click handlers on it, feeds in pointer input and compares what landed in one shared list.
 * xUnit makes a new instance for each test case, so that list starts empty. Time moves only with
 * GameLoop, so a test has to wait out the double-click time itself.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

public sealed class PointerTests : CanvasTest
{
    static readonly Vector2 Centre = new(540, 1080);

    readonly List<string> heard = [];

    /// <summary>
    /// A star marks an event that came while the pointer was dragging. A move of 12 stays below the
    /// drag threshold and clicks; 30 passes it. If the parent takes the drag, the pressed child
    /// gets its up as the drag begins, and no click. If one node takes both, it stays pressed: 30
    /// ends inside the area, whose edge is 100 from the centre, and clicks, while 400 ends outside.
    /// </summary>
    [Theory]
    [InlineData(false, 12, "down potential up click")]
    [InlineData(false, 30, "down potential begin* up* drag* end*")]
    [InlineData(true, 30, "down potential begin* drag* up* click* end*")]
    [InlineData(true, 400, "down potential begin* drag* up* end*")]
    public void ATouchComesInOrderAndIsMarkedWhileItDrags(bool onOneNode, float distance, string events)
    {
        var root = Show("""<Node fill="0"><TouchArea size="200 200"/></Node>""");
        root.Child(0).Add(new Pressable(heard));
        (onOneNode ? root.Child(0) : root).Add(new Draggable(heard));
        Drag(Centre, new Vector2(distance, 0), steps: 1);
        Assert.Equal(events, string.Join(' ', heard));
    }

    [Fact]
    public void ACancelledTouchLetsGoWithoutAClick()
    {
        Show("<TouchArea/>").Add(new Pressable(heard));
        Touch(PointerAction.Down, Centre);
        // The release is delivered in the next frame, hence the Advance before the list is read.
        Input.ReleaseAll();
        GameLoop.Advance();
        Assert.Equal(["down", "up"], heard);
    }

    [Fact]
    public void ADoubleClickIsMeantForWhatItBeganOn()
    {
        // Both buttons lie on the same spot, the later one on top. Its third click hides it, as
        // the count is then no longer below 3. Taps four and five would hit the uncovered button
        // but follow too soon and are swallowed.
        var root = Show("""<Node fill="0"><Button><TouchArea/></Button><Button><TouchArea/></Button></Node>""");
        var buttons = root.FindAllInChildren<Button>();
        buttons[0].Clicked += () => heard.Add("below");
        buttons[1].Clicked += () =>
        {
            heard.Add("above");
            buttons[1].Node.Active = heard.Count < 3;
        };
        for (int tap = 0; tap < 5; tap++) Tap(root);
        Assert.Equal(["above", "above", "above"], heard);
        GameLoop.AdvanceFor(Pointers.DoubleClickSeconds);
        Tap(root);
        Assert.Equal("below", heard[^1]);
    }

    [Theory, InlineData(0f), InlineData(2f)]
    public void ADoubleClickOnBareGroundTapsNothingThatComesUpThere(float tremble)
    {
        var root = Show("""<TouchArea fill="0"><Button active="false"><TouchArea/></Button></TouchArea>""");
        // Sets the drag threshold to 0, so that a tremble of 2 turns the first press into a drag,
        // while 0 leaves it a tap. The button must stay silent after either.
        root.Add(new Steered());
        var button = root.FindInChildren<Button>(Search.All);
        button.Clicked += () => heard.Add("click");
        Drag(Centre, new Vector2(tremble, 0f), steps: 1);
        button.Node.Active = true;
        Tap(root);
        Assert.Empty(heard);
        GameLoop.AdvanceFor(Pointers.DoubleClickSeconds);
        Tap(root);
        Assert.Single(heard);
    }

    [Fact]
    public void APressOnAListThatGlidesOnlyHaltsIt()
    {
        var root = Show("""
            <ScrollView size="1000 1000" content="#content">
              <UiRect id="content" size="1000 9000"><Button fill="0"><TouchArea fill="0"/></Button></UiRect>
            </ScrollView>
            """);
        root.FindInChildren<Button>()!.Clicked += () => heard.Add("click");
        // Letting go here leaves the list gliding. The first tap is spent on stopping it, and the
        // second finds it at rest and clicks.
        Drag(Centre, new Vector2(0f, 300f));
        Tap(root);
        Assert.Empty(heard);
        Assert.Equal(Vector2.Zero, root.Get<ScrollView>()!.Velocity);
        Tap(root);
        Assert.Single(heard);
    }

    [Fact]
    public void AListRunsEvenlyWhileTheWheelIsTurned()
    {
        var root = Show("""
            <ScrollView size="1000 1000" content="#content">
              <TouchArea fill="0"/>
              <UiRect id="content" anchor="0.5 1" pivot="0.5 1" size="1000 9000"/>
            </ScrollView>
            """);
        UiRect content = root.Get<ScrollView>()!.Content;
        List<float> steps = [];
        for (int frame = 0; frame < 45; frame++)
        {
            if (frame % 3 == 0) Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, Centre, -Vector2.UnitY));
            float before = content.Position.Y;
            GameLoop.Advance();
            steps.Add(content.Position.Y - before);
        }
        // The first 15 frames are left out while the list gets up to speed. If it moved only in
        // the frames with a wheel event, the smallest step and with it the upper limit would be 0,
        // and the test would fail.
        Assert.InRange(steps[15..].Max(), 1f, 1.5f * steps[15..].Min());
    }

    [Fact]
    public void AMouseThatRestsLightsWhatIsUnderItNow()
    {
        var root = Show("""<Node fill="0"><Button><TouchArea/></Button></Node>""");
        var button = root.FindInChildren<Button>();
        Touch(PointerAction.Move, Centre, Input.MouseId);
        // The calls inside one interpolated string run from left to right, so each starts from the
        // state that the one before it left.
        string Lit(Action change)
        {
            change();
            GameLoop.AdvanceFor(0.2f);
            return button.IsHovered ? "lit" : "dark";
        }
        Assert.Equal("dark lit", $"{Lit(() => root.Active = false)} {Lit(() => root.Active = true)}");
        Assert.Equal("lit", Lit(() =>
        {
            root.Active = false;    // as a list does that is filled anew
            root.Active = true;
        }));
        Assert.Equal("dark lit", $"{Lit(() => KeyCursor.Wake())} {Lit(() => Touch(PointerAction.Move, Centre - new Vector2(30f), Input.MouseId))}");
        Assert.Equal("dark", Lit(() => button.Node.Rect().Position = new(500f, 0f)));
    }

    [Fact]
    public void APressBesideThePictureReachesOnlyWhatFillsIt()
    {
        var root = Show("""<Node fill="0"><Button name="talk" fill="0"><TouchArea fill="0"/></Button><Button at="-500 0" name="edge"><TouchArea/></Button></Node>""");
        foreach (Button button in root.FindAllInChildren<Button>()) button.Clicked += () => heard.Add(button.Node.Name);
        // The three points lie beside a screen that is 1080 wide. The third is level with "edge",
        // whose middle is at 540 - 500 = 40, and clicks neither button, hence two entries for
        // three presses.
        Drag(new Vector2(-300f, 200f), Vector2.Zero, steps: 0);
        Drag(new Vector2(1500f, 1080f), Vector2.Zero, steps: 0);
        Drag(new Vector2(-300f, 1080f), Vector2.Zero, steps: 0);
        Assert.Equal(["talk", "talk"], heard);
    }

    [Fact]
    public void EachFingerHasItsOwnControl()
    {
        var root = Show("""<Node fill="0"><Button at="-200 0"><TouchArea/></Button><Button at="200 0"><TouchArea/></Button></Node>""");
        var buttons = root.FindAllInChildren<Button>();
        buttons[0].Clicked += () => heard.Add("left");
        buttons[1].Clicked += () => heard.Add("right");
        Touch(PointerAction.Down, Middle(buttons[0].Node), id: 1);
        Touch(PointerAction.Down, Middle(buttons[1].Node), id: 2);
        Assert.All(buttons, button => Assert.True(button.IsPressed));
        // The fingers lift in reverse order, so the clicks must follow the releases and not the
        // presses.
        Touch(PointerAction.Up, Middle(buttons[1].Node), id: 2);
        Touch(PointerAction.Up, Middle(buttons[0].Node), id: 1);
        Assert.Equal(["right", "left"], heard);
    }

    /// <summary>
    /// The canvas with its own sorting order comes first, then the hits run backwards through the
    /// markup. An alpha of 0 does not stop a ray. "clipped" is back at the centre (300 - 300) but
    /// outside its clip, and "hidden" goes with its disabled outer canvas.
    /// </summary>
    [Fact]
    public void ARayFindsWhatIsTouchableTopmostFirst()
    {
        Show("""
            <Node fill="0">
              <Canvas ownSorting="true" sortingOrder="1"><TouchArea name="sorted above"/></Canvas>
              <Image name="control"><With is="Button"/></Image>
              <Image name="decoration"/>
              <OpacityGroup alpha="0"><Image name="faded out" touchable="true"/></OpacityGroup>
              <OpacityGroup blocksRaycasts="false">
                <TouchArea name="let through"/>
                <OpacityGroup ignoreParents="true"><TouchArea name="freed"/></OpacityGroup>
              </OpacityGroup>
              <RectClip at="300 0"><TouchArea name="clipped" at="-300 0"/></RectClip>
              <Canvas enabled="false"><Canvas ownSorting="true"><TouchArea name="hidden"/></Canvas></Canvas>
            </Node>
            """);
        var hits = new List<Graphic>();
        Canvases.Raycast(Centre, hits);
        Assert.Equal(["sorted above", "freed", "faded out", "control"], hits.Select(hit => hit.Node.Name));
    }

    [Fact]
    public void AWiredButtonCallsItsOwnCopyUnlessAGroupForbidsIt()
    {
        var original = Show("""
            <OpacityGroup id="panel"><With is="Vantor.Tests.UI.Counter"/><Button onClick="#panel.Count"><TouchArea/></Button></OpacityGroup>
            """);
        // The clone has to bind "#panel" to its own Counter. The first tap counts there and the
        // second is refused, which leaves 1 for the copy and 0 for the original.
        var copy = original.Clone(Canvas.Node);
        Tap(copy);
        copy.Get<OpacityGroup>()!.Interactable = false;
        Tap(copy);
        Assert.Equal((0, 1), (original.Get<Counter>()!.Calls, copy.Get<Counter>()!.Calls));
    }

    static string Mark(string name, PointerEvent pointer) => pointer.IsDragging ? name + "*" : name;

    sealed class Pressable(List<string> heard) : Component, IPressHandler, IClickHandler
    {
        public void OnPointerDown(PointerEvent pointer) => heard.Add(Mark("down", pointer));
        public void OnPointerUp(PointerEvent pointer) => heard.Add(Mark("up", pointer));
        public void OnClick(PointerEvent pointer) => heard.Add(Mark("click", pointer));
    }

    sealed class Draggable(List<string> heard) : Component, IDragHandler
    {
        public void OnPotentialDrag(PointerEvent pointer) => heard.Add(Mark("potential", pointer));
        public void OnDragBegin(PointerEvent pointer) => heard.Add(Mark("begin", pointer));
        public void OnDrag(PointerEvent pointer) => heard.Add(Mark("drag", pointer));
        public void OnDragEnd(PointerEvent pointer) => heard.Add(Mark("end", pointer));
    }

    /// <summary>As the bar under a driver's thumb, it takes the smallest move.</summary>
    sealed class Steered : Component, IDragHandler
    {
        /// <summary>
        /// Comes with the press, before any move, so the threshold already holds for the first one.
        /// </summary>
        public void OnPotentialDrag(PointerEvent pointer) => pointer.DragThreshold = 0f;
        public void OnDrag(PointerEvent pointer) { }
    }
}

/// <summary>
/// Markup names this type and its Count method by text, so renaming either breaks the wiring test
/// without a compiler error.
/// </summary>
public sealed class Counter : Component
{
    public int Calls { get; private set; }

    public void Count() => Calls++;
}
