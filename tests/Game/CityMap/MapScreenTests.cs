using Vantor.App;
using Vantor.CityMap;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.Tests.CityMap;

public sealed class MapScreenTests : SceneTest
{
    const string Sprint = "s1.sprint.race2";

    static MapVisit Before(string step) => new MapVisit(new Arguments()).Before(step).Rest();

    [Fact]
    public void AllThroughTheSeasonTheNextEventIsInSightAndNoPinHidesAnother()
    {
        var visit = new MapVisit(new Arguments());
        foreach (string step in SeasonWalk.Steps().Skip(1).Select(step => step.Name))
        {
            ScriptedPlayer player = visit.Before(step).Rest().Player.CheckScreen();
            AssertPinsApart(visit, step);
            if (EarlyCareerReceipts.GarageHandoffRequired) Assert.True(player.Sees("the garage"), step);
            if (EarlyCareerReceipts.GarageHandoffRequired || MapPins.NextStoryPin < 0) continue;

            player.Tap(MapPins.IdOf(MapPins.NextStoryPin));
            visit.Rest().Player.CheckScreen();
            AssertPinsApart(visit, step);
            Rect card = visit.View.Node.FindInChildren<MapEventCard>().Node.Rect().ScreenRect;
            Assert.DoesNotContain(visit.View.ShownPins, pin => pin.Label.Rect.ScreenRect.Overlaps(card));
            Assert.Contains(visit.View.ShownPins, pin => pin.Pin == MapPins.NextStoryPin && pin.Label.NextGlow.Node.Active);
            Assert.All(visit.View.ShownPins, pin => Assert.Equal(pin.Pin == MapPins.NextStoryPin ? 1f : 0.5f, pin.Label.Group.Alpha, 0.01f));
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
        Swipe(visit, new Vector2(-0.1f, 0.05f));
        Assert.True(Vector3.Distance(focus, visit.Presenter.CameraRig.Focus) > 50f);
        visit.Player.Tap(id).Wait(0.5f).Tap("START");
        new Newcomer(visit.Player).CarryOnTo(MenuNavigator.RacingHud);
        Assert.Equal(id, StoryRaceContext.Active.MapEventId ?? StoryRaceContext.Active.MissionId);
    }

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
        for (int i = 0; i < 30; i++, player.Frame()) Assert.True(!frame.Node.Active || frame.ScreenRect.Min.Y > 0f);
        Assert.True(frame.Node.Active);
    }

    [Fact]
    public void APassesNameFadesAsTheMapIsFlungPast()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        Text name = player.View<VuviriCityMapScreenView>().Node.FindDescendant("trackLabelRoot").FindAllInChildren<Text>().First(text => text.Alpha == 1f);
        player.Touch(PointerAction.Down, new Vector2(270f, 500f));
        List<float> alphas = [];
        for (int frame = 0; frame < 40; frame++)
        {
            alphas.Add(name.Node.IsActiveInTree ? name.Alpha : 0f);
            if (frame < 8) player.Touch(PointerAction.Move, new Vector2(270f + 25f * frame, 500f));
            else player.Touch(PointerAction.Up, new Vector2(470f, 500f));
        }
        Assert.Equal(0f, alphas[^1]);
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => before - now).Max() < 0.3f);
    }

    [Fact]
    public void TheLocksAtTheRoadsEndsShrinkAsAnotherPassIsChosen()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        Node[] locks = [.. player.View<VuviriCityMapScreenView>().Node.FindDescendant("markerGroup").Tree().Where(node => node.Name == "RoadLock")];
        player.TapNow("hotStoryRow").Frame();
        Assert.Contains(locks, static marker => marker is { Active: true, LocalScale.X: > 0.3f and < 1f });
    }

    [Fact]
    public void OnAFlightPinsComeIntoThePictureWithTheirMountainAndNotOnItsEdge()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f).TapNow("hotStoryRow");
        var map = player.View<VuviriCityMapScreenView>();
        List<float> sizes = [];
        for (int frame = 0; frame < 60; frame++, player.Frame())
            sizes.AddRange(map.ShownPins.Where(pin => MapPins.IdOf(pin.Pin) == map.SelectedId).Select(static pin => pin.Label.Node.LocalScale.X));
        Assert.NotEmpty(sizes);
        Assert.True(sizes.Min() > 0.95f * sizes.Max());
    }

    [Fact]
    public void PinsOnTheEdgeStayThereWhileAHandMovesTheMapQuickly()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid").Wait(0.5f);
        var map = player.View<VuviriCityMapScreenView>();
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
        var (size, largest) = (camera.Size, camera.MaxSize);
        visit.Leave().Open().Rest();
        Assert.Equal(camera.Size, size, 1f);
        Assert.Equal(camera.MaxSize, largest, 1f);
    }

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
            if (title.Text != before) Assert.Equal(0f, words.Alpha);
            before = title.Text;
        }
        Assert.NotEqual(first, before);
        Assert.Equal(1f, words.Alpha);
    }

    [Theory]
    [InlineData("nextButton")]
    [InlineData("garagePin")]
    public void AsOneCardFollowsAnotherTheMapsLightChangesEvenly(string way)
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("side.00001").Wait(1f);
        List<float> dims = [Dim()], glows = [Glow()];
        player.TapNow(way);
        for (int frame = 0; frame < 30; frame++, player.Frame())
        {
            dims.Add(Dim());
            glows.Add(Glow());
        }
        Assert.Equal(1f, glows[0]);
        Assert.True(glows.Min() < 0.1f);
        Assert.All(glows.Zip(glows.Skip(1)), static pair => Assert.Equal(pair.First, pair.Second, 0.4f));
        Assert.All(dims.Zip(dims.Skip(1)), static pair => Assert.Equal(pair.First, pair.Second, 0.1f));

        static float Dim() => Shader.Globals.GetVector("_VuviriDim").X;
    }

    [Fact]
    public void WithTheGaragesCardNoRoadIsLitAfterAnEventWasLookedAt()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("side.00001").Wait(1f);
        Assert.Equal(1f, Glow());
        player.Back().Wait(1f).Tap("garagePin").Wait(1f);
        Assert.Equal(0f, Glow());
    }

    [Fact]
    public void AJobLightsTheRoadThatItIsDrivenOver()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late").Wait(0.5f).Tap("hotStoryRow").Wait(0.7f);
        var map = player.View<VuviriCityMapScreenView>();
        int jobs = 0;
        foreach (int _ in Enumerable.Range(0, MapPins.EventCount).Where(MapPins.EventVisible))
        {
            player.Tap("nextButton").Wait(0.7f);
            SideWorkOffer offer = SideWork.Offer(map.SelectedId);
            if (!SideJobCourses.TryOneWayLeg(offer, out float start, out float length, out float _)) continue;
            var places = JobPlaces.Load(offer.trackId);
            IEnumerable<int> driven = Enumerable.Range(1, (int)length / 20 - 1).Select(step => Maths.Repeat(start + 20f * step, places.LoopLength))
                .Select(metre => Array.FindLastIndex(places.stageStarts, stageStart => stageStart <= metre));
            IEnumerable<string> lit = Scenes.FindAll<MeshRenderer>()
                .Where(static road => road.Enabled && road.Block.GetFloat("_Selected") == 1f).Select(static road => road.Node.Name);
            Assert.Equal(driven.Distinct().Order().Select(stage => $"Stage_{offer.trackId}_{offer.Track.Stages[stage].Id}"), lit.Order());
            jobs++;
        }
        Assert.True(jobs > 3);
    }

    static float Glow() =>
        Scenes.FindAll<MeshRenderer>().Where(static road => road.Enabled).Select(static road => road.Block.GetFloat("_Selection")).DefaultIfEmpty().Max();

    [Fact]
    public void APinsEmblemFadesAsThePhotoOfItsCarComes()
    {
        var player = ScriptedPlayer.Begin(new Arguments("--screen", "VuviriCityMap", "--save", "mid"));
        player.WaitUntil(() => player.CurrentScreen == MenuNavigator.VuviriCityMap, "the map");
        List<float> alphas = [];
        for (int frame = 0; frame < 120; frame++, player.Frame())
        {
            var job = player.View<VuviriCityMapScreenView>().ShownPins.FirstOrDefault(pin => pin.Label.Family == MapPinFamily.Job).Label;
            if (job?.Node.Children.ToArray().First(part => part.Name == "icon").Get<Image>() is { } emblem)
                alphas.Add(emblem.Enabled ? emblem.Alpha : 0f);
        }
        Assert.Equal((1f, 0f), (alphas[0], alphas[^1]));
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => before - now).Max() < 0.3f);
    }

    [Fact]
    public void WhoeverChangedToACarWithoutNitroIsLedFromItsLessonToTheParts()
    {
        MapVisit visit = Before(MapCareerEvents.NitroPracticeId);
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
            Vector2 place = visit.Player.Locate(target);
            visit.Player.TapAt(place).Wait(0.1f).TapAt(place).Wait(1f);
        }
    }

    [Fact]
    public void TheFirstEnterOpensTheGlowingPin()
    {
        ScriptedPlayer player = Before(PrologueProgress.FirstRunMissionId).Player.Press(Key.Enter).Wait(1f);
        Assert.True(player.Sees("SOLO RUN"));
        Assert.Equal("startButton", KeyCursor.Target?.Name);
    }

    [Fact]
    public void EnterOnAPinLeadsToStartAndBackToThePin()
    {
        ScriptedPlayer player = Before(Sprint).Player.Press(Key.Down).Wait(0.2f).Press(Key.Left).Wait(0.2f);
        Node pin = KeyCursor.Target;
        player.Press(Key.Enter).Wait(0.1f).Press(Key.Enter).Wait(1f);
        Assert.Equal(("startButton", false), (KeyCursor.Target?.Name, player.Navigator.IsBusy));
        player.Back().Wait(0.5f);
        Assert.Equal((pin.Name, null), (KeyCursor.Target?.Name, player.View<VuviriCityMapScreenView>().SelectedId));

        // The same from the story's row, though the frame had left that card for another pin before it closed.
        player.Press(Key.Enter).Wait(1f).Press(Key.Up).Press(Key.Escape).Wait(1f);
        player.Device = InputDevice.Keys;
        player.Tap("storyRow").Wait(1f);
        Assert.Equal("startButton", KeyCursor.Target?.Name);
        player.Back().Wait(0.5f);
        Assert.Equal("storyRow", KeyCursor.Target?.Parent.Name);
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
            opened.Add(visit.View.ShownPins.Single(pin => pin.Label.NextGlow.Node.Active).Pin);
        }
        Assert.Equal((pins, stage), (opened.Count, visit.Presenter.SelectedStage));
        player.Back().Wait(0.5f);
        Assert.False(player.Sees("START"));
        Assert.Equal(MenuNavigator.VuviriCityMap, player.CurrentScreen);
    }

    [Fact]
    public void OnceTheSeasonIsOverANoteTellsWhatIsLeftToDo()
    {
        var visit = new MapVisit(new Arguments("--notes"));
        ContextualTutorialService.MarkCompleted(ContextualTutorialService.AllIds.Except(["season_over"]));
        visit.Before("s1.final.kaito_battle").ComeBackFromNextStep().Player.WaitForText("COMPLETED");
        Assert.False(visit.Player.Sees("A NOTE FROM ZARUZA"));
        visit.Player.WaitForText("A NOTE FROM ZARUZA").CheckScreen().Wait(0.5f).TapAnywhere();
        Assert.False(visit.Leave().Open().Rest().Player.Sees("A NOTE FROM ZARUZA"));
    }

    [Fact]
    public void ATruckJobIsMeasuredThereAndBackAndHasNoGates()
    {
        MapVisit visit = Before(MapCareerEvents.CollectId);
        visit.Player.Tap(MapCareerEvents.CollectId);
        var course = PartsRunCourse.Load(PartsRunCourse.CollectPath);
        Assert.Equal(2f * MathF.Abs(course.Supplier.RawStation - course.Garage.RawStation), visit.Presenter.RouteMetres, 1f);
        Assert.False(visit.Presenter.RaceGatesValid);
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

        sprint.hotEndsUtc = StoryClock.NowUnixSeconds;
        Assert.False(player.Wait(0.5f).Sees("x2"));
        Assert.True(player.CheckScreen().Sees("START"));
    }

    [Fact]
    public void VurovAsksForThreeStarsAndCannotBeStartedBefore()
    {
        ScriptedPlayer player = Before(MapCareerEvents.CollectId).Player.Tap(PrologueProgress.VurovMissionId).Wait(0.5f);
        Assert.True(player.Sees("1/3") && !player.Sees("START"));
    }

    [Fact]
    public void TheGaragesCardSaysWhenTheStoryKeepsItShut()
    {
        ScriptedPlayer player = Before(MapCareerEvents.CollectId).Player.Tap("garagePin").Wait(0.5f).CheckScreen();
        Assert.True(player.Sees("FINISH YOUR CURRENT MISSION FIRST.") && !player.Sees("ENTER GARAGE"));
        float BottomOf(string part) => player.View<VuviriCityMapScreenView>().Node.FindDescendant(part).Rect().ScreenRect.YMin;
        Assert.Equal(BottomOf("cardClip"), BottomOf("cardShade"), 0.5f);
        player.Press(Key.Enter).Wait(0.5f);
        Assert.Equal((false, MenuNavigator.VuviriCityMap), (player.Popups.IsOpen, player.CurrentScreen));
    }

    [Fact]
    public void InACarWithoutThePartsForItTheNextLessonIsNotReady()
    {
        MapVisit visit = Before(MapCareerEvents.NitroPracticeId);
        Assert.True(visit.Player.Sees("READY"));
        CarInventory.SetActive(CarInventory.AddCar("Akira", CarAcquisitionSource.Used).instanceId);
        Assert.True(visit.Leave().Open().Rest().Player.CheckScreen().Sees("0/5 PARTS"));
    }

    [Fact]
    public void TheFirstStarLeadsToTheGarageAndNowhereElse()
    {
        MapVisit visit = Before(PrologueProgress.FirstRunMissionId).ComeBackFromNextStep();
        ScriptedPlayer player = visit.Player.Settle();
        Assert.True(player.Sees("0"));
        player.WaitUntil(() => player.Texts.Contains("1"), "the star").Wait(1.5f);
        Assert.NotNull(visit.Presenter.FocusedLocationId);
        visit.Rest();
        Assert.True(MapPinClearBeat.PlayedThisSession && EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen));

        Vector3 focus = visit.Presenter.CameraRig.Focus;
        Swipe(visit, new Vector2(0.3f, 0f));
        player.Back();
        Assert.Equal(0f, Vector3.Distance(focus, visit.Presenter.CameraRig.Focus), 1f);
        player.Tap("garagePin").Wait(0.5f).CheckScreen().Tap("ENTER GARAGE").WaitFor(MenuNavigator.Garage);
    }

    [Fact]
    public void TheGlowOfAWonPinGoesOutOnce()
    {
        MapVisit visit = Before("s1.cup.drift_qf").ComeBackFromNextStep();
        visit.Player.WaitUntil(() => visit.View.BeatActive, "the star");
        Graphic glow = visit.View.ShownPins.Single(static pin => MapPins.IdOf(pin.Pin) == "s1.cup.drift_qf").Label.NextGlow;
        List<float> alphas = [];
        for (int frame = 0; frame < 75; frame++, visit.Player.Frame())
            alphas.Add(glow.Node.IsActiveInTree ? glow.Alpha * OpacityGroup.AlphaOf(glow.Node) : 0f);
        Assert.True(alphas.Max() > 0.9f);
        Assert.True(alphas.Zip(alphas.Skip(1), static (before, now) => now - before).Max() < 0.4f, string.Join(' ', alphas));
    }

    [Theory]
    [InlineData("s1.cup.drift_qf", "s1.cup.drift_qf", "questMark")]
    [InlineData("s1.kit.race_yourself", PrologueProgress.VurovMissionId, "lockVeil")]
    public void WhatANewStarTakesOffAPinFades(string won, string id, string part)
    {
        MapVisit visit = Before(won).ComeBackFromNextStep();
        visit.Player.WaitUntil(() => visit.View.BeatActive, "the star");
        Node taken = visit.View.ShownPins.Single(pin => MapPins.IdOf(pin.Pin) == id).Label.Node.FindDescendant(part);
        List<float> alphas = [];
        for (int frame = 0; frame < 150; frame++, visit.Player.Frame()) alphas.Add(taken.IsActiveInTree ? OpacityGroup.AlphaOf(taken) : 0f);
        Assert.Equal((1f, 0f), (alphas[0], alphas[^1]));
        Assert.True(alphas.Zip(alphas.Skip(1), static (before, now) => before - now).Max() < 0.2f, string.Join(' ', alphas));
    }

    [Fact]
    public void TheRoadOfTheNextEventLightsUpAndFadesEvenly()
    {
        MapVisit visit = Before("s1.cup.drift_final").ComeBackFromNextStep();
        visit.Player.WaitUntil(() => visit.View.BeatActive, "the star");
        List<float> lights = [];
        for (int frame = 0; visit.View.BeatActive || frame < 270; frame++, visit.Player.Frame())
            lights.Add(Scenes.FindAll<MeshRenderer>().Where(static road => road.Enabled).Max(static road => road.Block.GetFloat("_Selected")));
        Assert.Equal((1f, 0f), (lights.Max(), lights[^1]));
        Assert.All(lights.Zip(lights.Skip(1)), static pair => Assert.Equal(pair.First, pair.Second, 0.2f));
    }

    [Fact]
    public void ACardTakesOverTheLightOfTheRoadThatWasHinted()
    {
        MapVisit visit = Before("s1.kit.stage1_workshop_job").ComeBackFromNextStep();
        visit.Player.WaitUntil(() => Road() != null && !visit.View.MapRevealPlaying, "the road's light").TapNow("s1.kit.derodu_drift_practice");
        List<float> lengths = [];
        for (int frame = 0; frame < 20; frame++, visit.Player.Frame())
        {
            Vector4 span = Road().Block.GetVector("_SelectedSpan");
            lengths.Add(span.Y - span.X);
        }
        Assert.True(lengths[0] > 4f * lengths[^1]);
        Assert.Equal(lengths.OrderDescending(), lengths);

        // It never goes out in between.
        static MeshRenderer Road() =>
            Scenes.FindAll<MeshRenderer>().FirstOrDefault(static road => road.Enabled && road.Block.GetFloat("_Selected") > 0.6f);
    }

    [Fact]
    public void ANewStagesBannerFadesForWhoeverSkipsIt()
    {
        MapVisit visit = Before("s1.story.two_invitations").ComeBackFromNextStep();
        ScriptedPlayer player = visit.Player.WaitForText("HOMEWARD CLIMB").Wait(0.5f);
        var banner = visit.View.Node.FindDescendant("newStageBannerGroup").Get<OpacityGroup>();
        Assert.Equal(1f, banner.Alpha);
        List<float> alphas = [1f];
        for (player.TapAnywhere(); banner.Node.Active; player.Frame()) alphas.Add(banner.Alpha);
        Assert.True(alphas.Zip(alphas.Skip(1), (before, now) => before - now).Max() < 0.4f);
    }

    [Theory]
    [InlineData("s1.cup.drift_sf")]
    [InlineData("s1.story.two_invitations")]
    public void WhoeverTapsThroughTheCelebrationIsFlownToTheNextPinAllTheSame(string step)
    {
        const int FramesPerTap = 8;
        MapVisit visit = Before(step).ComeBackFromNextStep();
        ScriptedPlayer player = visit.Player.WaitUntil(() => visit.View.BeatActive, "the star");
        VuviriCityMapCamera camera = visit.Presenter.CameraRig;
        Vector3 before = camera.Focus;
        for (int frame = 0; visit.View.BeatActive; frame++)
        {
            if (frame % FramesPerTap == 0) player.TapAt((Vector2)Screen.Size * new Vector2(0.5f, 0.15f));
            else player.Frame();
            Assert.InRange(Vector3.Distance(before, camera.Focus), 0f, camera.Size);
            before = camera.Focus;
        }
        visit.Rest();
        LabelSlot next = visit.View.ShownPins.Single(shown => shown.Pin == MapPins.NextStoryPin).Label;
        Assert.InRange(next.Rect.ScreenRect.Center.X / Screen.Width, 0.4f, 0.6f);
    }

    [Fact]
    public void APinThatIsNewFadesInAndNeverFlashesUpWhereItDoesNotBelong()
    {
        MapVisit visit = Before("s1.sprint.race1").ComeBackFromNextStep();
        HashSet<int> seen = [.. visit.View.ShownPins.Select(shown => shown.Pin)];
        int before = seen.Count;
        for (float waited = 0f; waited < 5f; waited += visit.Player.FrameSeconds)
        {
            visit.Player.Frame();
            foreach ((int pin, LabelSlot label) in visit.View.ShownPins)
            {
                if (seen.Add(pin)) Assert.InRange(label.Group.Alpha, 0f, 0.3f);
            }
        }
        Assert.NotEqual(before, seen.Count);
    }

    [Theory]
    [InlineData("watch")]
    [InlineData("tap")]
    [InlineData("leave")]
    [InlineData("quit")]
    public void NothingIsLostOrRepeatedWhenARevealIsCutShort(string how)
    {
        MapVisit visit = Before(SideWork.TwoInvitationsId).ComeBackFromNextStep();
        ScriptedPlayer player = visit.Player.WaitUntil(() => VuviriCityMapPresenter.RevealPlaying, "a reveal").Wait(0.5f);
        var (stars, waiting) = (CareerStars.Total, Unseen());
        Assert.Equal(3, waiting.Count);
        switch (how)
        {
            case "tap": player.TapAt(new Vector2(Screen.Width / 2f, Screen.Height * 0.85f)).Wait(0.1f); break;
            case "leave": visit.Leave().Open(); break;
            case "quit": player.Restart("--screen VuviriCityMap"); break;
        }
        Assert.Equal(how == "tap" ? [] : waiting, Unseen());
        visit.Rest();
        Assert.Empty(Unseen());
        Assert.True(waiting.All(MapCareerEvents.RegionOpen) && player.Sees($"{stars}"));
        visit.Leave().Open().Player.Wait(0.5f);
        Assert.False(visit.View.BeatActive || VuviriCityMapPresenter.RevealPlaying);
    }

    /// <summary>Pins rush past below it.</summary>
    [Fact]
    public void WhileTheMapShowsWhatIsNewNoPinIsFramedAndEnterHurriesItOn()
    {
        MapVisit visit = Before(SideWork.TwoInvitationsId);
        visit.Player.Press(Key.Down);
        Assert.NotNull(KeyCursor.Target);
        ScriptedPlayer player = visit.ComeBackFromNextStep().Player.WaitUntil(() => visit.Presenter.RevealSeconds > 0.5f, "a road");
        Assert.Null(KeyCursor.Target);
        player.Press(Key.Enter).Wait(0.2f);
        Assert.False(visit.Presenter.IsRevealing);
        visit.Rest();
        Assert.NotNull(KeyCursor.Target);
    }

    [Fact]
    public void NoRoadTracesItselfInBehindATalk()
    {
        MapVisit visit = Before(SideWork.TwoInvitationsId).ComeBackFromNextStep();
        visit.Player.WaitUntil(() => VuviriCityMapPresenter.RevealPlaying, "a reveal").Wait(0.1f);
        float seconds = visit.Presenter.RevealSeconds;
        Assert.True(DialoguePlayer.Play("s1.kit.vurov.win"));
        visit.Player.Wait(3f);
        Assert.InRange(visit.Presenter.RevealSeconds, seconds, seconds + 0.05f);
        visit.Rest();
    }

    [Theory]
    [InlineData(PrologueProgress.FirstRunMissionId)]
    [InlineData("end")]
    public void NoGestureTakesTheCameraOffTheMap(string step)
    {
        MapVisit visit = Before(step);
        VuviriCityMapCamera rig = visit.Presenter.CameraRig;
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
            if (i == 0) Assert.True(rig.Size < size);
            Swipe(visit, Vector2.FromAngle(i / 3 * 45f) * 3f);
            Assert.InRange(rig.Size, rig.MinSize - 1f, rig.MaxSize + 1f);
            Assert.True(visit.Presenter.AccessibleBounds.Grown(1400f).Contains(rig.Focus), $"{rig.Focus}");
        }
    }

    static List<string> Unseen()
    {
        List<string> regions = [];
        MapCareerEvents.UnseenOpenRegions(regions);
        return regions;
    }

    /// <summary>From a spot below the sky where no pin stands, by shares of the screen.</summary>
    static void Swipe(MapVisit visit, Vector2 by)
    {
        Vector2 size = new(Screen.Width, Screen.Height), from = size * new Vector2(0.5f, 0.9f);
        visit.Player.Touch(PointerAction.Down, from);
        for (int i = 1; i <= 8; i++) visit.Player.Touch(PointerAction.Move, from + by * size * i / 8f);
        visit.Player.Touch(PointerAction.Up, from + by * size);
        visit.Rest();
    }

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
