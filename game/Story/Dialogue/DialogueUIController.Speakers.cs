namespace Vantor.Story.Dialogue;

// Who stands where.
public sealed partial class DialogueUIController
{
    [Authored] UiRect leftBodyRoot, rightBodyRoot;
    [Authored] OpacityGroup leftBodyGroup, rightBodyGroup;
    [Authored] Image leftBodyImage, rightBodyImage;
    [Authored] string missingArtwork = "";    // a path, loaded on use

    readonly Dictionary<CharacterDefinition, DialogueSide> assignedSides = [];
    BodySlot left, right;
    DialogueSide activeSide;

    public DialogueSide ActiveSide => activeSide;

    internal BodySlot SlotOn(DialogueSide side) => side == DialogueSide.Right ? right : left;

    void KeepSpeakersOf(DialogueDefinition next)
    {
        foreach (BodySlot slot in (ReadOnlySpan<BodySlot>)[left, right])
        {
            if (slot.Shown == null) continue;
            if (next.lines.Exists(line => line.Speaker == slot.Shown)) slot.Leaving = false;
            else SendOff(slot);
        }
    }

    void SendOff(BodySlot slot)
    {
        assignedSides.Remove(slot.Shown!);
        slot.Leaving = true;
    }

    void SendOffAll()
    {
        if (left.Shown != null) SendOff(left);
        if (right.Shown != null) SendOff(right);
    }

    DialogueSide ResolveSide(DialogueLine line)
    {
        if (line.Side != DialogueSide.Auto) return assignedSides[line.Speaker] = line.Side;
        if (assignedSides.TryGetValue(line.Speaker, out var known)) return known;
        bool goesRight = assignedSides.ContainsValue(DialogueSide.Left) && !assignedSides.ContainsValue(DialogueSide.Right);
        return assignedSides[line.Speaker] = goesRight ? DialogueSide.Right : DialogueSide.Left;
    }

    void UpdateSpeakerArt(DialogueLine line)
    {
        activeSide = line.Speaker == null ? DialogueSide.Auto : ResolveSide(line);
        if (line.Speaker is not { } speaker)
        {
            if (line.Alone) SendOffAll();
            return;
        }
        BodySlot slot = SlotOn(activeSide), other = slot == left ? right : left;
        slot.Show(speaker, line.Mood, missingArtwork, line.PortraitFx == DialoguePortraitFx.Silhouette);
        if (other.Shown == speaker) other.Leaving = true;
        else if (line.Alone && other.Shown != null) SendOff(other);
    }
}
