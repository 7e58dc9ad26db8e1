/*
 * Plays the radio through the game loop and checks which song sounds, how loud and from which
 * place, across menus, races, screens, dialogues, cutscenes and restarts. The constructor installs
 * the radio and lets 4 s pass, so a test starts with the default menu song 4 s in and at full menu
 * volume; the expected times build on that. Expected songs and volumes come from the same default
 * settings as the radio's. The last two tests leave the radio aside and question the song picker
 * alone.
 */
using Vantor.Audio;

namespace Vantor.Tests;

public class RadioTests : SceneTest
{
    readonly RadioSettings settings = RadioSettings.LoadDefault();

    public RadioTests()
    {
        RadioController.InstallNow();
        GameLoop.AdvanceFor(4f);
    }

    static RadioController Radio => RadioController.Instance;
    static AudioSource[] Sounding => [.. Radio.Node.FindAllInChildren<AudioSource>().Where(source => source.IsPlaying)];
    /// <summary>
    /// Fails unless exactly one source sounds, so reading it also proves that an earlier song has
    /// finished fading.
    /// </summary>
    static AudioSource Only => Assert.Single(Sounding);
    /// <summary>
    /// The gain is read from the component beside the source, and through Only, so it too needs a
    /// single sounding source.
    /// </summary>
    static float Gain => Only.Node.Get<RadioVoiceGain>().Current;

    [Fact]
    public void TheMenusSongComesBackAfterARaceWhereItFellSilent()
    {
        Assert.Equal((settings.defaultMenuSong, settings.menuVolume), (Radio.CurrentSong, Gain));
        Radio.PrepareForRace();
        GameLoop.AdvanceFor(3f);
        Assert.Empty(Sounding);

        Radio.QueueRaceSongOverride(settings.raceSongs[3]);
        Radio.StartRaceMusic();
        GameLoop.AdvanceFor(6f);
        Assert.Equal((RadioMode.Race, settings.raceSongs[3], settings.raceVolume), (Radio.Mode, Radio.CurrentSong, Gain));

        Radio.EnterMenuMode();
        GameLoop.AdvanceFor(3f);
        Assert.Equal(settings.defaultMenuSong.Clip, Only.Clip);
        // The song ran 4 s before the race, went on while it faded and has had 3 s since; the
        // silence between does not count. The fade is reckoned from full scale, so a quieter song
        // is out sooner: 2 s from a volume of 0.5 would take 1 s, giving 4 + 1 + 3 = 8.
        Assert.Equal(4f + settings.enterRaceFadeOutSeconds * settings.menuVolume + 3f, Only.TimeSeconds, 0.2f);
    }

    [Fact]
    public void ASongThatAPauseHoldsDoesNotComeBackForItsFade()
    {
        Radio.StartRaceMusic();
        GameLoop.AdvanceFor(5f);
        AudioListener.Paused = true;
        GameLoop.AdvanceFor(1f);
        // The change of mode comes while the listener is paused, so the race song cannot fade out
        // before sound returns.
        Radio.EnterMenuMode();
        AudioListener.Paused = false;
        // So soon after the pause, a race song that came back to fade would be a second source and
        // fail Only.
        GameLoop.AdvanceFor(0.1f);
        Assert.Contains(Radio.CurrentSong, settings.menuSongs);
        Assert.Equal(Radio.CurrentSong.Clip, Only.Clip);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void ASongThatWasAlmostOverDoesNotComeBackForItsLastSeconds(bool afterARace)
    {
        // With 8 s left, less the fade that follows, there is too little to return to, and another
        // menu song has to be picked.
        Only.TimeSeconds = settings.defaultMenuSong.Clip.Length - 8f;
        if (afterARace) Radio.PrepareForRace();
        else Radio.EnterScreenMusic(settings.raceSongs[0]);
        GameLoop.AdvanceFor(3f);
        if (afterARace) Radio.StartRaceMusic();
        else Radio.ExitScreenMusic();
        Radio.EnterMenuMode();
        Assert.Contains(Radio.CurrentSong, settings.menuSongs.Except([settings.defaultMenuSong]));
    }

    /// <summary>
    /// The last number is the most sources that may sound at once. Zero leaves that unchecked, as
    /// with the long stall, where just the change of song matters.
    /// </summary>
    [Theory]
    [InlineData(false, 0.02f, 1)]
    [InlineData(true, 0.02f, 2)]
    [InlineData(true, 4.5f, 0)]    // a stall takes the song past its end
    public void ASongIsFollowedByAnotherAndOnlyRaceSongsOverlap(bool racing, float frame, int mostAtOnce)
    {
        if (racing) Radio.StartRaceMusic();
        GameLoop.AdvanceFor(5f);
        RadioSongDefinition first = Radio.CurrentSong;
        // Four seconds before the end, the 4.5 s frame jumps over the whole ending in one go,
        // while the 0.02 s frames pass through it.
        Only.TimeSeconds = first.Clip.Length - 4f;
        int most = 0;
        for (float time = 0f; time < 10f; time += frame)
        {
            GameLoop.Advance(frame);
            most = Math.Max(most, Sounding.Length);
        }
        // The follower has to come from the list of the current mode and may not be the same song
        // again.
        Assert.Contains(Radio.CurrentSong, (racing ? settings.raceSongs : settings.menuSongs).Except([first]));
        if (mostAtOnce > 0) Assert.Equal(mostAtOnce, most);
    }

    // A fade that is over sooner leaves the menus silent until the song's end.
    [Fact]
    public void AMenuSongFadesRightUpToItsEnd()
    {
        float fade = settings.menuSongEndFadeSeconds;
        Only.TimeSeconds = settings.defaultMenuSong.Clip.Length - fade;
        GameLoop.AdvanceFor(fade / 2f);
        // Halfway through the fade the gain is half, so the fade is linear and spans the whole of
        // the time left.
        Assert.Equal(settings.menuVolume / 2f, Gain, 0.02f);
        GameLoop.AdvanceFor(fade / 2f + 0.1f);
        Assert.NotEqual(settings.defaultMenuSong, Radio.CurrentSong);
    }

    /// <summary>
    /// Each kind is a pair of actions, one that takes the radio over and one that gives it back. In
    /// the last kind the cutscene song is started without a hold inside a dialogue, and the end of
    /// that dialogue alone has to release it.
    /// </summary>
    [Theory]
    [InlineData("screen")]
    [InlineData("dialogue")]
    [InlineData("cutscene")]
    [InlineData("cutscene that ends with its dialogue")]
    public void AnInterruptionHoldsTheRadioAndGivesTheSongBackAtItsPlace(string kind)
    {
        RadioSongDefinition own = settings.raceSongs[0];
        var dialogue = new DialogueDefinition { music = own };
        (Action begin, Action end) = kind switch
        {
            "screen" => (() => Radio.EnterScreenMusic(own), Radio.ExitScreenMusic),
            "dialogue" => (() => Radio.HandleDialogueStarted(dialogue), () => Radio.HandleDialogueFinished(dialogue)),
            "cutscene" => (() => Radio.PlayCutsceneSong(own, 1f, hold: true), () => Radio.ReleaseCutsceneSong(0f)),
            _ => ((Action)(() => Radio.HandleDialogueStarted(null)) + (() => Radio.PlayCutsceneSong(own, 1f, hold: false)),
                (Action)(() => Radio.HandleDialogueFinished(null))),
        };
        begin();
        // A change to menu mode during the interruption must not push the interrupting song aside.
        Radio.EnterMenuMode();
        GameLoop.AdvanceFor(3f);
        Assert.Equal(own.Clip, Only.Clip);
        end();
        GameLoop.AdvanceFor(3f);
        Assert.Equal((settings.defaultMenuSong.Clip, settings.menuVolume), (Only.Clip, Gain));
        // 4 s from the constructor and 3 s since the end of the interruption; the 3 s in between
        // do not move the song on.
        Assert.Equal(7f, Only.TimeSeconds, 0.1f);
    }

    [Fact]
    public void AScenesSongBeginsAgainForWhoeverTakesLongerThanIt()
    {
        RadioSongDefinition own = settings.menuSongs[3];
        Radio.PlayCutsceneSong(own, 1f, hold: true);
        GameLoop.AdvanceFor(3f);
        Only.TimeSeconds = own.Clip.Length - 1f;
        // The song has 1 s left, so 6 s carry it over its end. It must sound again at full volume,
        // and the radio must not move on to another song.
        GameLoop.AdvanceFor(6f);
        Assert.Equal((own.Clip, settings.menuVolume), (Only.Clip, Gain));
        Radio.ReleaseCutsceneSong(0f);
        GameLoop.AdvanceFor(3f);
        Assert.Equal(settings.defaultMenuSong.Clip, Only.Clip);
    }

    [Fact]
    public void AScreenWhoseSongIsPlayingAlreadyLeavesItAlone()
    {
        Radio.EnterScreenMusic(settings.defaultMenuSong);
        GameLoop.AdvanceFor(3f);
        Radio.ExitScreenMusic();
        GameLoop.AdvanceFor(3f);
        // 4 + 3 + 3 s: neither entering nor leaving the screen restarted or held the song.
        Assert.Equal(10f, Only.TimeSeconds, 0.1f);
    }

    [Fact]
    public void TheMusicStepsBackForADialogueAndTheGarage()
    {
        Radio.HandleDialogueStarted(new DialogueDefinition());
        AmbienceController.SetGarageActive(true);
        Radio.SetMasterVolume(0.5f);
        GameLoop.AdvanceFor(2f);
        // The reductions multiply: menu volume, 0.38 for a dialogue without music of its own, the
        // garage's factor and the master volume of 0.5.
        Assert.Equal(settings.menuVolume * 0.38f * settings.garageMusicMultiplier * 0.5f, Gain, 1e-4f);
    }

    [Fact]
    public void TheSongFollowsTheVolumesSliderAtOnce()
    {
        Radio.SetMasterVolume(0f);
        GameLoop.AdvanceFor(0.2f);
        // Exactly zero after 0.2 s, so the slider's change does not wait for a slow fade.
        Assert.Equal(0f, Gain);
    }

    [Fact]
    public void VolumeAndHistoryOutlastARestart()
    {
        Radio.SetMasterVolume(0.5f);
        Radio.ToggleMuted();
        // Part of an id is enough and case does not matter: this finds oil-and-green-tea.
        Assert.True(Radio.PlaySongById("GREEN tea"));
        // The reset takes the place of a restart, so what the new radio knows can only come from
        // the stored preferences.
        GameLoop.Reset();
        RadioController.InstallNow();
        Assert.Equal((0.5f, true), (Radio.MasterVolume, Radio.Muted));
        // The ids are stored oldest first: the song from the constructor, then the one asked for
        // by id.
        Assert.Equal("city-after-six,oil-and-green-tea", Preferences.GetString(RadioSongPicker.MenuHistoryPreference));
    }

    [Fact]
    public void NoSongRepeatsBeforeAllWereHeardNorSoonAfterARestart()
    {
        var picker = new RadioSongPicker(settings);
        List<RadioSongDefinition> heard = [];
        for (int i = 0; i < 80; i++)
        {
            // From the tenth pick on, every third one is made by a new picker that knows just the
            // saved history. The first eight come from a single picker.
            if (i > 8 && i % 3 == 0 && picker.SaveHistory()) picker = new RadioSongPicker(settings);
            heard.Add(picker.PickRaceSong(heard.LastOrDefault()));
            picker.RecordPlayed(heard[^1]);
        }
        Assert.Distinct(heard[..8]);
        // Windows of five picks must hold no repeat, even where a restart falls inside: the one
        // from 7 to 11 spans the new picker at 9.
        Assert.All(Enumerable.Range(0, 75), i => Assert.Distinct(heard[i..(i + 5)]));
    }

    /// <summary>
    /// The rules give way in order. A song of weight 0 waits while a weighted one is free, but it
    /// is preferred to repeating the last song. The last song repeats when it is alone. An
    /// unconfirmed song is not picked even then, and the answer is null.
    /// </summary>
    [Fact]
    public void ThePickGivesWayRuleByRule()
    {
        RadioSongDefinition Song(float weight, bool confirmed = true) =>
            new() { clip = settings.defaultMenuSong.Clip, raceSelectionWeight = weight, confirmed = confirmed };
        RadioSongDefinition usual = Song(1f), spare = Song(0f);
        RadioSongPicker Of(params RadioSongDefinition[] songs) => new(new RadioSettings { raceSongs = [.. songs] });
        Assert.Equal(usual, Of(spare, usual, null).PickRaceSong(null));
        Assert.Equal(spare, Of(spare, usual).PickRaceSong(usual));
        Assert.Equal(usual, Of(usual).PickRaceSong(usual));
        Assert.Null(Of(Song(1f, confirmed: false)).PickRaceSong(null));
    }
}
