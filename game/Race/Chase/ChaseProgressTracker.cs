namespace Vantor.Race;

/// <summary>Follows a car round a loop, and counts the metres that it really drove forwards.</summary>
public struct ChaseProgressTracker
{
    public float Wrapped { get; private set; }
    public float Unwrapped { get; private set; }
    public float ForwardTravel { get; private set; }
    public bool Initialized { get; private set; }

    public void Reset(float wrapped)
    {
        Rebase(wrapped);
        ForwardTravel = 0f;
    }

    /// <summary>After a teleport: the travel so far is kept.</summary>
    public void Rebase(float wrapped) => (Wrapped, Unwrapped, Initialized) = (wrapped, wrapped, true);

    public void Sample(float wrapped, float length, float maximumStep)
    {
        if (!Initialized) Reset(wrapped);
        ForwardTravel = ChaseLoopMath.AccumulateForward(Wrapped, wrapped, ForwardTravel, length, maximumStep);
        (Unwrapped, Wrapped) = (ChaseLoopMath.Unwrap(Wrapped, wrapped, Unwrapped, length), wrapped);
    }
}
