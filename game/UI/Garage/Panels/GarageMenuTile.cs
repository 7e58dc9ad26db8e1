using Vantor.App;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>A way into a garage view: open, locked with what opens it, or held as coming soon.</summary>
public sealed class GarageMenuTile : Component
{
    public static readonly Color ClosedInk = new(0.54f, 0.6f, 0.68f);

    const float LockedPictureAlpha = 0.2f;

    /// <summary>Its tag then stands inside a low tile, clear of what points at the row above.</summary>
    const float LowTagDrop = 30f;

    /// <summary>What opens a locked one is written as high as its neighbours' tags.</summary>
    static readonly Vector2 LowGatePlace = new(0f, -13f);

    /// <summary>There the lock stands small beside the name.</summary>
    const float LowLockSize = 36f;
    static readonly Vector2 LowLockPlace = new(-70f, -60f);

    [Authored(Optional = true)] OpacityGroup picture;
    [Authored(Optional = true)] Text label, gateLabel, soonLabel;
    [Authored(Optional = true)] Node gate, soon;
    [Authored(Optional = true)] UiRect padlock;

    Vector2? gateLabelHome, tagHome;
    (Vector2 Place, Vector2 Size)? padlockHome;

    public Button Button => field ??= Node.Get<Button>()!;
    public bool IsHeld { get; private set; }
    public Color Ink { set => label?.Tint = value; }

    /// <summary>A held tile shows no lock and takes the tap, which the notice answers.</summary>
    public void Show(bool open, FeatureId feature, bool held = false)
    {
        (IsHeld, bool locked) = (held, !open && !held);
        Button.Interactable = !locked;
        gate?.Active = locked;
        gateLabel?.Value = GarageScreenView.GateText(feature);
        ComingSoonNotice.ShowTag(soon, soonLabel, held, picture);
        if (locked) picture?.Alpha = LockedPictureAlpha;
        Ink = locked || held ? ClosedInk : Color.White;
        Node.Get<PerformanceSummaryTile>()?.SetGated(locked);
    }

    /// <summary>A low tile has room for its name and one line: a held one goes without its picture.</summary>
    public void SetLow(bool low)
    {
        picture?.Node.Active = !low || !IsHeld;
        if (soon?.Rect() is { } tag) tag.Position = (tagHome ??= tag.Position) - new Vector2(0f, low ? LowTagDrop : 0f);
        if (gateLabel == null) return;
        UiRect line = gateLabel.Node.Rect();
        gateLabelHome ??= line.Position;
        line.Position = low ? LowGatePlace : gateLabelHome.Value;
        if (padlock == null) return;
        padlockHome ??= (padlock.Position, padlock.Size);
        (padlock.Position, padlock.Size) = low ? (LowLockPlace, new Vector2(LowLockSize)) : padlockHome.Value;
    }

    public void ShowHeld(bool held) => Show(open: true, FeatureId.GarageAdvanced, held);
}
