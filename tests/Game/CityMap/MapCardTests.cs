/*
 * Plays the city map through scripted input and checks what its cards say, which roads they light
 * and where their buttons lead. A test starts from a late save booted by ScriptedPlayer, or from
 * Before, which returns a MapVisit holding the player, view and presenter at a given step of the
 * story. It then taps or presses keys, lets frames pass, and reads labels, the selected id, the
 * key cursor or the roads' shader values. Tests of a change in progress sample it frame by frame
 * instead of waiting for its end.
 */
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.Tests.CityMap;

public sealed class MapCardTests : MapTest
{
    [Theory]
    [InlineData("nextButton")]
    [InlineData("garagePin")]
    public void ACardsWordsFadeBeforeOthersTakeTheirPlace(string way)
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("side.00001").Wait(1f);
        Node card = player.View<VuviriCityMapScreenView>().Node.FindInChildren<MapEventCard>().Node;
        var (title, words) = (card.FindDescendant("trackText").Get<ArcadeText>(), card.FindInChildren<OpacityGroup>());
        string first = title.Text, before = first;
        player.TapNow(way);
        for (int frame = 0; frame < 30; frame++, player.Frame())
        {
            // The title is compared with the previous frame's, so this catches the very frame of
            // the swap, in which the group around the words must be fully transparent.
            if (title.Text != before) Assert.Equal(0f, words.Alpha);
            before = title.Text;
        }
        // Without this, a card that ignored the tap would pass, as its title would never differ
        // from the frame before.
        Assert.NotEqual(first, before);
        Assert.Equal(1f, words.Alpha);
    }

    [Theory]
    [InlineData("nextButton")]
    [InlineData("garagePin")]
    public void AsOneCardFollowsAnotherTheMapsLightChangesEvenly(string way)
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("side.00001").Wait(1f);
        // The first sample is taken before the tap, so a jump in the very first frame counts too.
        List<float> dims = [Dim()], glows = [Glow()];
        player.TapNow(way);
        for (int frame = 0; frame < 30; frame++, player.Frame())
        {
            dims.Add(Dim());
            glows.Add(Glow());
        }
        Assert.Equal(1f, glows[0]);
        // The glow has to start full and nearly go out; otherwise the step limits below would also
        // hold for a light that never changed.
        Assert.True(glows.Min() < 0.1f);
        // Zipping the list with itself shifted by one pairs each frame with the next, which limits
        // the change per frame to 0.4 here and 0.1 for the dimming.
        Assert.All(glows.Zip(glows.Skip(1)), static pair => Assert.Equal(pair.First, pair.Second, 0.4f));
        Assert.All(dims.Zip(dims.Skip(1)), static pair => Assert.Equal(pair.First, pair.Second, 0.1f));

        static float Dim() => Shader.Globals.GetVector("_VuviriDim").X;
    }

    [Fact]
    public void WithTheGaragesCardNoRoadIsLitAfterAnEventWasLookedAt()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("side.00001").Wait(1f);
        Assert.Equal(1f, Glow());
        // The event's card is closed before the garage's is opened, so a selection left over from
        // the event would show up as a glow.
        player.Back().Wait(1f).Tap("garagePin").Wait(1f);
        Assert.Equal(0f, Glow());
    }

    [Fact]
    public void AJobLightsTheRoadThatItIsDrivenOver()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("hotStoryRow").Wait(0.7f);
        var map = player.View<VuviriCityMapScreenView>();
        int jobs = 0;
        // There are as many rounds as visible pins, one step of the next button for each.
        foreach (int _ in Enumerable.Range(0, MapPins.EventCount).Where(MapPins.EventVisible))
        {
            player.Tap("nextButton").Wait(0.7f);
            SideWorkOffer offer = SideWork.Offer(map.SelectedId);
            // Jobs that are not a one-way leg have no single stretch to compare and are passed
            // over; the count at the end makes sure that enough were left.
            if (!SideJobCourses.TryOneWayLeg(offer, out float start, out float length, out float _)) continue;
            var places = JobPlaces.Load(offer.trackId);
            // Walks the leg in 20 m steps and leaves out both ends, so a stage that is merely
            // touched at its border does not count. A leg of 400 m gives 19 samples, from 20 to
            // 380 m. Repeat wraps a leg that runs past the end of the loop, and the last stage
            // start at or before a metre names its stage.
            IEnumerable<int> driven = Enumerable.Range(1, (int)length / 20 - 1).Select(step => Maths.Repeat(start + 20f * step, places.LoopLength))
                .Select(metre => Array.FindLastIndex(places.stageStarts, stageStart => stageStart <= metre));
            IEnumerable<string> lit = Scenes.FindAll<MeshRenderer>()
                .Where(static road => road.Enabled && road.Block.GetFloat("_Selected") == 1f).Select(static road => road.Node.Name);
            // Both sides are sorted because renderers are found in no promised order. Equality
            // means that no driven stage is dark and no other road is lit.
            Assert.Equal(driven.Distinct().Order().Select(stage => $"Stage_{offer.trackId}_{offer.Track.Stages[stage].Id}"), lit.Order());
            jobs++;
        }
        Assert.True(jobs > 3);
    }

    /// <summary>
    /// The strongest selection glow among the enabled roads. DefaultIfEmpty yields 0 when none is
    /// enabled, where Max alone would throw.
    /// </summary>
    static float Glow() =>
        Scenes.FindAll<MeshRenderer>().Where(static road => road.Enabled).Select(static road => road.Block.GetFloat("_Selection")).DefaultIfEmpty().Max();

    [Fact]
    public void WhoeverChangedToACarWithoutNitroIsLedFromItsLessonToTheParts()
    {
        MapVisit visit = Before(MapCareerEvents.NitroPracticeId);
        // The active car is swapped before the lesson's pin is tapped, so the card has to judge
        // the car of that moment. Its button then reads ENTER GARAGE instead of starting the
        // lesson.
        CarInventory.SetActive(CarInventory.AddCar("Pacifico", CarAcquisitionSource.Used).instanceId);
        visit.Player.Tap(MapCareerEvents.NitroPracticeId).Wait(0.5f).Tap("ENTER GARAGE").WaitForText("FULL SERVICE");
    }

    [Fact]
    public void ADoubleClickOnAPinOrOnEarnStarsOpensACardAndStartsNothing()
    {
        MapVisit visit = Before(PrologueProgress.FirstRunMissionId);
        DoubleClick(PrologueProgress.VurovMissionId);
        Assert.Equal(PrologueProgress.VurovMissionId, visit.View.SelectedId);
        DoubleClick("EARN STARS");
        Assert.Equal((PrologueProgress.FirstRunMissionId, false), (visit.View.SelectedId, visit.Player.Navigator.IsBusy));

        void DoubleClick(string target)
        {
            // The place is looked up once, so the second tap lands on the same spot even when a
            // card has opened over it.
            Vector2 place = visit.Player.Locate(target);
            visit.Player.TapAt(place).Wait(0.1f).TapAt(place).Wait(1f);
        }
    }

    [Fact]
    public void EnterOnAPinLeadsToStartAndBackToThePin()
    {
        ScriptedPlayer player = Before(Sprint).Player.Press(Key.Down).Wait(0.2f).Press(Key.Left).Wait(0.2f);
        Node pin = KeyCursor.Target;
        // The second Enter comes 0.1 seconds after the first, while the card is still new. It must
        // not start the event: the cursor ends on the start button with the navigator idle.
        player.Press(Key.Enter).Wait(0.1f).Press(Key.Enter).Wait(1f);
        Assert.Equal(("startButton", false), (KeyCursor.Target?.Name, player.Navigator.IsBusy));
        player.Back().Wait(0.5f);
        Assert.Equal((pin.Name, null), (KeyCursor.Target?.Name, player.View<VuviriCityMapScreenView>().SelectedId));

        // Whoever has leafed on comes back to the pin of the last card.
        player.Press(Key.Enter).Wait(1f).Press(Key.Right).Wait(0.2f).Press(Key.Enter).Wait(1f);
        string last = player.View<VuviriCityMapScreenView>().SelectedId;
        Assert.NotEqual(pin.Name, last);
        player.Back().Wait(0.5f);
        Assert.Equal(last, KeyCursor.Target?.Name);

        // The same from the story's row, though the frame had left that card for another pin before it closed.
        player.Press(Key.Enter).Wait(1f).Press(Key.Up).Press(Key.Escape).Wait(1f);
        player.Device = InputDevice.Keys;
        player.Tap("storyRow").Wait(1f);
        Assert.Equal("startButton", KeyCursor.Target?.Name);
        player.Back().Wait(0.5f);
        Assert.Contains("/storyRow/", KeyCursor.Target?.Path);
    }

    [Fact]
    public void TheKeysStepThroughEveryPinAndBackClosesTheCard()
    {
        MapVisit visit = Before(Sprint);
        ScriptedPlayer player = visit.Player.Tap("storyRow").Wait(0.5f);
        int pins = Enumerable.Range(0, MapPins.EventCount).Count(MapPins.EventVisible), stage = visit.Presenter.SelectedStage;
        HashSet<int> opened = [];
        for (int i = 0; i < pins; i++)
        {
            player.Tap("nextButton");
            visit.Rest().Player.CheckScreen();
            // Single throws unless exactly one pin has its glow on, so each step also proves that
            // the mark moved along with the card.
            opened.Add(visit.View.ShownPins.Single(pin => pin.Label.NextGlow.Node.Active).Pin);
        }
        // As many different pins as steps means that none was skipped or shown twice. The
        // presenter's selected stage must be the same as before the round.
        Assert.Equal((pins, stage), (opened.Count, visit.Presenter.SelectedStage));
        player.Back().Wait(0.5f);
        Assert.False(player.Sees("START"));
        Assert.Equal(MenuNavigator.VuviriCityMap, player.CurrentScreen);
    }

    [Fact]
    public void ATruckJobIsMeasuredThereAndBackAndHasNoGates()
    {
        MapVisit visit = Before(MapCareerEvents.CollectId);
        visit.Player.Tap(MapCareerEvents.CollectId);
        var course = PartsRunCourse.Load(PartsRunCourse.CollectPath);
        // The distance between the two stations is doubled for the way back, with a tolerance of
        // one metre.
        Assert.Equal(2f * MathF.Abs(course.Supplier.RawStation - course.Garage.RawStation), visit.Presenter.RouteMetres, 1f);
        Assert.False(visit.Presenter.RaceGatesValid);
    }

    [Fact]
    public void AMatchOverSeveralStagesIsAsLongAsItsStretches()
    {
        const string Final = "s1.cup.drift_final";
        MapVisit visit = Before(Final);
        visit.Player.Tap(Final);
        Assert.True(visit.Rest().Player.Sees("DRIFT BATTLE · 800 M"));
    }

    [Fact]
    public void AHotRaceForAStarAgainstAKnownRivalStillFitsItsCard()
    {
        MapVisit visit = Before("side work to 17");
        SideWorkOffer sprint = StorySave.Data.sideWork.offers.First(offer => offer.Kind == SideWorkKind.Sprint);
        (sprint.regular, sprint.hot, sprint.hotEndsUtc) = (3, true, StoryClock.NowUnixSeconds + 800);
        visit.Player.Tap(sprint.id);
        ScriptedPlayer player = visit.Rest().Player.CheckScreen();
        Assert.True(player.Sees("x2") && player.Sees("+1"));

        // The offer ends while its card is open, so the card must notice without being opened
        // again. The doubled reward goes, but the job can still be started.
        sprint.hotEndsUtc = StoryClock.NowUnixSeconds;
        Assert.False(player.Wait(0.5f).Sees("x2"));
        Assert.True(player.CheckScreen().Sees("START"));
    }

    [Fact]
    public void ABoosterThatRunsOutBehindAnOpenCardLeavesItsPromise()
    {
        MapVisit visit = Before(Sprint);
        visit.Player.Tap("storyRow").Wait(1f);
        string plain = Promise();
        StorySave.Data.boosters.silverExpiresAtUnixSeconds = BoosterClock.NowUnixSeconds + 60;
        // A booster with 60 seconds left must change the promised reward on the open card, and one
        // that expires now must bring back the very text read at first.
        Assert.NotEqual(plain, Promise());
        StorySave.Data.boosters.silverExpiresAtUnixSeconds = BoosterClock.NowUnixSeconds;
        Assert.Equal(plain, Promise());

        // Waits for the card to refresh, then picks the one text that starts with a plus and is
        // longer than three characters. A short one such as "+1" is left out, and a second long
        // one would make Single throw.
        string Promise() => visit.Player.Wait(0.2f).Texts.Single(static text => text.StartsWith('+') && text.Length > 3);
    }

    [Fact]
    public void VurovAsksForThreeStarsAndCannotBeStartedBefore()
    {
        ScriptedPlayer player = Before(MapCareerEvents.CollectId).Player.Tap(PrologueProgress.VurovMissionId).Wait(0.5f);
        // One star of three is not enough, so the card shows the count and offers no start.
        Assert.True(player.Sees("1/3") && !player.Sees("START"));
    }

    [Fact]
    public void TheGaragesCardSaysWhenTheStoryKeepsItShut()
    {
        ScriptedPlayer player = Before(MapCareerEvents.CollectId).Player.Tap("garagePin").Wait(0.5f).CheckScreen();
        Assert.True(player.Sees("FINISH YOUR CURRENT MISSION FIRST.") && !player.Sees("ENTER GARAGE"));
        float BottomOf(string part) => player.View<VuviriCityMapScreenView>().Node.FindDescendant(part).Rect().ScreenRect.YMin;
        // The shade must end where the clipped card ends, within half a unit, also for this card
        // without a button.
        Assert.Equal(BottomOf("cardClip"), BottomOf("cardShade"), 0.5f);
        // Enter has nothing to confirm here, so it may open neither a popup nor another screen.
        player.Press(Key.Enter).Wait(0.5f);
        Assert.Equal((false, MenuNavigator.VuviriCityMap), (player.Popups.IsOpen, player.CurrentScreen));
    }
}
