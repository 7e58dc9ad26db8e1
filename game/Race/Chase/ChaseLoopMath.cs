namespace Vantor.Race;

/// <summary>Distances round a loop. Without a length, the road is a straight line.</summary>
public static class ChaseLoopMath
{
    const float ShortestLoop = 0.0001f;

    public static float Wrap(float distance, float length) => length <= ShortestLoop ? distance : Maths.Repeat(distance, length);

    /// <summary>The shorter way round; exactly half a loop away counts as ahead.</summary>
    public static float SignedGap(float from, float to, float length)
    {
        if (length <= ShortestLoop) return to - from;
        float half = length / 2f, gap = Wrap(to - from + half, length) - half;
        return Maths.Approximately(gap, -half) ? half : gap;
    }

    public static float ForwardGap(float from, float to, float length) => MathF.Max(0f, Wrap(to - from, length));

    public static float RivalLead(float playerDistance, float rivalDistance, float length) =>
        MathF.Max(0f, SignedGap(playerDistance, rivalDistance, length));

    public static float Unwrap(float previousWrapped, float currentWrapped, float previousUnwrapped, float length) =>
        previousUnwrapped + SignedGap(previousWrapped, currentWrapped, length);

    /// <summary>Steps backwards, and jumps, add nothing.</summary>
    public static float AccumulateForward(float previousWrapped, float currentWrapped, float accumulated, float length, float maximumStep)
    {
        float step = SignedGap(previousWrapped, currentWrapped, length);
        return step > 0f && step <= MathF.Max(1f, maximumStep) ? accumulated + step : accumulated;
    }
}
