using Vantor.Car.Decals;

namespace Vantor.UI.Garage;

/// <summary>The sticker that is being worked on and, while it is new, its twin on the car's other side.</summary>
/// <param name="editingNew">It was placed in this edit, so that its finish is still open and cancelling removes it.</param>
public sealed class StickerInHand(GarageStage stage, int index, bool editingNew)
{
    const int None = -1;

    // An older sticker as it was before this edit, and its place among the others.
    readonly DecalPlacement? snapshot = editingNew ? null : stage.DecalRenderer!.PlacementAt(index)!.Copy();
    readonly int snapshotIndex = index;
    int selected = index, twin = None;

    public int Selected => selected;
    public bool EditingNew => editingNew;
    public bool BothSides { get; private set; }
    public bool HasTwin => twin >= 0;
    public bool IsTopmost => Math.Max(selected, twin) == Renderer.Count - 1;
    public DecalPlacement? Placement => Renderer?.PlacementAt(selected);

    /// <summary>The library was opened to put another sticker in its place.</summary>
    public bool Swapping { get; set; }

    /// <summary>Its colour as the picker was opened.</summary>
    public Color? TintBeforePicker { get; set; }

    CarDecalRenderer Renderer => stage.DecalRenderer!;

    /// <summary>Brings the car in line with the placement.</summary>
    public void Rebuild()
    {
        Renderer.Rebuild(selected);
        UpdateTwin();
    }

    public void ToggleBothSides()
    {
        BothSides = !BothSides;
        if (BothSides) UpdateTwin();
        else RemoveTwin();
    }

    /// <summary>The topmost goes to the bottom, any other to the top.</summary>
    public void ToggleLayer() => MoveTo(IsTopmost ? 0 : Renderer.Count - 1);

    /// <summary>Leaves the car as it was before this edit.</summary>
    public void Cancel()
    {
        if (editingNew)
        {
            Remove();
            return;
        }
        RemoveTwin();
        snapshot!.CopyTo(Placement);
        if (selected == snapshotIndex) Renderer.Rebuild(selected);
        else MoveTo(snapshotIndex);
    }

    public void Remove()
    {
        RemoveTwin();
        Renderer.RemoveAt(selected);
    }

    void UpdateTwin()
    {
        if (!BothSides || Placement is not { } placement) return;
        DecalPlacement mirrored = placement.MirroredTwin();
        if (ContentRegistry.GetStickerById(placement.StickerId) is { HasLetters: true }) mirrored.FlipHorizontal = placement.FlipHorizontal;
        if (Renderer.PlacementAt(twin) is not { } standing)
        {
            twin = Renderer.Add(mirrored);
            if (twin > selected + 1) MoveTo(selected);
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
            if (twin < selected) selected--;
        }
        twin = None;
    }

    /// <summary>Takes the twin along, so that other stickers lie above or below both.</summary>
    void MoveTo(int index)
    {
        List<DecalPlacement> order = [.. Renderer.Placements];
        DecalPlacement[] moved = HasTwin ? [order[twin], order[selected]] : [order[selected]];
        order.RemoveAll(moved.Contains);
        order.InsertRange(Math.Min(index, order.Count), moved);
        Renderer.SetPlacements(order);
        selected = order.IndexOf(moved[^1]);
        if (HasTwin) twin = selected - 1;
    }
}
