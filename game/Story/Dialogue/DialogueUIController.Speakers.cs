/*
 * Gives each speaker a side and a body slot, and sends off those who are no longer wanted.
 * UpdateSpeakerArt resolves the side for a line, moves a different occupant to the spare slot
 * behind it and shows the speaker in front. The sides are remembered in assignedSides until a
 * speaker is sent off or the overlay closes, so somebody who merely gave way comes back to the
 * same side.
 */
namespace Vantor.Story.Dialogue;

// Who stands where.
public sealed partial class DialogueUIController
{
    [Authored] UiRect leftBodyRoot, rightBodyRoot;
    [Authored] OpacityGroup leftBodyGroup, rightBodyGroup;
    [Authored] Image leftBodyImage, rightBodyImage;
    [Authored] string missingArtwork = "";    // a path, loaded on use

    readonly Dictionary<CharacterDefinition, DialogueSide> assignedSides = [];
    BodySlot[] slots;    // left and right; then whoever gave way there to somebody else, while they step off
    DialogueSide activeSide;

    public DialogueSide ActiveSide => activeSide;

    /// <summary>
    /// Auto falls to the left slot, so a caller must rule it out when nobody speaks.
    /// </summary>
    internal BodySlot SlotOn(DialogueSide side) => slots[side == DialogueSide.Right ? 1 : 0];

    void KeepSpeakersOf(DialogueDefinition next)
    {
        foreach (BodySlot slot in slots.AsSpan(0, 2))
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
        foreach (BodySlot slot in slots.AsSpan(0, 2))
            if (slot.Shown != null) SendOff(slot);
    }

    DialogueSide ResolveSide(DialogueLine line)
    {
        if (line.Side != DialogueSide.Auto) return assignedSides[line.Speaker] = line.Side;
        if (assignedSides.TryGetValue(line.Speaker, out var known)) return known;
        // The right is chosen just when the left alone is taken; with both taken, the newcomer
        // goes left.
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
        // Whoever stood behind a narrator's picture is gone when it opens.
        if (SlotOn(activeSide).Shown is { } before && before != speaker && !told.IsShown) GiveWay(activeSide == DialogueSide.Right ? 1 : 0);
        BodySlot slot = SlotOn(activeSide), other = SlotOn(activeSide == DialogueSide.Right ? DialogueSide.Left : DialogueSide.Right);
        slot.Show(speaker, line.Mood, missingArtwork, line.PortraitFx == DialoguePortraitFx.Silhouette);
        // The speaker has changed sides: the old body leaves, but the assignment stays, as it
        // already names the new side.
        if (other.Shown == speaker) other.Leaving = true;
        else if (line.Alone && other.Shown != null) SendOff(other);
    }

    void GiveWay(int side)
    {
        // Marked before the swap, since slots[side] is another slot after it; the right side
        // trades 1 for 3.
        slots[side].Leaving = true;
        (slots[side], slots[side + 2]) = (slots[side + 2], slots[side]);
    }
}
