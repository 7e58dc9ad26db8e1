using Vantor.Audio.Synth;

namespace Vantor.Bakery.Music;

/// <summary>Renders a ".song" text: a song to a streamed clip, a sting to an ordinary one.</summary>
public sealed class SongRecipe : ContentRecipe
{
    // A song takes a quarter of a gigabyte while it is rendered.
    static readonly SemaphoreSlim studios = new(3);

    public override string Ending => ".song";
    public override string[] Code => ["bakery/Music", "engine/Sound/Signal"];

    public static Stereo Render(Song song)
    {
        Stereo mix = new Mixer(song, Arranger.Arrange(song)).Mix();
        Master.Finish(song, mix);
        return mix;
    }

    public override void Build(ContentJob job)
    {
        studios.Wait();
        try
        {
            Song song = SongReader.Read(job.ReadText(SongReader.StudioFile) ?? "", job.File, job.Text);
            Stereo sound = Render(song);
            if (song.Use == SongUse.Sting) AudioClip.Write(job, job.AssetPath, sound.Channels);
            else AudioClip.WriteStreamed(job, job.AssetPath, sound.Left, sound.Right);
        }
        catch (LineFault fault)
        {
            job.Fault(fault.File, fault.Line, fault.Message);
        }
        finally
        {
            studios.Release();
        }
    }
}
