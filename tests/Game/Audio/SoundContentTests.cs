/*
 * Measures the game's finished clips and songs, and runs the text formats they are made from. The
 * clip tests load a sound, read its samples and unload it again before judging them. The format
 * tests bake or render a tiny script to check its loudness, or add one bad line to a good script
 * and expect a fault that names the file and that line. Other tests compare whole folders with the
 * lists and dialogues that use them, so that neither side has something the other lacks.
 */
using Vantor.Audio;
using Vantor.Audio.Synth;
using Vantor.Bakery.Music;
using Vantor.Bakery.Sound;
using Vantor.Engine.Signal;

namespace Vantor.Tests;

public class SoundContentTests : SceneTest
{
    const string Tune = """
        song "Test" by "Test"
        use sting
        key A minor
        part lead brassLead
        chords main Am
        tune call A4:4 C5 E5 A5
        section all 1 main lead=call
        order all

        """;

    static string Text(string file) => File.ReadAllText(Assets.Locate(file));

    static Song ReadSong(string file, string text) => SongReader.Read(Text(SongReader.StudioFile), file, text);

    [Fact]
    public void EveryClipStaysUnderFullScaleAndEveryLoopClosesWithoutASeam()
    {
        AudioClip[] clips = Assets.LoadAll<AudioClip>("Sounds");
        Assert.NotEmpty(clips);
        Assert.All(clips, clip =>
        {
            float[][] channels = clip.ReadChannels();
            clip.UnloadAudioData();
            Assert.InRange(Measure.PeakDb(channels), -40f, -1f);
            // Ends the check for this clip only. Loops are known by their names, so a new loop
            // named otherwise is not tested for a seam.
            if (!clip.Name.StartsWith("Bed") && !clip.Name.EndsWith("Loop") && clip.Name != "TyreSqueal") return;

            // A seam reaches higher than the sound itself does anywhere else.
            const int Side = 48000;
            // The last second's worth of samples is followed by the first, as in playback, which
            // puts the seam at index Side. Above 12 kHz a jump between samples stands out from the
            // sound.
            float[] high = Measure.HighPassed([.. channels[0][^Side..], .. channels[0][..Side]], 12000f);
            // The loudest point from 8 samples before the seam to 24 after it may exceed the rest
            // by 1 dB. The rest leaves out 200 samples on both sides of the seam and at the start,
            // where the filter sets in.
            Assert.True(Measure.PeakDb(high[(Side - 8)..(Side + 24)])
                <= Measure.PeakDb(high[200..(Side - 200)], high[(Side + 200)..]) + 1f);
        });
    }

    [Fact]
    public void SlidingTyresKeepTheirPitch()
    {
        const int Window = 4096;
        // Turns a frequency into its place in the spectrum. At 48000 samples a second, 650 Hz is
        // 650 * 4096 / 48000 = bin 55 and 920 Hz is bin 78.
        static int BinOf(float hz) => (int)(hz * Window / AudioSystem.SampleRate);
        AudioClip clip = Assets.Load<AudioClip>("Sounds/TyreSqueal");
        float[] squeal = clip.ReadChannels()[0];
        clip.UnloadAudioData();
        for (int start = 0; start + Window <= squeal.Length; start += Window)
        {
            double[] powers = Measure.Frame(squeal, start, Window, Window)[..BinOf(1300f)];
            // The strongest bin between 400 and 1300 Hz must lie between 650 and 920 Hz in each
            // full window. Rumble below 400 Hz is not considered.
            Assert.InRange(Array.IndexOf(powers, powers[BinOf(400f)..].Max()), BinOf(650f), BinOf(920f));
        }
    }

    // It warns 0.4 s ahead, and lower down engines and song cover it.
    [Fact]
    public void ARivalsNitroIsHeardBeforeItPushes()
    {
        AudioClip clip = Assets.Load<AudioClip>("Sounds/NitroWindUp");
        // The first 0.2 s, half of the warning time.
        float[] beginning = clip.ReadChannels()[0][..(AudioSystem.SampleRate / 5)];
        clip.UnloadAudioData();
        Assert.InRange(Loudness.Mean(Measure.HighPassed(beginning, 2000f)), -25f, -18f);
    }

    [Fact]
    public void ALongClipThatStaysOnTheDiskSoundsAsItDoesFromMemory()
    {
        AudioClip clip = Assets.Load<AudioClip>("Sounds/CallTempleBell_1");
        clip.LoadAudioData(forLong: true);
        float[][] fromDisk = clip.ReadChannels();
        // Unloading in between makes the second load a fresh one, so that the two ways of loading
        // are really compared.
        clip.UnloadAudioData();
        clip.LoadAudioData();
        Assert.Equal(clip.ReadChannels(), fromDisk);
        clip.UnloadAudioData();
    }

    /// <summary>
    /// An entry counts only if none of its clips is missing or empty. Both sides are sorted, so a
    /// cue without an entry fails and so does a cue listed twice.
    /// </summary>
    [Fact]
    public void EveryCueHasItsClips() => Assert.Equal(
        Enum.GetValues<UICue>(),
        Assets.Load<UIAudioLibrary>(UIAudioLibrary.ResourcePath).Entries.Where(entry => entry.clips.All(clip => clip?.Length > 0f))
            .Select(entry => entry.cue).Order());

    [Fact]
    public void AClipComesOutAsLoudAsItsTextAsks()
    {
        // Names differ by case: the lower-case sound serves as the instrument that Ping plays, and
        // Ping carries the loudness to be met.
        var sounds = SoundScript.ReadAll(("a.sounds", "sound ping; tone x1 decay=.3\nsound Ping lufs=-24 room=.2; ping A4 E5 every=.05"));
        Assert.Equal(-24f, Loudness.Burst(ClipBaker.Bake(sounds, "Ping")), 0.1f);
    }

    [Theory]
    [InlineData("tone 440 colour=3")]
    [InlineData("tone H4")]
    [InlineData("tone 440 decay=slow")]
    [InlineData("tone 440 decay=0")]
    [InlineData("tone 440 at=20")]
    [InlineData("nobody A4")]
    [InlineData("sound Ping")]
    public void AFaultInAClipsTextNamesItsLine(string line)
    {
        LineFault fault = Assert.Throws<LineFault>(() =>
            ClipBaker.Bake(SoundScript.ReadAll(("a.sounds", $"# A test.\nsound Ping lufs=-20; tone 440\n{line}")), "Ping"));
        Assert.Equal(("a.sounds", 3), (fault.File, fault.Line));
    }

    [Fact]
    public void EverySongOfTheRadioIsPlayableAndHasNoWrongNote()
    {
        RadioSettings radio = RadioSettings.LoadDefault();
        // A song in the folder that neither list holds makes the counts differ.
        Assert.Equal(Assets.PathsIn("Radio/Songs").Length, radio.menuSongs.Count + radio.raceSongs.Count);
        Assert.All(radio.menuSongs.Concat(radio.raceSongs), entry =>
        {
            Song song = ReadSong(entry.Id, Text(entry.Clip.AssetPath + ".song"));
            Assert.True(entry.IsPlayable && entry.Clip.IsStreamed);
            // The song's text and its entry must agree, and a song marked for races must be in the
            // race list and no other song may be.
            Assert.Equal((song.Title, song.Artist, song.Use == SongUse.Race), (entry.Title, entry.Artist, radio.raceSongs.Contains(entry)));
            Assert.Empty(new SongLint(song, Arranger.Arrange(song)).Faults());
            // The notes of the interface cues, moved by the entry's semitones, must fall in the
            // song's key. With 3, for example, D becomes F.
            Assert.All(["D", "E", "F#", "A", "B"], cue => Assert.True(song.Key.Has(Pitches.ReadClass(cue, out _) + entry.cueSemitones)));
        });
    }

    /// <summary>
    /// Compares both ways: a sting that no dialogue line uses fails, and so does a line whose sting
    /// lies outside the folder. Lines without a sting drop out as nulls.
    /// </summary>
    [Fact]
    public void EveryStingIsHeardInSomeConversation() => Assert.Equal(
        Assets.PathsIn("Music/Stings").Order(),
        Assets.LoadAll<DialogueDefinition>("Dialogues").SelectMany(dialogue => dialogue.Lines)
            .Select(line => line.Sting?.AssetPath).OfType<string>().Distinct().Order());

    [Fact]
    public void ASongIsMasteredToItsLoudness()
    {
        Stereo sound = SongRecipe.Render(ReadSong("test.song", Tune));
        // The loudness is built from cells of 480 samples, the same size in both calls.
        Assert.Equal(-24f, Loudness.Integrated(Loudness.Cells(sound.Left, sound.Right, 480), 480), 0.3f);
        Assert.InRange(Measure.PeakDb(sound.Channels), -20f, -1.2f);
    }

    [Theory]
    [InlineData("tune short A4:4 C5")]
    [InlineData("chords odd Hm")]
    [InlineData("pattern odd X---X---X---X--?")]
    [InlineData("beat odd kick=X...X...X...X..?")]
    [InlineData("section more like all lead.open=low..high")]
    [InlineData("section more like all lead=call+x")]
    [InlineData("section more like all bars=many")]
    [InlineData("part more brassLead wave Wobbly")]
    [InlineData("use party")]
    [InlineData("tempo")]
    [InlineData("order nothing")]
    public void AFaultInASongsTextNamesItsLine(string line)
    {
        LineFault fault = Assert.Throws<LineFault>(() => ReadSong("test.song", Tune + line));
        Assert.Equal(("test.song", 9), (fault.File, fault.Line));
    }
}
