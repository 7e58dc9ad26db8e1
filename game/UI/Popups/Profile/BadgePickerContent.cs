/*
 * Shows badges in a fixed set of rows and passes the player's choice to whoever opened the picker.
 * OnBound takes the shared data from the payload and subscribes Redraw to its Changed event. A
 * row's action only calls Wear with the badge's code; the rows change once the owner answers with
 * Set, which raises Changed.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>The badges that the player holds and wears, shared by the picker and whoever opened it. The code 0 is no badge.</summary>
public sealed class BadgePickerData(IReadOnlyList<int> held, int worn, Action<int> wear)
{
    public event Action Changed;

    public IReadOnlyList<int> Held { get; private set; } = held ?? [];
    public int Worn { get; private set; } = worn;
    public Action<int> Wear { get; } = wear;

    public bool Holds(int code) => Held.Contains(code);

    public void Set(IReadOnlyList<int> held, int worn)
    {
        (Held, Worn) = (held ?? [], worn);
        Changed.Raise();
    }
}

/// <summary>Lists the badges and lets the player wear one of those held, or none. Its payload is a <see cref="BadgePickerData"/>.</summary>
public sealed class BadgePickerContent : PopupContentView
{
    public const string ContentPath = "UI/Menu/Popups/BadgePickerContent";

    [Authored] BadgeRowView noneRow;
    [Authored] BadgeRowView[] rows = [];
    [Authored] float rowStep = 150f;

    BadgePickerData? data;
    int shownRows;

    /// <summary>
    /// With 8 authored rows, 5 of them shown and the default step, the panel is 3 * 150 = 450
    /// lower.
    /// </summary>
    public override Vector2 PreferredPanelSize => base.PreferredPanelSize - new Vector2(0f, rowStep * (rows.Length - shownRows));

    protected override void OnBound()
    {
        // Drops the earlier subscription, so binding again does not redraw twice per change.
        data?.Changed -= Redraw;
        data = Request.Payload as BadgePickerData;
        data?.Changed += Redraw;
        Redraw();
    }

    protected override void OnDisable()
    {
        // The data is shared and may outlive this view, so its event must let go of it.
        data?.Changed -= Redraw;
        data = null;
    }

    void Redraw()
    {
        if (data == null) return;
        noneRow.Bind(null, held: true, worn: data.Worn == 0, "NO BADGE", () => data?.Wear?.Invoke(0));
        // Keeps the catalog's order and stops at the number of authored rows.
        BadgeDefinition[] listed = [.. BadgeCatalog.All.Where(badge => data.Holds(badge.Code) || badge.ShowWhenLocked).Take(rows.Length)];
        foreach ((BadgeRowView row, BadgeDefinition badge) in rows.Zip(listed))
        {
            bool held = data.Holds(badge.Code);
            row.Bind(badge, held, worn: held && badge.Code == data.Worn, null, () => data?.Wear?.Invoke(badge.Code));
        }
        foreach (BadgeRowView row in rows.Skip(listed.Length)) row.Hide();

        if (shownRows == listed.Length) return;
        // Set before the refit is asked for, because the preferred size is computed from it.
        shownRows = listed.Length;
        RequestRefit();
    }
}
