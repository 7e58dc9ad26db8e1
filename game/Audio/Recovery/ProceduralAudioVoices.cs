/*
 * Keeps the registry that CarAudioRecovery walks; All is a live view of the list, not a copy.
 */
namespace Vantor.Audio;

/// <summary>The watched voices that are enabled now.</summary>
public static class ProceduralAudioVoices
{
    static readonly List<IProceduralAudioVoice> voices = [];

    public static IReadOnlyList<IProceduralAudioVoice> All => voices;

    public static void Register(IProceduralAudioVoice voice)
    {
        // A voice registered twice is held once, so one Unregister removes it.
        if (!voices.Contains(voice)) voices.Add(voice);
    }

    public static void Unregister(IProceduralAudioVoice voice) => voices.Remove(voice);

    public static void ResetStatics() => voices.Clear();
}
