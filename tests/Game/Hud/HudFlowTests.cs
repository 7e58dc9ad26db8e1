using Vantor.Data;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.Tools;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Samples;

namespace Vantor.Tests;

/// <summary>The HUD between the menus.</summary>
public sealed class HudFlowTests : SceneTest
{
    [Fact]
    public void SideWorkIsPausedRestartedAndGivenUpWithoutPayOrLoss()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save late");
        SideWork.Refresh();
        RaceConfig job = SideWork.Data.offers.Select(offer => SideWork.BuildConfig(SideWork.Definition(offer.id)))
            .First(race => race is { IsSideWork: true, IsDriftBattle: false, IsWorkshopJob: false });
        SelectionState.SelectedTrack = job.Track;
        StoryRaceContext.Begin(job);
        Start(player, RunKind.MapEvent).Drive(seconds: 2f).Tap("sidePauseButton").CheckScreen();
        float progress = FinishLineTrigger.Instance.RaceProgress;
        player.Wait(1f);
        Assert.Equal((progress, true), (FinishLineTrigger.Instance.RaceProgress, AudioListener.Paused));

        player.Tap("RESUME").Wait(0.5f).Press(Key.Escape);
        Assert.True(FinishLineTrigger.Instance.RaceProgress > progress);
        player.Tap("RESTART").Drive(seconds: 1f);
        Assert.NotSame(job, StoryRaceContext.Active);
        Assert.InRange(FinishLineTrigger.Instance.RunElapsed, 0.5f, 1.5f);

        job = StoryRaceContext.Active;
        player.Tap("sidePauseButton").Tap("QUIT").WaitFor<SampleScreenView>().CheckScreen();
        Assert.Equal((1f, false, false), (Time.Scale, AudioListener.Paused, SideWork.AttemptOpen(job)));
        Assert.Equal((null, 0), (RacingHudScreenView.Current, SideWork.Rebuild(job).AssistTier));
    }

    [Theory]
    [InlineData(RaceEndCause.FinishLine, true), InlineData(RaceEndCause.DamageBudgetSpent, false)]
    public void AnOrdinaryRaceHasNoPauseAndOnlyItsFinishSetsABest(RaceEndCause end, bool kept)
    {
        ScriptedPlayer player = Start(ScriptedPlayer.Boot("--screen Sample --save mid"), RunKind.Custom);
        player.Drive(seconds: 1f).Press(Key.Escape);
        Assert.False(player.View<RacingHudScreenView>().IsPaused);
        FinishLineTrigger.Instance.FinishEarly(end);
        Assert.Equal(kept, LocalRecords.FinishBest(GhostRecorder.CurrentTrackKey()) > 0f);
    }

    [Fact]
    public void TheCommandLineDrivesUnderTheHudOnADebugTicket()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen RacingHud --drive akebi-s2 --car TR86").Drive(seconds: 1f);
        Assert.Equal((RunKind.Debug, MenuNavigator.RacingHud), (player.Navigator.ActiveTicket.Kind, player.CurrentScreen));
        Assert.True(GameManager.Instance.PlayerCar is { AppliedDefinitionId: "TR86", HasNitro: true });
    }

    static ScriptedPlayer Start(ScriptedPlayer player, RunKind kind)
    {
        GameManager.Instance.introCinematicEnabled = false;
        Assert.True(player.Navigator.StartRace(RunTicket.ToOrigin(kind)));
        return player;
    }
}
