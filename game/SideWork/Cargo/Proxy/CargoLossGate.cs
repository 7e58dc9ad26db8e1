namespace Vantor.Story;

/// <summary>Decides, without being fooled by a bounce, that a piece has come off its deck.</summary>
public struct CargoLossGate
{
    const float EdgeMargin = 0.01f, BelowEdge = -0.05f, FarBelow = -0.5f, ShortestDebounce = 0.02f;

    float fallenSeconds, unsupportedSeconds;

    public bool Lost { get; private set; }

    public void Reset() => this = default;

    /// <summary>True only in the step in which the piece is lost. Its pose is from the deck's centre.</summary>
    public bool Tick(
        Vector3 center, Quaternion rotation, Vector3 halfBody, Vector2 halfDeck, bool unsafeSupport, float dt,
        float fallDebounce, float supportDebounce)
    {
        if (Lost || !CargoMath.Finite(center, rotation) || !halfBody.IsFinite() || !CargoMath.ValidStep(dt)) return false;
        Vector3 reach = halfBody.X * Vector3.Abs(rotation.Right) + halfBody.Y * Vector3.Abs(rotation.Up)
            + halfBody.Z * Vector3.Abs(rotation.Forward);
        bool off = MathF.Abs(center.X) > halfDeck.X + reach.X + EdgeMargin || MathF.Abs(center.Z) > halfDeck.Y + reach.Z + EdgeMargin;
        bool fallen = (off && center.Y < BelowEdge) || center.Y + reach.Y < FarBelow;
        fallenSeconds = fallen ? fallenSeconds + dt : 0f;
        unsupportedSeconds = unsafeSupport ? unsupportedSeconds + dt : 0f;
        return Lost = fallenSeconds >= MathF.Max(fallDebounce, ShortestDebounce)
            || unsupportedSeconds >= MathF.Max(supportDebounce, ShortestDebounce);
    }
}
