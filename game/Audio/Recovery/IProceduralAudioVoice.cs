namespace Vantor.Audio;

/// <summary>A sound of a car that is made or shaped in a filter, and that <see cref="CarAudioRecovery"/> watches over.</summary>
public interface IProceduralAudioVoice
{
    bool IsFilterExpectedToRun { get; }
    double SecondsSinceFilterCallback { get; }

    /// <summary>So that a voice which was not expected to run does not count as stalled when it starts.</summary>
    void PrimeHeartbeat();

    void RestartPlayback();

    void RecoverAfterAudioReset();
}
