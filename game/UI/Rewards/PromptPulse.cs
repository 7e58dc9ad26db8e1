/*
 * Rewords the prompt through TutorialWords on each enable, starting from the authored text kept at
 * creation, and swings its alpha on unscaled time.
 */
using Vantor.Story;

namespace Vantor.UI.Rewards;

/// <summary>Lets TAP TO CONTINUE breathe.</summary>
public sealed class PromptPulse : Component
{
    [Authored] float promptPulseAmount = 0.18f, promptPulseSpeed = 2.4f;

    Text prompt;
    string words;

    protected override void OnCreate() => words = (prompt = Node.Get<Text>()!).Value;

    protected override void OnEnable() => prompt.Value = TutorialWords.Prompt(words);

    /// <summary>
    /// With the defaults alpha swings between 1 and 0.82, 1.2 times a second.
    /// </summary>
    protected override void OnFrame() =>
        prompt.Alpha = 1f - promptPulseAmount * (0.5f - 0.5f * MathF.Sin(Time.UnscaledNow * promptPulseSpeed * Maths.Pi));
}
