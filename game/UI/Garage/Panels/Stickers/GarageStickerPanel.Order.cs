/*
 * Keeps a mirrored twin in step with the sticker being edited and moves that sticker through the
 * order of layers. twin and selected are indices into the renderer's placements, so each change to
 * that list has to set them right. twin is None while there is no twin.
 */
using Vantor.Audio;
using Vantor.Data;

namespace Vantor.UI.Garage;

// The twin on the car's other side, and which sticker lies on which.
public sealed partial class GarageStickerPanel
{
    /// <summary>
    /// Compared with a squared distance, so two directions are the same up to 0.00001 apart.
    /// </summary>
    const float SamePlaceSquared = 1e-10f;

    bool bothSides;

    void ToggleBothSides()
    {
        if (!editingNew || (!bothSides && RefusesMore())) return;
        bothSides = !bothSides;
        if (bothSides) UpdateTwin();
        else RemoveTwin();
        Sync();
    }

    void UpdateTwin()
    {
        if (!bothSides || Edited is not { } placement) return;
        DecalPlacement mirrored = placement.MirroredTwin();
        // Letters take over the flip of the sticker itself instead of the one MirroredTwin gave
        // them, so both sides read the same way.
        if (EditedSticker is { HasLetters: true }) mirrored.FlipHorizontal = placement.FlipHorizontal;
        if (Renderer.PlacementAt(twin) is not { } standing)
        {
            twin = Renderer.Add(mirrored);
            return;
        }
        mirrored.CopyTo(standing);
        Renderer.Rebuild(twin);
    }

    void RemoveTwin()
    {
        if (twin >= 0)
        {
            Renderer.RemoveAt(twin);
            // Removing an entry moves all later ones down by one: with the twin at 2 and the
            // selection at 3, the selection becomes 2.
            if (twin < selected) selected--;
        }
        twin = None;
    }

    /// <summary>The topmost goes to the bottom, any other to the top.</summary>
    void ToggleLayer()
    {
        if (Edited == null || Renderer is not { Count: > 1 } renderer) return;
        // Moving the sticker can shift the twin's index, so a copy is kept by which the twin is
        // found again afterwards.
        DecalPlacement other = renderer.PlacementAt(twin)?.Copy();
        MoveTo(selected == renderer.Count - 1 ? 0 : renderer.Count - 1);
        twin = other == null ? None : renderer.Placements.Index().FirstOrDefault(entry => IsSame(entry.Item, other), (None, null)).Index;
        UIAudio.Play(UICue.Press);
        Sync();
    }

    void MoveTo(int index)
    {
        List<DecalPlacement> order = [.. Renderer.Placements];
        DecalPlacement placement = order[selected];
        order.RemoveAt(selected);
        // The index counts in the list without the sticker. Among four, moving entry 1 to index 3
        // puts it last, and the two above it slide down.
        order.Insert(index, placement);
        Renderer.SetPlacements(order);
        selected = index;
    }

    static bool IsSame(DecalPlacement one, DecalPlacement other) => one.StickerId == other.StickerId
        && Vector3.DistanceSquared(one.AnchorDirection, other.AnchorDirection) < SamePlaceSquared;
}
