namespace Vantor.Race;

public enum DriftBattleRunState { Waiting, Running, Finished, Invalid }

/// <summary>How the car stands to its last slide: none to speak of, still in it, or just out of it.</summary>
public enum DriftBattleLink { None, Held, Neutral }

/// <summary>One step of a judged car.</summary>
/// <param name="BodyAngle">The side of its sign is the side of the slide.</param>
public readonly record struct DriftBattleFrame(
    float Distance, float Lateral, float BodyAngle, float SpeedMs, bool WallScraping, float Dt);

/// <summary>What the referee called, by the judge's clock.</summary>
public readonly record struct DriftBattleEvent(string Text, float Time);

/// <summary>A run out of 100, in four parts less what was lost.</summary>
public readonly record struct DriftBattleRating(float Commitment, float Angle, float Pace, float Flow, float Penalties)
{
    public float Earned => Commitment + Angle + Pace + Flow;
    public float Total => Maths.Clamp(Earned - Penalties, 0f, 100f);
}
