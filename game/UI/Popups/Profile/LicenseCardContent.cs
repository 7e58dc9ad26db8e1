/*
 * Fills a licence popup from the data in its request and redraws it on each change. OnBound takes
 * the payload, subscribes Redraw to its Changed event and draws once; OnEnable adds the local
 * profile's event, because the player's own tag is read from there. Redraw writes the text rows,
 * then calls ShowBadge and BindCar, which rely on its null check of data. OnDisable undoes the
 * subscriptions, drops the data and releases the car preview handles.
 */
using Vantor.Car.Preview;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>Draws a driver's licence. Its payload is a <see cref="LicenseCardData"/>.</summary>
public sealed class LicenseCardContent : PopupContentView
{
    [Authored] Text nameLabel, numberLabel, levelValue, distanceValue, sinceValue, factsLabel, badgeValue;
    [Authored] Node levelRow, distanceRow, sinceRow, silhouette, badgeEmpty, badgeAction;
    [Authored] Button editNameButton, badgeButton;
    [Authored] Image carPhoto, badgeIcon;
    [Authored] PlayerPortraitGradient carGradient;
    [Authored] UiRect paper;
    [Authored] float badgeRowHeight = 172f, buttonRowHeight = 172f;

    readonly List<CarPreviewHandle> carHandles = [];
    LicenseCardData? data;
    string? carKey;
    bool carBound;

    /// <summary>
    /// With the badge row shown and no buttons, 172 - 172 leaves the base size as it is; with the
    /// badge row and at least one button the panel grows by 172.
    /// </summary>
    public override Vector2 PreferredPanelSize =>
        base.PreferredPanelSize + new Vector2(0f, (badgeButton.Node.Active ? badgeRowHeight : 0f) - UnusedHeight);

    float UnusedHeight => Request is { Buttons.Count: 0 } ? buttonRowHeight : 0f;

    protected override void OnBound()
    {
        // On a second bind the former data must let go first, or its changes would go on redrawing
        // this card.
        data?.Changed -= Redraw;
        data = Request.Payload as LicenseCardData;
        data?.Changed += Redraw;
        paper.OffsetMin -= new Vector2(0f, UnusedHeight);
        // Both handlers read data when tapped, not when bound, so after OnDisable has cleared it a
        // tap does nothing.
        ScreenBehaviour.BindButton(editNameButton, () => data?.EditName?.Invoke());
        ScreenBehaviour.BindButton(badgeButton, () => data?.OpenBadges?.Invoke());
        Redraw();
    }

    protected override void OnEnable() => LocalPlayerProfile.Changed += Redraw;

    protected override void OnDisable()
    {
        LocalPlayerProfile.Changed -= Redraw;
        data?.Changed -= Redraw;
        data = null;
        ReleaseCar();
    }

    static void Show(Node row, Text value, bool known, string text)
    {
        // A hidden row keeps its former text. Callers format the text before the call, so it must
        // be formattable even when the value is unknown.
        row.Active = known;
        if (known) value.Value = text;
    }

    void Redraw()
    {
        if (data == null) return;
        UserTextFont.Apply(nameLabel, data.DriverName);
        // Tag 7 reads "0007"; a longer number such as 12345 is written in full.
        numberLabel.Value = data.Tag < 1 ? "----" : $"{data.Tag:0000}";
        Show(levelRow, levelValue, data.Level >= 0, $"{data.Level}");
        Show(distanceRow, distanceValue, data.DriveMeters >= 0, $"{data.DriveMeters / 1000f:0.0} KM");
        Show(sinceRow, sinceValue, data.StartedUnixSeconds > 0,
            $"{DateTimeOffset.FromUnixTimeSeconds(data.StartedUnixSeconds).LocalDateTime:yyyy.MM.dd}");
        Show(factsLabel.Node.Parent!, factsLabel, data.Facts != "", data.Facts);
        editNameButton.Node.Active = data is { IsSelf: true, EditName: not null };
        ShowBadge();
        BindCar();
    }

    void ShowBadge()
    {
        // Visibility is read before it changes, because PreferredPanelSize depends on it and a
        // refit is asked for only when it flips.
        bool wasShown = badgeButton.Node.Active, tappable = data is { IsSelf: true, OpenBadges: not null };
        BadgeDefinition? badge = BadgeCatalog.Find(data!.WornBadge);
        // The player's own row stays without a badge, since it is the way into the picker; another
        // driver's row then disappears.
        badgeButton.Node.Active = badge != null || tappable;
        (badgeButton.Interactable, badgeAction.Active) = (tappable, tappable);
        badgeIcon.ShowSprite(badge?.CaseSprite);
        badgeEmpty.Active = badge?.CaseSprite == null;
        badgeValue.Value = badge?.DisplayName.ToUpperInvariant() ?? "NONE WORN";
        if (badgeButton.Node.Active != wasShown) RequestRefit();
    }

    void BindCar()
    {
        string? key = data!.Car == null ? null : data.CarPhoto.CacheKey;
        // A null key means "no car", so carBound tells that state from "nothing drawn yet".
        // Without it, the first draw of a card without a car would return here and never set the
        // silhouette.
        if (carBound && key == carKey) return;
        ReleaseCar();
        (carBound, carKey) = (true, key);
        bool known = data.Car != null;
        (carGradient.Node.Active, carPhoto.Node.Active, silhouette.Active) = (known, known, !known);
        if (!known) return;
        carGradient.SetCar(data.Car);
        CarPreviewCards.BindImage(carPhoto, data.CarPhoto, carHandles);
    }

    void ReleaseCar()
    {
        CarPreviewCards.ReleaseAll(carHandles);
        (carBound, carKey) = (false, null);
    }
}
