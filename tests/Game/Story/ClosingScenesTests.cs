/*
 * Writes scene ids into the save as still due and checks that the city map tells them, shows the
 * prize and then stays quiet. A Newcomer carries the player through whatever comes up and notes
 * what was met, so both order and number can be compared. The ids are either set while the map is
 * already open or before it is opened, and in both cases the map has to pick them up by itself.
 */
using Vantor.CityMap;
using Vantor.Cutscenes;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;

namespace Vantor.Tests.Story;

/// <summary>The game was closed between a won race and what the story says to it.</summary>
public sealed class ClosingScenesTests : SceneTest
{
    /// <summary>
    /// Several ids are told in the order of the list, and an id from another season is dropped
    /// without holding up the rest.
    /// </summary>
    [Theory]
    [InlineData("s1.cup.drift_sf.win s1.count.round2", "s1.cup.drift_sf.win s1.count.round2")]
    [InlineData("of.another.season s1.rival.ren_battle.plan", "s1.rival.ren_battle.plan")]
    [InlineData("s1.kit.vurov.win", "s1.kit.vurov.win")]
    [InlineData("s1.kit.stage1_workshop_job.after", "s1.kit.stage1_workshop_job.after")]
    [InlineData("s1.final.kaito_battle.snow", "s1.final.kaito_battle.snow")]
    public void TheMapTellsTheRestOnce(string due, string heard)
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late");
        Assert.False(ClosingScenes.AreDue);
        StorySave.Data.closingSceneIds = [.. due.Split(' ')];
        var driver = new Newcomer(player);
        driver.CarryOn(() => !ClosingScenes.AreDue, "the scenes' end").CarryOnTo(MenuNavigator.VuviriCityMap);
        player.Wait(1f);
        // Other things that were met are filtered out by the prefix, and a scene told twice would
        // make the lists differ.
        Assert.Equal(heard.Split(' '), driver.Met.Where(name => name.StartsWith("s1.")));
        Assert.False(DialoguePlayer.IsPlaying);
    }

    /// <summary>
    /// The second case starts after the win scene has been told, and the prize still has to come.
    /// </summary>
    [Theory]
    [InlineData("s1.sprint.race3.win s1.count.round3 s1.sprint.race3", "+5,000")]
    [InlineData("s1.count.round3 s1.sprint.race3", "+5,000")]
    [InlineData("s1.cup.drift_final", "CALDRIC FORGED Y")]
    public void ThePrizeIsShownOnceAfterItsTelling(string due, string prize)
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late");
        StorySave.Data.closingSceneIds = [.. due.Split(' ')];
        var driver = new Newcomer(player);
        driver.CarryOn(() => !ClosingScenes.AreDue, "the scenes' end");
        player.WaitForText(prize);
        driver.CarryOnTo(MenuNavigator.VuviriCityMap).Player.Wait(1f);
        Assert.Equal(1, driver.Met.Count(name => name == "reward"));
    }

    /// <summary>The last sprint brings both, and its prize covers the map.</summary>
    [Fact]
    public void ANewRoadWaitsUntilThePrizeHasBeenSeen()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save late");
        StorySave.Data.closingSceneIds = ["s1.sprint.race3"];
        // With its last region no longer marked as seen, the map has a new road to reveal. The
        // regions are then invalidated before the map opens, so that it works from the changed
        // list.
        StorySave.Data.seenRegions.RemoveAt(StorySave.Data.seenRegions.Count - 1);
        MapCareerEvents.InvalidateRegions();
        player.Navigator.OpenVuviriCityMap();
        player.WaitForText("+5,000").Wait(3f);
        var map = MenuAreaManager.Instance.Get<VuviriCityArea>().Presenter;
        // After three seconds behind the prize the reveal is pending but its clock still stands at
        // 0.
        Assert.Equal((true, 0f), (map.IsRevealing, map.RevealSeconds));
        // Enter closes the prize, and only then does the road run, up to its full length.
        player.Press(Key.Enter).WaitUntil(() => !map.IsRevealing, "the road");
        Assert.Equal(map.RevealLength, map.RevealSeconds);
    }

    [Fact]
    public void WhatIsSkippedIsNotToldAgain()
    {
        var player = ScriptedPlayer.Boot("--screen VuviriCityMap --save late");
        StorySave.Data.closingSceneIds = ["s1.final.kaito_battle.win", "s1.final.kaito_battle.count", "s1.final.kaito_battle.snow"];
        player.WaitUntil(() => CutsceneRunner.IsActive, "the ending");
        // A single skip has to clear all three scenes, so none of them may start in the second
        // that follows.
        CutsceneRunner.SkipCurrent();
        player.Wait(1f);
        Assert.False(ClosingScenes.AreDue || CutsceneRunner.IsActive);
    }
}
