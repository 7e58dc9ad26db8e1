/*
 * Boots the game with a late save, presses keys and reads KeyCursor.Target to see which control
 * the keyboard has landed on. The target is compared by node name, so renaming a node in a
 * template breaks these tests. The waits after a press give the screen and the cursor time to
 * arrive before the target is read.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.CityMap;
using Vantor.UI.FrontEnd;

namespace Vantor.Tests;

public sealed class FirstStopTests : SceneTest
{
    /// <summary>
    /// The first value goes into the command line as it stands, so it can carry further options, as
    /// in "Garage --view Paint". The second is the name of the control that the first arrow must
    /// reach.
    /// </summary>
    [Theory]
    [InlineData("MainMenu", "menuRow"), InlineData("Play", "menuRow"), InlineData("Online", "menuRow"), InlineData("VuviriCityMap", "plate")]
    [InlineData("Garage", "garageRow"), InlineData("Storage", "PartCard"), InlineData("TuneUp", "continueButton"), InlineData("RimCatalog", "feature")]
    [InlineData("CarShop", "featureButton"), InlineData("CarVisit", "back"), InlineData("ClubStore", "rimsButton"), InlineData("WheelSpin", "back")]
    [InlineData("PreRace", "startButton"), InlineData("CustomMode", "startButton"), InlineData("RecordsModeSelection", "raceButton")]
    [InlineData("TrackSelection", "Pass_Akebi"), InlineData("OpponentSelect", "RivalCard"), InlineData("Friends", "CatalogTab")]
    [InlineData("CarSelect", "CarCard_Citizen"), InlineData("RecordRaceSetup", "startButton"), InlineData("Ranked", "startButton")]
    [InlineData("Garage --view WheelsMenu", "RuntimeCard_1"), InlineData("Garage --view Paint", "Chip-gloss")]
    [InlineData("Garage --view Plate", "doneButton"), InlineData("Garage --view Body", "back")]
    public void Keys_begin_at_what_leads_on_and_never_at_a_price_or_the_purse(string screen, string first)
    {
        ScriptedPlayer.Boot($"--screen {screen} --save late --open-held").Press(Key.Down).Wait(1f);
        Assert.Equal(first, KeyCursor.Target?.Name);
    }

    [Fact]
    public void After_the_season_Enter_on_the_map_opens_an_event_and_does_not_leave()
    {
        var player = ScriptedPlayer.Boot("--screen Play --save late").Press(Key.Down);
        // Has to be done before Enter opens the map, so that the map comes up with no hot offer.
        // The first Enter below acts on the menu, the second on the map.
        foreach (SideWorkOffer offer in SideWork.Data.offers) offer.hot = false;
        player.Press(Key.Enter).WaitFor<VuviriCityMapScreenView>().Settle().Wait(1f).Press(Key.Enter).Wait(1f);
        Assert.Equal("startButton", KeyCursor.Target?.Name);
    }

    [Fact]
    public void An_arrow_that_leads_to_another_button_is_heard()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save late");
        List<(UICue Cue, string Control)> heard = [];
        // Notes the cursor's target at the moment of the sound, so the test can tell which control
        // a cue belonged to.
        void Hear(UICue cue) => heard.Add((cue, KeyCursor.Target?.Name));
        UIAudio.Played += Hear;
        foreach (Key key in new[] { Key.Down, Key.Up, Key.Right, Key.Down }) player.Press(key).Wait(0.3f);
        UIAudio.Played -= Hear;
        Assert.Equal("menuRow", heard.First().Control);
        // Four presses must give exactly four cues, each of them Focus; an additional click or a
        // silent arrow fails, and the message then lists what was heard.
        Assert.True(heard.Count == 4 && heard.TrueForAll(sound => sound.Cue == UICue.Focus), string.Join(" ", heard));
    }

    [Fact]
    public void After_a_look_at_the_purse_keys_begin_at_the_page_again()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save late");
        // These keys walk from the page up to the purse and open it. After the way back, the
        // cursor must stand on the page's menuRow and not where it was left.
        foreach (Key key in new[] { Key.Down, Key.Up, Key.Right, Key.Enter }) player.Press(key).Wait(0.5f);
        player.WaitForText("CLOSE").Settle().Back().Wait(0.5f).Back().WaitFor<MainMenuScreenView>().Wait(0.5f);
        Assert.Equal("menuRow", KeyCursor.Target?.Name);
    }
}
