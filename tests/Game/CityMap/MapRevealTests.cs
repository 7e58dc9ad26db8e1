/*
 * Follows the map through the moments after an event is won: the star lands, marks and locks fade,
 * new roads trace themselves in and the camera flies on. Before sets up the story at a step, and
 * ComeBackFromNextStep returns to the map with that step done. Most tests wait until BeatActive or
 * RevealPlaying is set, then record one value per frame and limit the difference between
 * neighbouring frames, which separates a fade from a jump. Others interrupt the show by a tap, a
 * key, a talk or a restart and check that its end state is still reached.
 */
using Vantor.App;
using Vantor.CityMap;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;

namespace Vantor.Tests.CityMap;

/// <summary>The player comes back with a star, and the map shows what that opens.</summary>
public sealed class MapRevealTests : MapTest
{
    [Fact]
    public void TheFirstStarLeadsToTheGarageAndNowhereElse()
    {
        MapVisit visit = Before(PrologueProgress.FirstRunMissionId).ComeBackFromNextStep();
        ScriptedPlayer player = visit.Player.Settle();
        // The old total is still shown on return; it becomes 1 when the star arrives.
        Assert.True(player.Sees("0"));
        player.WaitUntil(() => player.Texts.Contains("1"), "the star").Wait(1.5f);
        Assert.NotNull(visit.Presenter.FocusedLocationId);
        visit.Rest();
        Assert.True(MapPinClearBeat.PlayedThisSession && EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen));

        Vector3 focus = visit.Presenter.CameraRig.Focus;
        Swipe(visit, new Vector2(0.3f, 0f));
        player.Back();
        // Neither the swipe nor Back may move the camera by more than one unit while the garage is
        // the only way on.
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
        // Only rises are limited: a glow that had gone out and flashed up again would show as a
        // jump of 0.4 or more. The check above makes sure that it was lit in the first place.
        Assert.True(alphas.Zip(alphas.Skip(1), static (before, now) => now - before).Max() < 0.4f, string.Join(' ', alphas));
    }

    /// <summary>
    /// The first case looks at the won pin itself, the second at another pin that the new star
    /// unlocks.
    /// </summary>
    [Theory]
    [InlineData("s1.cup.drift_qf", "s1.cup.drift_qf", "questMark")]
    [InlineData("s1.kit.race_yourself", PrologueProgress.VurovMissionId, "lockVeil")]
    public void WhatANewStarTakesOffAPinFades(string won, string id, string part)
    {
        MapVisit visit = Before(won).ComeBackFromNextStep();
        visit.Player.WaitUntil(() => visit.View.BeatActive, "the star");
        // The node is fetched while the star is still on its way, before the part has been taken
        // off.
        Node taken = visit.View.ShownPins.Single(pin => MapPins.IdOf(pin.Pin) == id).Label.Node.FindDescendant(part);
        List<float> alphas = [];
        for (int frame = 0; frame < 150; frame++, visit.Player.Frame()) alphas.Add(taken.IsActiveInTree ? OpacityGroup.AlphaOf(taken) : 0f);
        Assert.Equal((1f, 0f), (alphas[0], alphas[^1]));
        // With each drop below 0.2, going from 1 to 0 takes at least six frames.
        Assert.True(alphas.Zip(alphas.Skip(1), static (before, now) => before - now).Max() < 0.2f, string.Join(' ', alphas));
    }

    [Fact]
    public void TheRoadOfTheNextEventLightsUpAndFadesEvenly()
    {
        MapVisit visit = Before("s1.cup.drift_final").ComeBackFromNextStep();
        visit.Player.WaitUntil(() => visit.View.BeatActive, "the star");
        List<float> lights = [];
        // Runs for at least 270 frames and longer if the celebration does, so the last sample is
        // taken after the light had time to go out.
        for (int frame = 0; visit.View.BeatActive || frame < 270; frame++, visit.Player.Frame())
            lights.Add(Scenes.FindAll<MeshRenderer>().Where(static road => road.Enabled).Max(static road => road.Block.GetFloat("_Selected")));
        // The light has to reach full strength and end at zero; a road that stayed dark would
        // otherwise pass as even.
        Assert.Equal((1f, 0f), (lights.Max(), lights[^1]));
        Assert.All(lights.Zip(lights.Skip(1)), static pair => Assert.Equal(pair.First, pair.Second, 0.2f));
    }

    [Fact]
    public void ACardTakesOverTheLightOfTheRoadThatWasHinted()
    {
        MapVisit visit = Before("s1.kit.stage1_workshop_job").ComeBackFromNextStep();
        // The tap waits until the hint is lit and the reveal is over, so the card finds a road
        // whose light it can take over.
        visit.Player.WaitUntil(() => Road() != null && !visit.View.MapRevealPlaying, "the road's light").TapNow("s1.kit.derodu_drift_practice");
        List<float> lengths = [];
        for (int frame = 0; frame < 20; frame++, visit.Player.Frame())
        {
            // Road returns null when no road is lit above 0.6, and this line would then throw, so
            // every frame also tests that the light stays on.
            Vector4 span = Road().Block.GetVector("_SelectedSpan");
            lengths.Add(span.Y - span.X);
        }
        Assert.True(lengths[0] > 4f * lengths[^1]);
        // Equal to its own descending order means that the lit stretch never grows again on its
        // way to the new length.
        Assert.Equal(lengths.OrderDescending(), lengths);

        // It never goes out in between.
        static MeshRenderer Road() =>
            Scenes.FindAll<MeshRenderer>().FirstOrDefault(static road => road.Enabled && road.Block.GetFloat("_Selected") > 0.6f);
    }

    [Theory]
    [InlineData("s1.cup.drift_qf")]
    [InlineData(MapCareerEvents.Stage1CompleteId)]
    public void ANewRoadsLandWakesEvenlyAsItTracesItselfIn(string won)
    {
        MapVisit visit = Before(won).ComeBackFromNextStep();
        visit.Player.WaitUntil(() => VuviriCityMapPresenter.RevealPlaying, "a reveal");
        List<float> lights = [];
        for (; VuviriCityMapPresenter.RevealPlaying; visit.Player.Frame())
        {
            float light = 0f;
            // Bytes become 0 to 1, so the sum counts fully lit texels and a partly lit one adds
            // its share.
            foreach (byte texel in Shader.Globals.GetTexture("_VuviriLightMask").Pixels<byte>()) light += texel / 255f;
            lights.Add(light);
        }
        float gained = lights[^1] - lights[0];
        Assert.True(gained > 100f);
        // Each step is taken as a share of the whole gain. No frame may add more than a tenth, so
        // the land needs at least ten frames to wake, and a dip of up to one hundredth is
        // tolerated.
        Assert.All(lights.Zip(lights.Skip(1), (before, now) => (now - before) / gained), static step => Assert.InRange(step, -0.01f, 0.1f));
    }

    [Fact]
    public void AfterAPassHasOpenedNoNameStaysPaleAtThePicturesEdge()
    {
        MapVisit visit = Before(MapCareerEvents.Stage1CompleteId).ComeBackFromNextStep().Rest();
        // Rest has let the show finish, so a value between 0 and 1 would be a fade that got stuck.
        Assert.All(visit.View.Node.FindDescendant("trackLabelRoot").FindAllInChildren<Text>(), static name => Assert.True(name.Alpha is 0f or 1f));
    }

    [Fact]
    public void ANewStagesBannerFadesForWhoeverSkipsIt()
    {
        MapVisit visit = Before("s1.story.two_invitations").ComeBackFromNextStep();
        ScriptedPlayer player = visit.Player.WaitForText("HOMEWARD CLIMB").Wait(0.5f);
        var banner = visit.View.Node.FindDescendant("newStageBannerGroup").Get<OpacityGroup>();
        Assert.Equal(1f, banner.Alpha);
        // The list starts with the full alpha from before the tap, so a banner that dropped at
        // once would show as a large first step.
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
            // Taps on frames 0, 8, 16 and so on, high or low on the middle line of the screen, and
            // lets plain frames pass in between.
            if (frame % FramesPerTap == 0) player.TapAt((Vector2)Screen.Size * new Vector2(0.5f, 0.15f));
            else player.Frame();
            // Compared with the previous round, the focus may not travel farther than the camera's
            // size, so hurrying the show on must not make the picture leap.
            Assert.InRange(Vector3.Distance(before, camera.Focus), 0f, camera.Size);
            before = camera.Focus;
        }
        visit.Rest();
        LabelSlot next = visit.View.ShownPins.Single(shown => shown.Pin == MapPins.NextStoryPin).Label;
        // The next story pin has to end up in the middle fifth of the screen's width.
        Assert.InRange(next.Rect.ScreenRect.Center.X / Screen.Width, 0.4f, 0.6f);
    }

    [Fact]
    public void AGiftIsToldOnceTheStarHasLanded()
    {
        MapVisit visit = Before("s1.cup.drift_sf").Leave();
        // The gift is set while the map is closed, so it is already waiting when the player
        // returns with the star.
        ProfileBadges.SetServerCodes([2]);
        ScriptedPlayer player = visit.ComeBackFromNextStep().Player.WaitUntil(() => visit.View.BeatActive, "the star");
        // No popup may cover the celebration; the gift's text is awaited only after it has ended.
        for (; visit.View.BeatActive; player.Frame()) Assert.False(player.Popups.IsOpen);
        player.WaitForText("The Day One rims are yours");
    }

    [Fact]
    public void APinThatIsNewFadesInAndNeverFlashesUpWhereItDoesNotBelong()
    {
        MapVisit visit = Before("s1.sprint.race1").ComeBackFromNextStep();
        // Pins already on the map are noted first, so the alpha check below applies to newcomers
        // alone.
        HashSet<int> seen = [.. visit.View.ShownPins.Select(shown => shown.Pin)];
        int before = seen.Count;
        for (float waited = 0f; waited < 5f; waited += visit.Player.FrameSeconds)
        {
            visit.Player.Frame();
            foreach ((int pin, LabelSlot label) in visit.View.ShownPins)
            {
                // Add returns true the first time a pin is met, which limits the check to the
                // frame of its first appearance.
                if (seen.Add(pin)) Assert.InRange(label.Group.Alpha, 0f, 0.3f);
            }
        }
        // At least one pin must have been added, or the loop would have checked nothing.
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
        // Both are read half a second into the reveal, when all three regions still count as
        // unseen.
        var (stars, waiting) = (CareerStars.Total, Unseen());
        Assert.Equal(3, waiting.Count);
        switch (how)
        {
            case "tap": player.TapAt(new Vector2(Screen.Width / 2f, Screen.Height * 0.85f)).Wait(0.1f); break;
            case "leave": visit.Leave().Open(); break;
            case "quit": player.Restart("--screen VuviriCityMap"); break;
        }
        // A tap finishes the reveal and marks all regions as seen. Leaving or quitting must keep
        // all three, so that they are shown on return, and watching has not yet reached the end.
        Assert.Equal(how == "tap" ? [] : waiting, Unseen());
        visit.Rest();
        Assert.Empty(Unseen());
        Assert.True(waiting.All(MapCareerEvents.RegionOpen) && player.Sees($"{stars}"));
        visit.Leave().Open().Player.Wait(0.5f);
        // On another visit nothing plays again, as the regions were seen by the end of the last
        // one.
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
        // The cursor had a target before the event, so null here means that the reveal took it
        // away; it comes back once the map rests.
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
        // Three seconds pass during the talk, but the reveal's own clock may advance by no more
        // than 0.05, so it stands still until the talk is over.
        Assert.InRange(visit.Presenter.RevealSeconds, seconds, seconds + 0.05f);
        visit.Rest();
    }

    static List<string> Unseen()
    {
        List<string> regions = [];
        MapCareerEvents.UnseenOpenRegions(regions);
        return regions;
    }
}
