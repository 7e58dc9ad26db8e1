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
    // The half one tells that there are more.
    const float MostRows = 4.5f;

    [Authored] Image art;
    [Authored] UiRect listRoot;
    [Authored] Template rowTemplate;
    [Authored] float rowPitch = 150f;

    float shownRows = 1f;

    public override bool SupportsInput => false;
    public override Vector2 PreferredPanelSize => base.PreferredPanelSize + Vector2.Up * rowPitch * (shownRows - 1);

    protected override void OnBound()
    {
        if (Request.Payload is not PartCopiesData data) return;
        shownRows = Math.Clamp(data.Rows.Count, 1f, MostRows);
        art.ShowSprite(data.Art);
        foreach (var row in data.Rows) rowTemplate.Instantiate<PartCopiesRow>(listRoot.Node)!.Bind(row.CarName, row.Take);
    }
}
