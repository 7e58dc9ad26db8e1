using Vantor.Car.Preview;

namespace Vantor.Places;

/// <summary>Lets the bands of light on the cars of a still stage glide to and fro, so that their paint lives.</summary>
public sealed class GlidingReflections : Component
{
    [Authored] float reach = 0.3f, seconds = 9f;

    protected override void OnLateFrame() => StageReflections.Glide(reach * MathF.Sin(Time.UnscaledNow * Maths.Tau / seconds));

    protected override void OnDisable() => StageReflections.Glide(0f);
}
