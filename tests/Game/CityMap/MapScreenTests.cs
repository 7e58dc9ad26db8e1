/*
 * Plays the city map screen through a scripted player and checks what the player gets to see:
 * where pins stand, how the camera answers to gestures, how things fade and which notes come up.
 * Tests about a settled map start from a MapVisit, mostly through the inherited Before, and call
 * Rest ahead of reading pins or camera. Tests about movement boot straight onto the map with the
 * "mid" save and sample an alpha, scale or position frame by frame, since a final state alone
 * can't tell a fade from a jump. Tests that reopen the map chain Leave and Open on the same visit,
 * so progress carries over.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;

namespace Vantor.Tests.CityMap;

public sealed class MapScreenTests : MapTest
{
    /// <summary>
    /// One visit is carried through the whole walk, so a step inherits whatever the one before it
    /// left behind. The first entry of SeasonWalk is skipped.
    /// </summary>
    [Fact]
    public void AllThroughTheSeasonTheNextEventIsInSightAndNoPinHidesAnother()
    {
        var visit = new MapVisit(new Arguments());
        foreach (string step in SeasonWalk.Steps().Skip(1).Select(step => step.Name))
        {
            ScriptedPlayer player = visit.Before(step).Rest().Player.CheckScreen();
            AssertPinsApart(visit, step);
            // While a handoff to the garage is due, the words "the garage" must be on the screen,
            // and the step ends there without a tap on a story pin. A negative NextStoryPin ends
            // it too, as there is no pin to tap.
            if (EarlyCareerReceipts.GarageHandoffRequired) Assert.True(player.Sees("the garage"), step);
            if (EarlyCareerReceipts.GarageHandoffRequired || MapPins.NextStoryPin < 0) continue;

            player.Tap(MapPins.IdOf(MapPins.NextStoryPin));
            visit.Rest().Player.CheckScreen();
            AssertPinsApart(visit, step);
            // Read only after Rest, so that card and labels are measured where they come to stand.
            // The chosen pin's own label is held to this as well: the card may cover none.
            Rect card = visit.View.Node.FindInChildren<MapEventCard>().Node.Rect().ScreenRect;
            Assert.DoesNotContain(visit.View.ShownPins, pin => pin.Label.Rect.ScreenRect.Overlaps(card));
            Assert.Contains(visit.View.ShownPins, pin => pin.Pin == MapPins.NextStoryPin && pin.Label.NextGlow.Node.Active);
            // Choosing a pin dims the others to half, with 0.01 of slack, and leaves the chosen
            // one at full alpha.
            Assert.All(visit.View.ShownPins, pin => Assert.Equal(pin.Pin == MapPins.NextStoryPin ? 1f : 0.5f, pin.Label.Group.Alpha, 0.01f));
            // Closes the card, because the next step goes on with the same visit.
            player.Back();
        }
    }

    [Theory]
    [InlineData(Sprint)]
    [InlineData(PrologueProgress.FirstRunMissionId)]
    public void ThePlayerPansToAPinAndStartsItsRace(string id)
    {
        MapVisit visit = Before(id);
        Vector3 focus = visit.Presenter.CameraRig.Focus;
        // Goes from (0.5, 0.9) to (0.4, 0.95) in shares of the screen. The tap below then has to
        // find the pin where the pan has taken it.
        Swipe(visit, new Vector2(-0.1f, 0.05f));
        Assert.True(Vector3.Distance(focus, visit.Presenter.CameraRig.Focus) > 50f);
        visit.Player.Tap(id).Wait(0.5f).Tap("START");
        new Newcomer(visit.Player).CarryOnTo(MenuNavigator.RacingHud);
        // The two cases start different kinds of race. MissionId is consulted only when MapEventId
        // is null, which lets one assertion serve both.
        Assert.Equal(id, StoryRaceContext.Active.MapEventId ?? StoryRaceContext.Active.MissionId);
    }

    /// <summary>
    /// Drag and wheel both begin on the pin itself. They must reach the map beneath, and neither
    /// may count as a tap, which is why SelectedId has to be null at the end.
    /// </summary>
    [Fact]
    public void AHandOnAPinMovesTheMapToo()
    {
        MapVisit visit = Before(Sprint);
        VuviriCityMapCamera camera = visit.Presenter.CameraRig;
        (Vector3 focus, float size) = (camera.Focus, camera.Size);
        visit.Player.Drag(Sprint, new Vector2(-150f, 60f));
        visit.Rest();
        Assert.True(Vector3.Distance(focus, camera.Focus) > 50f);
        visit.Player.Scroll(Sprint, 1f);
        visit.Rest();
        Assert.True(camera.Size < size);
        Assert.Null(visit.View.SelectedId);
    }

    [Fact]
    public void TheArrowsFrameFadesWhereItWasUntilTheCardIsThere()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f).Press(Key.Down).Wait(0.3f);
        UiRect frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame").Rect();
        player.Press(Key.Enter);
        // In each of 30 frames the frame is either hidden or wholly beyond y = 0. A frame that
        // stayed hidden throughout would pass this loop, so the line after it demands that it is
        // back at the end.
        for (int i = 0; i < 30; i++, player.Frame()) Assert.True(!frame.Node.Active || frame.ScreenRect.Min.Y > 0f);
        Assert.True(frame.Node.Active);
    }

    [Fact]
    public void APassesNameFadesAsTheMapIsFlungPast()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        // Takes a name that is fully opaque at the start, so the fade below is measured from 1.
        Text name = player.View<VuviriCityMapScreenView>().Node.FindDescendant("trackLabelRoot").FindAllInChildren<Text>().First(text => text.Alpha == 1f);
        player.Touch(PointerAction.Down, new Vector2(270f, 500f));
        List<float> alphas = [];
        for (int frame = 0; frame < 40; frame++)
        {
            // A hidden name counts as 0. Switching it off at full alpha would thus show up as a
            // drop of 1 and fail the last check.
            alphas.Add(name.Node.IsActiveInTree ? name.Alpha : 0f);
            // Eight moves take the finger from x = 270 to 445 at 25 a frame, then it lifts at 470.
            // Nothing else in the loop advances the game, so it leans on Touch for that.
            if (frame < 8) player.Touch(PointerAction.Move, new Vector2(270f + 25f * frame, 500f));
            else player.Touch(PointerAction.Up, new Vector2(470f, 500f));
        }
        Assert.Equal(0f, alphas[^1]);
        // No single frame may take away 0.3 or more, so going from 1 to 0 needs at least four
        // frames.
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => before - now).Max() < 0.3f);
    }

    [Fact]
    public void ATapBesideACardClosesItWithTheSoundOfTheWayBack()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f).Tap(Sprint).Wait(1f);
        List<UICue> heard = [];
        // Subscribed only once the card is open, so the cues of opening it are not heard. The
        // handler comes off again before the assertions; the second heard.Add equals the first
        // because delegates compare by target and method.
        UIAudio.Played += heard.Add;
        player.TapAt((Vector2)Screen.Size * new Vector2(0.5f, 0.9f)).Wait(1f);
        UIAudio.Played -= heard.Add;
        Assert.Null(player.View<VuviriCityMapScreenView>().SelectedId);
        Assert.Equal([UICue.Back], heard);
    }

    [Fact]
    public void TheLocksAtTheRoadsEndsShrinkAsAnotherPassIsChosen()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        // Gathered before the tap, so the nodes watched are those that belonged to the pass shown
        // first.
        Node[] locks = [.. player.View<VuviriCityMapScreenView>().Node.FindDescendant("markerGroup").Tree().Where(node => node.Name == "RoadLock")];
        player.TapNow("hotStoryRow").Frame();
        // One frame after the tap some lock must be caught partway, still active and between 0.3
        // and 1 in scale. A lock that vanished at once would not match.
        Assert.Contains(locks, static marker => marker is { Active: true, LocalScale.X: > 0.3f and < 1f });
    }

    [Fact]
    public void TheHotOffersRowFadesAsItsTimeIsUp()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        Node row = player.View<VuviriCityMapScreenView>().Node.FindDescendant("hotStoryRow");
        // Makes the offer run out at once, instead of waiting for its real end.
        SideWork.HotOffer.hotEndsUtc = 0;
        List<float> alphas = [];
        for (int frame = 0; frame < 80; frame++, player.Frame()) alphas.Add(row.Active ? row.Get<OpacityGroup>().Alpha : 0f);
        // A value between 0.2 and 0.8 proves that the row passed through a fade, and the last
        // value that it is gone after 80 frames.
        Assert.Contains(alphas, static alpha => alpha is > 0.2f and < 0.8f);
        Assert.Equal(0f, alphas[^1]);
    }

    [Fact]
    public void OnAFlightPinsComeIntoThePictureWithTheirMountainAndNotOnItsEdge()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f).TapNow("hotStoryRow");
        var map = player.View<VuviriCityMapScreenView>();
        List<float> sizes = [];
        // Sizes are noted only in frames where the chosen pin is among those shown. From its first
        // appearance its scale may vary by less than 5 percent, so it can't grow into place.
        for (int frame = 0; frame < 60; frame++, player.Frame())
            sizes.AddRange(map.ShownPins.Where(pin => MapPins.IdOf(pin.Pin) == map.SelectedId).Select(static pin => pin.Label.Node.LocalScale.X));
        // Guards the next line: Min and Max throw on an empty list, and a pin that never appeared
        // would prove nothing.
        Assert.NotEmpty(sizes);
        Assert.True(sizes.Min() > 0.95f * sizes.Max());
    }

    [Fact]
    public void PinsOnTheEdgeStayThereWhileAHandMovesTheMapQuickly()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        var map = player.View<VuviriCityMapScreenView>();
        // The first drag shifts the map by 400 to bring pins to the edge, and the second then
        // waits for the finger to go down at x = 60. From there it moves 50 a step up to 460, with
        // full alpha demanded after each step.
        player.DragAt(new Vector2(500f, 800f), new Vector2(-400f, 0f)).Wait(1f).Touch(PointerAction.Down, new Vector2(60f, 800f));
        for (int step = 1; step <= 8; step++)
        {
            player.Touch(PointerAction.Move, new Vector2(60f + 50f * step, 800f));
            Assert.All(map.ShownPins, static pin => Assert.Equal(1f, pin.Label.Group.Alpha));
        }
    }

    [Fact]
    public void InAWindowOfAnotherShapeTheOpenMapLooksAsIfItWereOpenedAnew()
    {
        MapVisit visit = Before(Sprint);
        Screen.Size = new Int2(800, 800);
        visit.Rest();
        VuviriCityMapCamera camera = visit.Presenter.CameraRig;
        // Noted after the resize has settled, to be compared with the map once it has been left
        // and opened again at 800 by 800. Both may differ by 1 at most.
        var (size, largest) = (camera.Size, camera.MaxSize);
        visit.Leave().Open().Rest();
        Assert.Equal(camera.Size, size, 1f);
        Assert.Equal(camera.MaxSize, largest, 1f);
    }

    /// <summary>
    /// The garage is chosen before the window changes, and the camera's focus may then shift by no
    /// more than 1 unit.
    /// </summary>
    [Fact]
    public void TheGarageStaysInSightAboveItsCardAsTheWindowChangesItsShape()
    {
        MapVisit visit = Before("s1.sprint.race1");
        visit.Player.Tap("garagePin");
        Vector3 focus = visit.Rest().Presenter.CameraRig.Focus;
        Screen.Size = new Int2(800, 1080);
        Assert.InRange(Vector3.Distance(focus, visit.Rest().Presenter.CameraRig.Focus), 0f, 1f);
    }

    [Fact]
    public void APinsEmblemFadesAsThePhotoOfItsCarComes()
    {
        // Begin and WaitUntil are used here in place of a fixed wait, so that recording starts as
        // soon as the map is the current screen and the opaque emblem isn't missed.
        var player = ScriptedPlayer.Begin(new Arguments("--screen", "VuviriCityMap", "--save", "mid"));
        player.WaitUntil(() => player.CurrentScreen == MenuNavigator.VuviriCityMap, "the map");
        List<float> alphas = [];
        for (int frame = 0; frame < 120; frame++, player.Frame())
        {
            // Frames without a job pin add nothing, so alphas[0] is the emblem as first seen. A
            // disabled emblem counts as 0, which makes a sudden switch-off fail the limit of 0.3 a
            // frame below.
            var job = player.View<VuviriCityMapScreenView>().ShownPins.FirstOrDefault(pin => pin.Label.Family == MapPinFamily.Job).Label;
            if (job?.Node.Children.ToArray().First(part => part.Name == "icon").Get<Image>() is { } emblem)
                alphas.Add(emblem.Enabled ? emblem.Alpha : 0f);
        }
        Assert.Equal((1f, 0f), (alphas[0], alphas[^1]));
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => before - now).Max() < 0.3f);
    }

    /// <summary>
    /// Enter is pressed with no arrow key before it, so the pin has to be the one the cursor starts
    /// from. Afterwards the cursor must have moved on to the card's start button.
    /// </summary>
    [Fact]
    public void TheFirstEnterOpensTheGlowingPin()
    {
        ScriptedPlayer player = Before(PrologueProgress.FirstRunMissionId).Player.Press(Key.Enter).Wait(1f);
        Assert.True(player.Sees("SOLO RUN"));
        Assert.Equal("startButton", KeyCursor.Target?.Name);
    }

    [Fact]
    public void OnceTheSeasonIsOverANoteTellsWhatIsLeftToDo()
    {
        var visit = new MapVisit(new Arguments("--notes"));
        // With the other notes marked as done, "season_over" is the only one left that could
        // appear.
        ContextualTutorialService.MarkCompleted(ContextualTutorialService.AllIds.Except(["season_over"]));
        visit.Before("s1.final.kaito_battle").ComeBackFromNextStep().Player.WaitForText("COMPLETED");
        visit.Player.WaitUntil(() => !visit.View.BeatActive, "the star to land");
        string job = MapPins.IdOf(visit.View.ShownPins.First(pin => pin.Label.Family == MapPinFamily.Job).Pin);
        // Even 6 seconds are not enough to bring the note up over an open card. It comes once Back
        // has closed the card, and after being dismissed it stays away when the map is reopened.
        Assert.False(visit.Player.Tap(job).Wait(6f).Sees("A NOTE FROM ZARUZA"));
        visit.Player.Back().WaitForText("A NOTE FROM ZARUZA").CheckScreen().Wait(0.5f).TapAnywhere();
        Assert.False(visit.Leave().Open().Rest().Player.Sees("A NOTE FROM ZARUZA"));
    }

    [Fact]
    public void WhoeverLeavesDuringTheSeasonsBannerIsNotShownItAgain()
    {
        var visit = new MapVisit(new Arguments("--notes"));
        ContextualTutorialService.MarkCompleted(ContextualTutorialService.AllIds.Except(["season_over"]));
        // The word stands once in the row and once in the banner, so a count of 2 means that the
        // banner is up. After leaving and coming back the count must be 1, the row alone, while
        // the note still has to follow.
        visit.Before("s1.final.kaito_battle").ComeBackFromNextStep().Player.WaitUntil(() => Banners() == 2, "the banner above the row");
        visit.Player.WaitUntil(() => !visit.View.BeatActive, "the star to land");
        visit.Leave().Open().Player.Wait(2f);
        Assert.Equal(1, Banners());
        visit.Player.WaitForText("A NOTE FROM ZARUZA");

        int Banners() => visit.Player.Texts.Count(text => text == "COMPLETED");
    }

    [Fact]
    public void InACarWithoutThePartsForItTheNextLessonIsNotReady()
    {
        MapVisit visit = Before(MapCareerEvents.NitroPracticeId);
        Assert.True(visit.Player.Sees("READY"));
        // The active car is swapped while the map is open, so the map is left and opened again
        // before its text is read.
        CarInventory.SetActive(CarInventory.AddCar("Akira", CarAcquisitionSource.Used).instanceId);
        Assert.True(visit.Leave().Open().Rest().Player.CheckScreen().Sees("0/5 PARTS"));
    }

    /// <summary>
    /// Runs 24 rounds of zoom and swipe. Four rounds zoom in, the next four out, while the swipe
    /// turns by 45 degrees every third round, so eight directions are covered. In round 7, for
    /// example, the wheel zooms out and the angle is 7 / 3 * 45 = 90, the division being one of
    /// integers.
    /// </summary>
    [Theory]
    [InlineData(PrologueProgress.FirstRunMissionId)]
    [InlineData("end")]
    public void NoGestureTakesTheCameraOffTheMap(string step)
    {
        MapVisit visit = Before(step);
        VuviriCityMapCamera rig = visit.Presenter.CameraRig;
        // A fixed seed gives the same wheel positions on each run, so a failure can be repeated.
        var chance = new Xorshift(7);
        for (int i = 0; i < 24; i++)
        {
            float size = rig.Size, notches = i % 8 < 4 ? 1f : -1f;
            for (int turn = 0; turn < 6; turn++) visit.View.Node.FindInChildren<VuviriCityMapInput>().OnWheel(
                new PointerEvent
                {
                    Wheel = new Vector2(0f, notches),
                    Position = new Vector2(chance.Next01() * Screen.Width, Screen.Height)
                });
            visit.Player.Wait(0.3f);
            // Checked in the first round only, to show that the wheel events arrive. Later rounds
            // may start with the zoom already at its limit.
            if (i == 0) Assert.True(rig.Size < size);
            // Three screen lengths, far more than a hand could do, so the limits are really put to
            // the test.
            Swipe(visit, Vector2.FromAngle(i / 3 * 45f) * 3f);
            Assert.InRange(rig.Size, rig.MinSize - 1f, rig.MaxSize + 1f);
            Assert.True(visit.Presenter.AccessibleBounds.Grown(1400f).Contains(rig.Focus), $"{rig.Focus}");
        }
    }

    /// <summary>
    /// Compares each pair of pins once. Centres must be further apart than 0.39 of the two heights
    /// together: heads 100 high need more than 78, so they may overlap a little at the rim. Each
    /// centre must also lie in the safe area.
    /// </summary>
    static void AssertPinsApart(MapVisit visit, string step)
    {
        Rect[] heads = [.. visit.View.ShownPins.Select(pin => pin.Label.Rect.ScreenRect)];
        foreach (var (i, head) in heads.Index())
        {
            Assert.True(Screen.SafeArea.Contains(head.Center), $"{step}: a pin is off the screen");
            foreach (Rect other in heads.Skip(i + 1))
                Assert.True(
                    Vector2.Distance(head.Center, other.Center) > 0.39f * (head.Height + other.Height), $"{step}: {head} hides {other}");
        }
    }
}
