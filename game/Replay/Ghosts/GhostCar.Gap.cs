using Vantor.Race;
using Vantor.Story;

namespace Vantor.Replay;

// How the player does against the ghost, by the time at which each came to the same place.
public sealed partial class GhostCar
{
    /// <summary>The frame in which the ghost passes where the player is now. It moves with him, so no other stretch is mistaken for it.</summary>
    int abreast;

    /// <summary>What is driven is seen one physics step later, and so is the ghost.</summary>
    static float Delay => Time.Step + (StoryRaceContext.Active is { UsesGhost: true } race ? MathF.Max(race.GhostStartDelay, 0f) : 0f);

    /// <param name="seconds">How far the player is behind; below 0 he leads.</param>
    public bool TryGetGap(out float seconds)
    {
        seconds = 0f;
        if (!CanStageFinish || !FinishLineTrigger.IsRunUnderWay || game?.PlayerCar is not { } player) return false;
        Vector3 place = player.Node.Position;
        while (abreast + 1 < run.Frames.Length && MetresSquared(abreast + 1, place) <= MetresSquared(abreast, place)) abreast++;
        while (abreast > 0 && MetresSquared(abreast - 1, place) < MetresSquared(abreast, place)) abreast--;
        float passed = Puppet.Interval(run.FrameInterval) * (abreast + ShareBeyond(abreast, place));
        seconds = FinishLineTrigger.Instance.RunElapsed - Delay - passed;
        return true;
    }

    /// <summary>How far a place lies beyond the frame that is nearest to it, as a share of the ghost's way to the next.</summary>
    float ShareBeyond(int frame, Vector3 place)
    {
        Vector3 here = run.Frames[frame].Position, way = run.Frames[Math.Min(frame + 1, run.Frames.Length - 1)].Position - here;
        return Maths.ClampSigned(Vector3.Dot(place - here, way) / MathF.Max(way.LengthSquared(), float.Epsilon), 0.5f);
    }

    float MetresSquared(int frame, Vector3 place) => Vector3.DistanceSquared(run.Frames[frame].Position, place);
}
