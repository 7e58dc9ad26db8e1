/*
 * Checks when the card that names a song shows, how long it stays and what keeps it away, and how
 * the song ticker loops. The constructor starts the radio before the card's presenter and lets one
 * second pass, so each test begins with a card on screen.
 */
using Vantor.Audio;
using Vantor.Story;

namespace Vantor.Tests;

public class RadioCardTests : CanvasTest
{
    public RadioCardTests()
    {
        _ = new AudioRecording();
        RadioController.InstallNow();
        RadioNowPlayingPresenter.InstallNow();
        GameLoop.AdvanceFor(1f);
    }

    static RadioNowPlayingPresenter Card => RadioNowPlayingPresenter.Current;

    [Fact]
    public void TheCardNamesTheSongAndLeavesByItself()
    {
        Assert.Equal(["VANTOR RADIO", "CITY AFTER SIX", "YUNA SEASIDE LINE"],
            Card.Node.FindAllInChildren<Text>().Select(label => label.Value));
        GameLoop.AdvanceFor(4f);
        Assert.Equal(1f, Card.Alpha);
        // The constructor's second counts too: the card is still full after 5 s and gone after 6.
        GameLoop.AdvanceFor(1f);
        Assert.False(Card.Showing);
    }

    [Fact]
    public void ALongTitleIsHeldLongerButATapSendsItAway()
    {
        Card.Show(new RadioSongDefinition { title = new string('W', 80) }, "RACE RADIO");
        // An ordinary card would have left after 6 s.
        GameLoop.AdvanceFor(8f);
        Assert.Equal(1f, Card.Alpha);
        Tap(Card.Node.FindDescendant("card"));
        GameLoop.AdvanceFor(0.24f);
        Assert.False(Card.Showing);
    }

    [Fact]
    public void NoCardShowsWhileSuppressedOrWithoutMusicOrInTheDrivingLesson()
    {
        // The card from the constructor has to go first, or Showing would be true whatever Skip
        // does.
        Card.HideImmediately();
        RadioController.Instance.SetMasterVolume(0f);
        RadioController.Instance.Skip(ignoreMenuSetting: true);
        Assert.False(Card.Showing);
        // Each earlier reason is lifted again, so that just one keeps the card away at a time.
        RadioController.Instance.SetMasterVolume(1f);

        RadioController.SetCardsSuppressed(true);
        RadioController.Instance.Skip(ignoreMenuSetting: true);
        Assert.False(Card.Showing);

        RadioController.SetCardsSuppressed(false);
        StoryRaceContext.Active = new RaceConfig { IsDrivingTutorial = true };
        RadioController.Instance.StartRaceMusic();
        Assert.False(Card.Showing);
    }

    [Fact]
    public void TheTickersSecondCopyArrivesWhereTheFirstBegan()
    {
        Text[] copies = [.. Show("""<Use src="UI/Kit/SongTicker" size="900 48"/>""").FindAllInChildren<Text>()];
        GameLoop.AdvanceFor(1f);
        Assert.Equal("YUNA SEASIDE LINE-CITY AFTER SIX", copies[0].Value);
        Vector2 resting = copies[0].Rect.Position;
        GameLoop.AdvanceFor(2f);
        // In these 2 s the text moves for 1.5 s at 58 units a second, so it rested for the first
        // 1.5 s of its life.
        Assert.Equal(resting.X - 1.5f * 58f, copies[0].Rect.Position.X, 3f);
        // One round is 900 + 64 = 964 units, or 16.6 s. With the 1.5 s above, 17.1 s have gone by,
        // so this looks half a second after the arrival, while the second copy rests.
        GameLoop.AdvanceFor((900f + 64f) / 58f - 1f);
        AssertNear(resting, copies[1].Rect.Position);
    }
}
