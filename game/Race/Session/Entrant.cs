using Vantor.AI;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>One car in the race.</summary>
public sealed class Entrant
{
    const float LeastStep = 0.001f;

    // When the car came by each metre of its way.
    readonly List<float> passings = [];

    public CarController_V2 Car;

    /// <summary>None for the player and for cars without a driver.</summary>
    public BotDriver? Bot;
    public bool IsPlayer;
    public string Name;
    public float GridDistance, GridLateral;

    /// <summary>Where on the road the car was when its progress was last counted.</summary>
    public float PreviousDistance;

    /// <summary>Metres driven forward since the start line; negative behind it.</summary>
    public float Progress;

    public void ForgetPassings(float runMetres)
    {
        passings.Clear();
        passings.EnsureCapacity((int)runMetres + 1);
    }

    /// <param name="driven">The metres of the step that ends now.</param>
    public void NotePassings(float now, float driven)
    {
        float stepMetres = MathF.Max(driven, LeastStep);
        while (passings.Count <= Progress) passings.Add(now - Time.Step * MathF.Min(1f, (Progress - passings.Count) / stepMetres));
    }

    /// <summary>How long ago the car was there. What was behind it at the start counts as passed then.</summary>
    public float SecondsSince(float metre, float now)
    {
        if (passings.Count == 0) return now;
        int before = Math.Clamp((int)metre, 0, passings.Count - 1);
        (float next, float passed) = before + 1 < passings.Count ? (before + 1, passings[before + 1]) : (Progress, now);
        return now - Maths.Lerp(passings[before], passed, Maths.InverseLerp(before, next, metre));
    }
}

/// <summary>One line of the results. The time is 0 for a car that did not finish.</summary>
/// <param name="Behind">The metres to the winner when the race ended.</param>
public readonly record struct ResultEntry(string Name, bool IsPlayer, bool Finished, float Time, float Behind = 0f);

/// <summary>The opponent nearest behind the player. It closes in at a positive speed; lateral is measured from the player.</summary>
public readonly record struct RearThreatInfo(BotDriver Bot, float GapMetres, float ClosingSpeed, float Lateral);
