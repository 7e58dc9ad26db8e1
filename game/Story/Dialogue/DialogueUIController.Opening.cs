using Vantor.Audio;
using Vantor.Data;
using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.UI.Widgets;

namespace Vantor.Story.Dialogue;

// What was just won or done is seen, and named, before anybody stands in front of it.
public sealed partial class DialogueUIController
{
    const float OpeningInSeconds = 0.35f, OpeningOutSeconds = 0.3f, OpeningSeconds = 2.8f;
    const float ShortestOpening = 0.6f;    // the press that bought the thing does not skip it
    const float OpeningOverlap = 0.08f;    // the box comes in as the last of the letters go

    [Authored] OpacityGroup openingGroup;
    [Authored] ArcadeText openingTitle;
    [Authored] Text openingNote;
    [Authored] UiRect openingRule;

    float openingAge = -1f;

    void BeginOpening()
    {
        string car = CarInventory.ActiveCarDefinition?.DisplayName ?? "";
        openingTitle.Text = dialogue.Opening.Replace("{CAR}", car).ToUpperInvariant();
        openingNote.Value = dialogue.OpeningNote;
        (phase, openingAge, openingGroup.Node.Active) = (Phase.Opening, 0f, true);
        PoseOpening();
    }

    void LeaveOpening() => openingAge = Math.Max(openingAge, OpeningSeconds - OpeningOutSeconds);

    void TickOpening(float dt)
    {
        if (openingAge < 0f) return;
        if (openingAge == 0f) UIAudio.Play(UICue.Milestone);
        openingAge += dt;
        if (phase == Phase.Opening && openingAge >= OpeningSeconds - OpeningOverlap)
        {
            phase = Phase.FadingIn;
            UIAudio.Play(UICue.DialogueOpen);
        }
        if (openingAge >= OpeningSeconds) HideOpening();
        else PoseOpening();
    }

    void PoseOpening()
    {
        float entered = Easing.OutCubic(Maths.Clamp01(openingAge / OpeningInSeconds));
        openingGroup.Alpha = Math.Min(entered, (OpeningSeconds - openingAge) / OpeningOutSeconds);
        openingTitle.Node.LocalScale = new Vector3(ReducedMotion ? 1f : 1.35f - 0.35f * entered);
        openingRule.Node.LocalScale = new Vector3(Easing.OutCubic(Maths.Clamp01(openingAge / (2f * OpeningInSeconds))), 1f, 1f);
    }

    void HideOpening() => (openingAge, openingGroup.Node.Active) = (-1f, false);
}
