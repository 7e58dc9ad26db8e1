using Vantor.UI.Widgets;

namespace Vantor.Story.Dialogue;

// What was just won or done is seen, and named, before anybody stands in front of it.
public sealed partial class DialogueUIController
{
    const float OpeningOverlap = 0.08f;    // the box comes in as the last of the letters go

    [Authored] CalledTitle opening;

    void BeginOpening()
    {
        string car = CarInventory.ActiveCarDefinition?.DisplayName ?? "";
        opening.Call(dialogue.OpeningNote, dialogue.Opening.Replace("{CAR}", car), ReducedMotion);
        phase = Phase.Opening;
    }

    void TickOpening(float dt)
    {
        opening.Tick(dt);
        if (phase == Phase.Opening && opening.SecondsLeft <= OpeningOverlap) phase = Phase.FadingIn;
    }
}
