using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

// Which conversations are begun, and how far they are read.
public sealed partial class VantorAnalytics
{
    int dialoguesStarted, openDialogueLine;
    DialogueDefinition? openDialogue;

    void OnDialogueStarted(DialogueDefinition dialogue)
    {
        dialoguesStarted++;
        (openDialogue, openDialogueLine) = (dialogue, 0);
        Track("dialogue_started", ("dialogue_id", Safe(dialogue.Id)), ("line_count", dialogue.Lines.Count), OnScreen);
    }

    void OnDialogueProgressed(DialogueDefinition dialogue, int line) => openDialogueLine = Math.Max(openDialogueLine, line + 1);

    // One that is no longer the open one was read to its end, which began the next.
    void OnDialogueFinished(DialogueDefinition dialogue)
    {
        int viewed = dialogue == openDialogue ? openDialogueLine : dialogue.Lines.Count;
        Track("dialogue_completed", ("dialogue_id", Safe(dialogue.Id)), ("line_count", dialogue.Lines.Count), ("lines_viewed", viewed));
        if (dialogue == openDialogue) (openDialogue, openDialogueLine) = (null, 0);
        RefreshUserProperties();
    }
}
