/*
 * Turns each sound text into audio clips, reading it together with the shared recipes. Build
 * parses both into one dictionary, bakes each sound that has a loudness through BakeTakes, and for
 * the cues also writes a library that ties the clips to cues. A LineFault from parsing or baking
 * ends the build of that text and is reported at its own file and line.
 */
using Vantor.Audio;
using Vantor.Audio.Synth;

namespace Vantor.Bakery.Sound;

/// <summary>Bakes each clip of a ".sounds" text to "Sounds/" and its name. The text of the cues also gives their library.</summary>
public sealed class ClipRecipe : ContentRecipe
{
    public const string SharedFile = "Sounds/recipes.sounds", CuesFile = "Sounds/cues.sounds";

    public override string Ending => ".sounds";

    public override string[] Code =>
    [
        "bakery/Sound/ClipRecipe.cs", "bakery/Sound/ClipBaker.cs", "bakery/Sound/ClipLayer.cs", "bakery/Sound/SoundLine.cs",
        "bakery/Sound/SoundScript.cs", "engine/Sound/Signal",
    ];

    // Cars and levels refer to clips.
    public override int Stage => -1;

    public override void Build(ContentJob job)
    {
        // The shared text gives no clips of its own. A sound with "lufs" in it would be baked
        // along with every other text, as the filter below looks at the merged dictionary.
        if (job.File == SharedFile) return;
        try
        {
            // The shared text is read first, so a name used in both is faulted at the line of this
            // job's text.
            Dictionary<string, SoundScript> sounds =
                SoundScript.ReadAll((SharedFile, job.ReadText(SharedFile) ?? ""), (job.File, job.Text));
            var baked = sounds.Values.Where(sound => sound.IsClip).ToDictionary(sound => sound, sound => BakeTakes(job, sounds, sound));
            if (job.File != CuesFile) return;
            job.Write(UIAudioLibrary.ResourcePath, new UIAudioLibrary { entries = [.. baked.Select(cue => EntryOf(cue.Key, cue.Value))] });
        }
        catch (LineFault fault)
        {
            job.Fault(fault.File, fault.Line, fault.Message);
        }
    }

    static AudioClip[] BakeTakes(ContentJob job, Dictionary<string, SoundScript> sounds, SoundScript sound) =>
    [
        .. Enumerable.Range(1, sound.Takes)
            .Select(take => AudioClip.Write(job, "Sounds/" + sound.NameOfTake(take), ClipBaker.Bake(sounds, sound.Name, take))),
    ];

    static UIAudioLibrary.CueEntry EntryOf(SoundScript sound, AudioClip[] takes)
    {
        if (!Enum.TryParse(sound.Name, out UICue cue)) throw sound.Head.Fault($"the game has no cue '{sound.Name}'");
        var entry = new UIAudioLibrary.CueEntry { cue = cue, clips = takes, pitchJitter = sound.Head.Get("jitter") };
        // Reads the entry's own cooldown as the fallback, so a sound without the key keeps the
        // library's default.
        entry.cooldown = sound.Head.Get("cooldown", entry.cooldown);
        return entry;
    }
}
