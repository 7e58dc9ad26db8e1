using Vantor.App;
using Vantor.Story;
using Vantor.Story.Dialogue;

namespace Vantor.Tests.Story;

public sealed class CareerInTheMenusTests : SceneTest
{
    [Fact]
    public void TheWelcomeComesOnceHoweverItIsClosed()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save new");
        int continued = 0;
        EarlyAccessWelcome.ShowOnceThen(() => continued++);
        player.Wait(1).CheckScreen();
        Assert.Equal(0, continued);
        player.Back();
        EarlyAccessWelcome.ShowOnceThen(() => continued++);
        Assert.Equal(2, continued);

        EarlyAccessWelcome.Show();
        player.Wait(1).Tap("OK");
    }

    [Fact]
    public void SideWorkNoticesThatThePlayerIsThere()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        player.Wait(1.5f);
        Assert.True(SideWork.Data.lastSeenUtc > 0);
    }

    [Fact]
    public void WhatIsSaidBeforeARaceIsSaidBeforeTheFirstTryOnly()
    {
        const string Proof = "s1.sprint.race2", Last = "s1.final.kaito_battle";
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save mid");
        Assert.True(MapCareerEvents.Launch(Proof) && DialoguePlayer.IsPlaying && StoryRaceContext.Active == null);
        Assert.NotNull(RaceOf(Last).PreRaceCutscene);
        DialoguePlayer.Abort();
        player.Wait(1f);

        foreach (string id in new[] { Proof, Last }) MapCareerEvents.BeginAttempt(RaceOf(id), null);
        Assert.True(MapCareerEvents.Launch(Proof) && !DialoguePlayer.IsPlaying && StoryRaceContext.Active != null);
        Assert.Null(RaceOf(Last).PreRaceCutscene);

        static RaceConfig RaceOf(string id) => MapCareerEvents.BuildConfig(MapCareerEvents.Find(id));
    }
}
