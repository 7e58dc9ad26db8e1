using Vantor.Audio;

namespace Vantor.Tools;

/// <summary>Another subject with the radio's card over it, which pictures otherwise never show. Option: --song ID.</summary>
public sealed class RadioCardSubject : IPictureSubject
{
    public string Name => "radio";
    public string Example => "drive:vuzezad-s1+3s";

    public Texture Draw(string what, Arguments arguments)
    {
        PictureCommand.Draw(what, arguments);
        using var recording = new AudioRecording();
        GameAudio.Install();
        GameLoop.Advance();
        if (!RadioController.Instance.PlaySongById(arguments.Get("song", "city-after-six")))
            throw new UsageException("There is no such song.");
        GameLoop.AdvanceFor(1f);
        return Pictures.Capture();
    }
}
