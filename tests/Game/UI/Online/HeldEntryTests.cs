/*
 * Plays the same taps twice, in two freshly booted games, to show that a held entry answers with a
 * notice only and that "--open-held" lets it through. Follow boots a game and taps its way along a
 * row of Entries, and Place names where the player ended up. The row's last value must differ from
 * that place in the first game and equal it in the second.
 */
using Vantor.UI.Garage;

namespace Vantor.Tests.UI.Online;

/// <summary>Every entry that only says "COMING SOON" until the game is started with --open-held.</summary>
public sealed class HeldEntryTests : SceneTest
{
    /// <summary>A screen, what is tapped there one after another, and what the last tap then opens.</summary>
    public static TheoryData<string, string, string> Entries => new()
    {
        { "Play", "ONLINE, CUSTOM, CUSTOM", "CustomModeScreenView" },
        { "Play", "DAILY RACE", "DailyRaceScreenView" },
        { "Online", "RANKED, RANKED", "RankedScreenView" },
        { "Garage", "CUSTOMIZE, frontButton", "FrontMenu" },
        { "Garage", "CUSTOMIZE, cabinButton", "CabinMenu" },
        { "Garage", "CUSTOMIZE, plateButton", "Plate" },
        { "Garage", "CUSTOMIZE, rearButton, hangerButton", "RearHangers" },
        { "Garage", "CUSTOMIZE, rearButton, lightsButton", "RearLights" },
        { "Garage", "CUSTOMIZE, PAINT, customButton", "CustomMenu" },
    };

    [Theory]
    [MemberData(nameof(Entries))]
    public void AHeldEntryOnlySaysSoAndTheSameTapsOpenItOnceItIsReleased(string screen, string taps, string opened)
    {
        ScriptedPlayer player = Follow(screen, taps, "");
        Assert.True(player.Sees("Coming Soon"), string.Join(" | ", player.Texts));
        player.CheckScreen().Tap("OK");
        Assert.NotEqual(opened, Place(player));
        Assert.Equal(opened, Place(Follow(screen, taps, " --open-held")));
    }

    /// <summary>
    /// The option is glued to the save's name, so it has to bring its own leading space.
    /// </summary>
    static ScriptedPlayer Follow(string screen, string taps, string option)
    {
        var player = ScriptedPlayer.Boot($"--screen {screen} --save late{option}");
        // "RANKED, RANKED" becomes two taps on the same text, the second on whatever the first
        // left there.
        foreach (string target in taps.Split(", ")) player.Tap(target).Wait(0.7f).Settle();
        return player;
    }

    /// <summary>
    /// The garage's menus share one screen, so there the current menu is compared, such as
    /// "FrontMenu".
    /// </summary>
    static string Place(ScriptedPlayer player) =>
        player.Navigator.CurrentView is GarageScreenView garage ? $"{garage.Current}" : player.CurrentScreen.Name;
}
