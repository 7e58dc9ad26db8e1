using Vantor.Race;
using Vantor.Story;

namespace Vantor.Replay;

// How the player does against the ghost, by the time at which each came to the same place.
public sealed partial class GhostCar
{
    /// <summary>The frame in which the ghost passes where the player is now. It moves with him, so no other stretch is mistaken for it.</summary>
    int abreast;

    static float HeadStart => StoryRaceContext.Active is { UsesGhost: true } race ? MathF.Max(race.GhostStartDelay, 0f) : 0f;

    /// <param name="seconds">How far the player is behind; below 0 he leads.</param>
    public bool TryGetGap(out float seconds)
    {
        seconds = 0f;
        if (!CanStageFinish || !FinishLineTrigger.IsRunUnderWay || game?.PlayerCar is not { } player) return false;
        Vector3 place = player.Node.Position;
        while (abreast + 1 < run.Frames.Length && MetresSquared(abreast + 1, place) <= MetresSquared(abreast, place)) abreast++;
        while (abreast > 0 && MetresSquared(abreast - 1, place) < MetresSquared(abreast, place)) abreast--;
        seconds = FinishLineTrigger.Instance.RunElapsed - HeadStart - abreast * Puppet.Interval(run.FrameInterval);
        return true;
    }

    float MetresSquared(int frame, Vector3 place) => Vector3.DistanceSquared(run.Frames[frame].Position, place);
}
