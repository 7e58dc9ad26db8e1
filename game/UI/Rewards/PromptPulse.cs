using Vantor.Engine.UI;

namespace Vantor.UI.Rewards;

/// <summary>Lets TAP TO CONTINUE breathe.</summary>
public sealed class PromptPulse : Component
{
    [Authored] float promptPulseAmount = 0.18f, promptPulseSpeed = 2.4f;

    Graphic prompt;

    protected override void OnCreate() => prompt = Node.Get<Graphic>();

    protected override void OnFrame() =>
        prompt.Alpha = 1f - promptPulseAmount * (0.5f - 0.5f * MathF.Sin(Time.UnscaledNow * promptPulseSpeed * Maths.Pi));
}
