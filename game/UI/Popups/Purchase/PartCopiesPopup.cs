using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

public sealed record PartCopiesData(Sprite? Art, IReadOnlyList<PartCopiesData.Row> Rows)
{
    public readonly record struct Row(string CarName, Action Take);
}

/// <summary>Asks whether to take a part off another car or to buy one more.</summary>
public static class PartCopiesPopup
{
    const string ContentPath = "UI/Menu/Popups/PartCopiesContent";

    public static PopupHandle? Show(
        string title, string message, PartCopiesData data, PopupButtonDefinition buyMore, PopupButtonDefinition cancel)
    {
        if (PopupService.Instance is { } popups && Assets.Load<Template>(ContentPath) is { } content)
            return popups.Show(new PopupRequest(title, message, [cancel, buyMore], contentPrefab: content, payload: data));
        Log.Error($"[PartCopiesPopup] The popup service or the template {ContentPath} is missing.");
        return null;
    }
}

/// <summary>The part's picture, and a row for each car that wears a copy.</summary>
public sealed class PartCopiesContent : PopupContentView
{
    [Authored] Image art;
    [Authored] PartCopiesRow[] rows = [];
    [Authored] float rowPitch = 150f;

    int shownRows = 1;

    public override bool SupportsInput => false;
    public override Vector2 PreferredPanelSize => base.PreferredPanelSize + Vector2.Up * rowPitch * (shownRows - 1);

    protected override void OnBound()
    {
        if (Request.Payload is not PartCopiesData data) return;
        shownRows = Math.Clamp(data.Rows.Count, 1, rows.Length);
        art.ShowSprite(data.Art);
        foreach (var (i, row) in rows.Index())
        {
            row.Node.Active = i < data.Rows.Count;
            if (row.Node.Active) row.Bind(data.Rows[i].CarName, data.Rows[i].Take);
        }
    }
}
