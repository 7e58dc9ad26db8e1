/*
 * Drives the settings popup with taps, typing and keys, and checks the outcome in the game's own
 * state as well as on the screen. Tests of the popup start from Open, which boots the main menu on
 * a mid save and taps the settings button, and go on with the ScriptedPlayer it returns. The
 * checks of notices and web addresses call the code directly.
 */
using System.Text.RegularExpressions;
using Vantor.App;
using Vantor.Audio;
using Vantor.Rendering;
using Vantor.UI.FrontEnd;
using Vantor.UI.Hud;

namespace Vantor.Tests.UI.FrontEnd;

public sealed class SettingsTests : SceneTest
{
    /// <summary>
    /// Built anew at each access, so that one snapshot can be set against a later one; Zip pairs
    /// them by position. A setting added here must also be changed by the test's taps, or NotEqual
    /// fails for its pair.
    /// </summary>
    static object[] Settings =>
    [
        RadioController.Instance.MasterVolume, GameAudioSettings.EffectsVolume, CornerNoteSettings.Visibility, Haptics.Enabled,
        GraphicsProfileController.RequestedMode, GraphicsProfileController.RenderScale, PerformanceController.EffectiveFrameRate,
        VhsEffect.Enabled, VantorAnalytics.CollectionAllowed,
    ];

    [Fact]
    public void EverySettingChangesAtOnceAndIsKept()
    {
        ScriptedPlayer player = Open();
        object[] before = Settings;
        player.CheckScreen().Tap("musicRow/slider").Tap("effectsRow/slider").Tap("cornerNotesRow").Tap("hapticsRow");
        Assert.True(player.Sees("50%") && !player.Sees("DISCORD"));
        player.Tap("GRAPHICS").Tap("qualityRow").Tap("renderScaleRow/slider").Tap("frameRateRow").Tap("vhsRow").CheckScreen();
        Assert.True(player.Sees("75%") && player.Sees("30 FPS"));
        player.Tap("ACCOUNT").Tap("analyticsRow").CheckScreen().Tap("CLOSE");

        Assert.Equal(0.5f, Preferences.GetFloat(RadioController.VolumePreference));    // a game that is killed later has it too
        object[] after = Settings;
        Assert.All(before.Zip(after), pair => Assert.NotEqual(pair.First, pair.Second));
        player.Restart();
        Assert.Equal(after, Settings);
    }

    [Fact]
    public void TheAccountTabLeadsToCodesCreditsAndEveryLegalPage()
    {
        ScriptedPlayer player = Open().Tap("ACCOUNT");
        // Two spaces count as no code at all, so the answer is the prompt to enter one and not the
        // rejection.
        player.Tap("redeemCodeRow").Type("  ").Tap("REDEEM").WaitForText("Enter a code.");
        player.Type("free").Tap("REDEEM").WaitForText("Code not recognized.").Settle().CheckScreen().Tap("CANCEL");
        player.Tap("accountRow").WaitForText("Go online to change your account.").Back();
        player.Tap("creditsRow").CheckScreen().Back();

        Assert.False(player.Tap("legalRow").Sees("TERMS"));
        player.Tap("PRIVACY POLICY").WaitForText("nothing leaves this computer").CheckScreen().Back();
        player.Tap("legalRow").Tap("LICENCES").Tap("Full text").WaitForText("1/4").Tap("Next").Tap("Next").Tap("Next");
        // Three steps from 1/4 reach 4/4, where a single button is left. Back then turns one page
        // back instead of closing the text.
        Assert.True(player.Sees("4/4") && player.Popups.Top.Buttons.Count == 1 && player.Popups.OpenCount == 2);
        player.Back().WaitForText("3/4");
    }

    [Fact]
    public void AfterAClickEnterShowsWhatTheNextOnePresses()
    {
        // The first Enter after a click moves the key cursor to closeButton and leaves the popup
        // open; the second one presses it. The waits keep each press from pairing with the one
        // before.
        ScriptedPlayer player = Open().Tap("hapticsRow").Wait(Pointers.DoubleClickSeconds).Press(Key.Enter);
        Assert.Equal(("closeButton", true), (KeyCursor.Target?.Name, player.Popups.IsOpen));
        Assert.False(player.Wait(Pointers.DoubleClickSeconds).Press(Key.Enter).Popups.IsOpen);
    }

    [Fact]
    public void TheDrivingTutorialCanBeReplayed()
    {
        ScriptedPlayer player = Open().Tap("ACCOUNT").TapNow("tutorialRow").WaitFor<RacingHudScreenView>();
        Assert.False(player.Popups.IsOpen);
    }

    [Fact]
    public void TheNoticesNameEveryPackageThatShips()
    {
        string notices = Assets.Load<DataAsset>("Legal/ThirdPartyNotices").Text;
        string versions = File.ReadAllText(Path.Combine(Folders.Built, "..", "Directory.Packages.props"));
        IEnumerable<string> shipped = Regex.Matches(versions, "Include=\"([^\"]+)\"").Select(match => match.Groups[1].Value)
            .Where(name => !Regex.IsMatch(name, "xunit|Test|NativeAssets|Analyzers"));
        Assert.All(shipped, name => Assert.Contains(name, notices));
        Assert.Equal([("Before", ""), ("One", "a\nb")], MainMenuScreenView.SplitNotices("Before@@page  One \na\nb\n\n"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("/bin/sh")]
    [InlineData("file:///etc/passwd")]
    [InlineData("http://example.org")]
    public void OnlySecureWebAddressesAreOpened(string address) => Assert.False(WebLinks.Open(address));

    static ScriptedPlayer Open() => ScriptedPlayer.Boot("--screen MainMenu --save mid").Tap("settingsButton");
}
