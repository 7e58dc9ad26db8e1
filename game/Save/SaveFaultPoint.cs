namespace Vantor.Save;

/// <summary>The moments of a commit at which a test can cut the power.</summary>
public enum SaveFaultPoint
{
    BeforeCandidateWrite,
    DuringCandidateWrite,
    AfterCandidateWrite,
    AfterVerification,
    DuringRotation,
    BeforePromotion,
}

/// <summary>Stands for a crash: it leaves a commit at once, and nothing is cleaned up after it.</summary>
public sealed class SaveFaultInjectedException(SaveFaultPoint point) : IOException($"Injected save fault at {point}")
{
    public SaveFaultPoint Point { get; } = point;
}
