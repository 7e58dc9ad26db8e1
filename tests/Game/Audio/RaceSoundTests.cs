/*
 * Listens to a whole drive: engine, nitro, radio, ambience beds and the acoustics of the road.
 * Tests change the drive or a global controller, wait for the fades and then look at which sources
 * play or how loud the recording is. Playing and Beds search the scene anew at each use, so they
 * show the present frame. Tests that wait for a passing sound subscribe to AudioSystem.Started and
 * unsubscribe before they assert, since the event is static and a failed assertion would leave the
 * handler behind.
 */
using Vantor.Audio;
using Vantor.Bakery.Sound;
using Vantor.Engine.Signal;

namespace Vantor.Tests;

public class RaceSoundTests : DriveTest
{
    static string[] Playing => [.. Scenes.FindAll<AudioSource>().Where(source => source.IsPlaying).Select(source => source.Clip?.Name)];
    /// <summary>
    /// A playing source may have no clip, so names can be null. Sorting makes the comparisons
    /// independent of the order in which sources are found.
    /// </summary>
    static string[] Beds => [.. Playing.Where(name => name?.StartsWith("Bed") == true).Order()];

    [Fact]
    public void ARaceIsHeardWholeAtItsLoudnessAndMixedWithoutAllocating()
    {
        using var recording = new AudioRecording();
        Drive.StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(7f);
        recording.Clear();
        Assert.True(Drive.Car.TryActivateNitro());
        GameLoop.AdvanceFor(0.5f);
        Assert.Contains("NitroJetLoop", Playing);
        // Runs to 0.3 seconds past the end of the nitro, when the loop must be gone and the
        // shutdown sound not yet over.
        GameLoop.AdvanceFor(Drive.Car.Nitro.ActiveRemainingSeconds + 0.3f);
        Assert.Contains("NitroShutdown", Playing);
        Assert.DoesNotContain("NitroJetLoop", Playing);
        GameLoop.AdvanceFor(8f);

        Assert.StartsWith("b16b", Drive.Car.Node.FindInChildren<ProceduralEngineAudio>().SoundCoreStatus);
        Assert.Contains(RadioController.Instance.CurrentSong, RadioSettings.LoadDefault().raceSongs);
        Assert.InRange(Loudness.Mean(recording.Channels()), -18.5f, -13f);
        // The upper limit is the limiter's own ceiling, with 0.01 dB for rounding, so this follows
        // if the ceiling is moved.
        Assert.InRange(Measure.PeakDb(recording.Channels()), -12f, Limiter.CeilingDb + 0.01f);
        Assert.Equal(0, recording.AllocatedBytes);
        Assert.DoesNotContain(Warnings, warning => warning.Contains("Audio") || warning.Contains("Sound"));

        (Time.Scale, AudioListener.Paused) = (0f, true);
        GameLoop.AdvanceFor(0.2f);
        // Looks at only the last tenth of a second, which leaves the first tenth of the pause for
        // fading out.
        Assert.InRange(Measure.PeakDb(recording.Channels(recording.Seconds - 0.1f)), -999f, -50f);
    }

    [Fact]
    public void WhoeverTurnsDownMusicAndEffectsHearsNothingOfARace()
    {
        using var recording = new AudioRecording();
        GameAudioSettings.EffectsVolume = 0f;
        RadioController.Instance.SetMasterVolume(0f);
        Drive.StartAutopilot(cornerBias: 1f);
        // Gives the new volumes time to take effect, and the clear after it drops what was heard
        // until then.
        GameLoop.AdvanceFor(3f);
        recording.Clear();
        Assert.True(Drive.Car.TryActivateNitro());
        GameLoop.AdvanceFor(3f);
        Assert.InRange(Measure.PeakDb(recording.Channels()), -999f, -80f);
    }

    [Fact]
    public void TheBedsFollowHourWeatherAndGarage()
    {
        Assert.Equal(["BedCicadas", "BedLeaves", "BedTunnel", "BedWind"], Beds);
        Assert.InRange(AmbienceController.Instance.ZoneLife, 1.1f, 1.5f);

        Drive.ChangeConditions(new TrackConditions(TrackTimeOfDay.Night, TrackWeather.Rain));
        // Long enough for the old beds to fade out and stop. Only then can the cicadas' clip be
        // unloaded, which is checked below.
        GameLoop.AdvanceFor(2.5f);
        Assert.Equal(["BedFrogs", "BedLeaves", "BedRain", "BedTunnel", "BedWind"], Beds);
        Assert.Equal(AudioLoadState.Unloaded, Assets.Load<AudioClip>("Sounds/BedCicadas").LoadState);

        AmbienceController.SetGarageActive(true);
        GameLoop.AdvanceFor(2.5f);
        Assert.Equal(["BedGarage"], Beds);
        Assert.Equal(AcousticSpace.Garage, AudioAreaTracker.Instance.CurrentSpace);
    }

    // The road still stands behind them, also while the player is at the prize wheel.
    [Fact]
    public void TheRoadIsSilentFromTheResultsOfAJobUntilItsRetry()
    {
        RadioController.Instance.EnterMenuMode();
        GameLoop.AdvanceFor(2.5f);
        Assert.Empty(Beds);
        RadioController.Instance.ReturnToRace();
        GameLoop.AdvanceFor(1f);
        Assert.NotEmpty(Beds);
    }

    [Fact]
    public void WhatAPauseHoldsOfTheRoadIsNotHeardInTheNextPlace()
    {
        static bool IsOfRoad(string clip) => clip is "BedWind" || clip?.StartsWith("Whoosh") == true;
        Drive.StartAutopilot(cornerBias: 1f);
        // The wind bed is one source, so a count of two means that a whoosh is sounding as well.
        // The limit of 3000 frames ends the test if no whoosh ever comes.
        for (int frames = 0; Playing.Count(IsOfRoad) < 2; frames++, GameLoop.Advance()) Assert.InRange(frames, 0, 3000);
        AudioListener.Paused = true;
        GameLoop.AdvanceFor(0.5f);
        // The change of place happens while the sources are held. Unless they are stopped by it,
        // they would go on from where they were as soon as the pause ends.
        AmbienceController.SetGarageActive(true);
        AudioListener.Paused = false;
        GameLoop.AdvanceFor(0.1f);
        Assert.DoesNotContain(Playing, IsOfRoad);
    }

    [Fact]
    public void ACallFadesWithItsRoad()
    {
        VoiceGain caller = null;
        void Note(AudioSource source, AudioClip clip)
        {
            // Keeps the gain of the first call only; later calls must not replace the one whose
            // fade is measured.
            if (clip.Name.StartsWith("Call")) caller ??= source.Node.Get<AmbienceVoiceGain>();
        }
        AudioSystem.Started += Note;
        // Calls are rare, so frames of 0.1 seconds are used to search up to 300 seconds of game
        // time.
        for (int i = 0; i < 3000 && caller == null; i++) GameLoop.Advance(0.1f);
        AudioSystem.Started -= Note;
        GameLoop.AdvanceFor(0.2f);
        // Also fails when no call came at all, because the value is then null.
        Assert.Equal(1f, caller?.Current);
        AmbienceController.SetGarageActive(true);
        GameLoop.AdvanceFor(1f);
        Assert.InRange(caller.Current, 0f, 0.6f);
    }

    [Fact]
    public void ATunnelEchoesAndShutsOutTheBirds()
    {
        AmbienceProfile profile = Drive.Road.AmbienceProfile;
        var tunnel = new AmbienceAcousticRange { kind = AmbienceAcousticKind.Panel, startMetres = 700f, endMetres = 900f };
        List<float> calls = [];
        void Note(AudioSource source, AudioClip clip)
        {
            if (clip.Name.StartsWith("Call")) calls.Add(Time.UnscaledNow);
        }
        // Moves the car, gives the acoustics a second to settle and then collects calls from an
        // empty list. Each use discards the calls of the one before, so they must be copied first.
        void StandAt(float metres, float seconds)
        {
            Drive.Car.SetFrozen(true);
            Drive.Car.TeleportToDistance(metres);
            GameLoop.AdvanceFor(1f);
            calls.Clear();
            GameLoop.AdvanceFor(seconds, frameLength: 0.1f);
        }

        profile.acousticRanges.Add(tunnel);
        AudioAreaTracker.Instance.Rebind(Drive.Road);
        // The profile belongs to the road and may be used by others, so the range is taken out
        // again at once. This must come after Rebind, and the tracker still knows the tunnel, as
        // the last checks show.
        profile.acousticRanges.Remove(tunnel);
        AudioSystem.Started += Note;
        StandAt(100f, 100f);
        float[] outside = [.. calls];
        StandAt(800f, 30f);
        AudioSystem.Started -= Note;

        // Without calls in the open, the silence in the tunnel would prove nothing and the check
        // of the gaps would have no pairs.
        Assert.NotEmpty(outside);
        Assert.All(outside.Zip(outside.Skip(1)), pair => Assert.True(pair.Second - pair.First >= profile.betweenCallsSeconds));
        Assert.Empty(calls);
        Assert.Equal((1f, AcousticSpace.Panel), (AudioAreaTracker.TunnelWeight, AudioAreaTracker.Instance.CurrentSpace));
        Assert.Equal(700f, AudioAreaTracker.OutsideCutoffHz, 1f);
    }
}
