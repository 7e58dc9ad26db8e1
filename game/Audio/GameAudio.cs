namespace Vantor.Audio;

/// <summary>The sound services that live as long as the game does.</summary>
public static class GameAudio
{
    /// <summary>Once the first scene has loaded; each waits until the boot scene is gone.</summary>
    public static void Install()
    {
        GameAudioSettings.Apply();
        AudioAreaTracker.Install();
        AmbienceController.Install();
        NitroAudioOverlay.Install();
        RadioController.Install();
        RadioNowPlayingPresenter.Install();
    }
}
