/*
 * Listens to interface sounds at two levels: the cues that UIAudio reports and the clips that the
 * audio system really starts. The constructor subscribes to both static events and Dispose
 * unsubscribes, so tests do not write into each other's lists. Tests act through taps, drags or
 * direct calls, advance the loop and compare the lists in order.
 */
using Vantor.Audio;

namespace Vantor.Tests;

public class InterfaceSoundTests : CanvasTest
{
    readonly List<UICue> cues = [];
    readonly List<(string Clip, float At)> clips = [];

    public InterfaceSoundTests()
    {
        UIAudio.Played += cues.Add;
        AudioSystem.Started += Note;
    }

    public override void Dispose()
    {
        UIAudio.Played -= cues.Add;
        AudioSystem.Started -= Note;
        base.Dispose();
    }

    void Note(AudioSource source, AudioClip clip) => clips.Add((clip.Name, Time.UnscaledNow));

    UICue[] TapButtonThat(Action handler)
    {
        Node node = Show("""<Image size="300 300"><With is="Button"/></Image>""");
        UIAudio.AddClickSound(node.Get<Button>());
        // Added twice on purpose: the single Click expected below shows that a button does not
        // click double.
        UIAudio.AddClickSound(node.Get<Button>());
        node.Get<Button>().Clicked += handler;
        cues.Clear();
        Tap(node);
        node.Destroy();
        // Long enough for a cue that is delayed by 0.2 seconds to come before the list is copied.
        GameLoop.AdvanceFor(0.5f);
        return [.. cues];
    }

    [Fact]
    public void AButtonClicksUnlessItsDeedHasASoundOfItsOwn()
    {
        Assert.Equal([UICue.Click], TapButtonThat(() => { }));
        Assert.Equal([UICue.Purchase], TapButtonThat(() => UIAudio.Play(UICue.Purchase)));
        Assert.Equal([UICue.PopupInfo], TapButtonThat(() => UIAudio.PlayFallback(UICue.PopupInfo, 1)));
        // The detail played by the handler comes before the click, so the click waits until the
        // handler has run. That is how a cue of the handler's own can replace it.
        Assert.Equal([UICue.Focus, UICue.Click], TapButtonThat(() => UIAudio.PlayDetail(UICue.Focus)));
        Assert.Equal([UICue.Click, UICue.Equip], TapButtonThat(() => UIAudio.PlayDelayed(UICue.Equip, 0.2f)));
    }

    [Fact]
    public void ACueKeepsItsCooldownAndNeverRepeatsATake()
    {
        for (int frame = 0; frame < 30; frame++)
        {
            UIAudio.Play(UICue.Click);
            GameLoop.Advance();
        }
        // Thirty frames with a request in each give ten clips, one for every three frames.
        Assert.Equal(10, clips.Count);
        Assert.All(clips.Zip(clips.Skip(1)), pair => Assert.NotEqual(pair.First.Clip, pair.Second.Clip));
    }

    [Fact]
    public void TheEffectsVolumeScalesACueWhichSoundsEvenInAPause()
    {
        using var recording = new AudioRecording();
        AudioListener.Paused = true;
        float PeakAt(float volume)
        {
            GameAudioSettings.EffectsVolume = volume;
            GameLoop.Advance();
            recording.Clear();
            UIAudio.Play(UICue.Confirm);
            GameLoop.AdvanceFor(2f);
            return recording.Channels()[0].Max(Math.Abs);
        }
        // A volume of 7 must count as 1, otherwise the ratio would be 0.25 / 7 or about 0.04.
        Assert.Equal(0.25f, PeakAt(0.25f) / PeakAt(7f), 0.01f);
    }

    [Fact]
    public void ASliderTicksUnderAFingerButNotWhenCodeMovesIt()
    {
        Slider slider = Show("""<Use src="UI/Kit/Slider" size="600 80"/>""").FindInChildren<Slider>();
        UIAudio.AddSliderSound(slider);
        slider.Normalized = 0.2f;
        slider.Normalized = 0.9f;
        Assert.Empty(cues);

        // From the middle of a slider 600 wide, 400 to the right runs past its end, which gives
        // the limit cue. Eighty moves yield at most nine steps, so ticks do not follow the single
        // moves.
        Drag(Middle(slider.Node), new Vector2(400f, 0f), steps: 80);
        Assert.Equal(UICue.SliderLimit, cues[^1]);
        Assert.InRange(cues.Count(cue => cue == UICue.SliderStep), 5, 9);
    }

    [Fact]
    public void ASpinBrakesLocksAndRevealsOnTime()
    {
        WheelSpinAudio.SpinStarted(5f);
        foreach (float speed in new[] { 0.6f, 0.6f, 0.5f, 0.18f })
        {
            WheelSpinAudio.SpinProgressed(speed);
            // The strength is the same each time, so the tick is chosen by the speed last
            // reported: fast at 0.6, mid at 0.5, slow at 0.18.
            WheelSpinAudio.FaceCrossed(0.5f);
        }
        GameLoop.AdvanceFor(5f);
        WheelSpinAudio.Landed(PrizeRarity.Epic);
        GameLoop.AdvanceFor(1f);
        // Brake and tension come 0.7 and 0.5 seconds before the announced end of five seconds. The
        // lock comes with Landed, and the reveal follows 0.2 seconds later.
        Assert.Equal(
            ["WheelSpinStart 0.0", "WheelMotorLoop 0.0", "WheelBearingLoop 0.0", "WheelTickFast 0.0", "WheelTickFast 0.0",
                "WheelTickMid 0.0", "WheelTickSlow 0.0", "WheelPrizeLoop 0.1", "WheelBrake 4.3", "WheelTension 4.5",
                "WheelLock 5.0", "RevealEpic 5.2"],
            clips.Select(clip => $"{clip.Clip} {clip.At:0.0}"));
        Assert.DoesNotContain(Scenes.FindAll<AudioSource>(), source => source.Loop && source.IsPlaying);
    }

    [Fact]
    public void ASilencedSpinSaysNoMore()
    {
        WheelSpinAudio.SpinStarted(2f);
        WheelSpinAudio.Silence();
        // Drops the sounds of the start, so only what comes after Silence is judged, including the
        // planned brake and the landing.
        clips.Clear();
        GameLoop.AdvanceFor(2f);
        WheelSpinAudio.Landed(PrizeRarity.Common);
        Assert.Empty(clips);
    }
}
