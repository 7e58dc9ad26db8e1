/*
 * Shows the player's current country and region and offers three ways to change them: two option
 * lists and an automatic lookup. The choice itself is kept by the backend, so Redraw reads it from
 * there each time. A pick in a list and a successful lookup both end in OnSelectionChanged, which
 * redraws and then tells the opener.
 */
using Vantor.App;
using Vantor.Online;
using Vantor.UI.Framework;

namespace Vantor.UI.Popups;

/// <summary>The player's country and region. Every pick applies at once, so the last button only closes.</summary>
public sealed class LocationPickerPopupContent : PopupContentView
{
    const string Unset = "SELECT";

    [Authored] Button countryButton, regionButton, gpsButton, saveButton;
    [Authored] Text countryValue, regionValue, gpsLabel;
    [Authored] Node regionRow;

    LocationPickerPopup.PickerModel? model;
    /// <summary>
    /// gpsBusy blocks a second lookup while one runs; gpsFailed keeps the failure label until a
    /// choice is made or a later lookup succeeds.
    /// </summary>
    bool gpsBusy, gpsFailed;

    protected override void OnBound()
    {
        model = Request.Payload as LocationPickerPopup.PickerModel;
        ScreenBehaviour.BindButton(countryButton, () => LocationPickerPopup.ShowOptions(regionMode: false, OnSelectionChanged));
        ScreenBehaviour.BindButton(regionButton, () => LocationPickerPopup.ShowOptions(regionMode: true, OnSelectionChanged));
        ScreenBehaviour.BindButton(gpsButton, RequestLocation);
        ScreenBehaviour.BindButton(saveButton, () => PopupService.Instance.CloseTop());
        Redraw();
    }

    void OnSelectionChanged()
    {
        gpsFailed = false;
        Redraw();
        model?.Changed.Raise();
    }

    void RequestLocation()
    {
        if (gpsBusy || SupabaseBootstrap.Instance is not { } backend) return;
        // Set before the request, so that a reply that comes at once can clear it and not be
        // overwritten.
        gpsBusy = true;
        Redraw();
        backend.RequestGpsLocale(found =>
        {
            // The popup may be gone by the time the reply arrives, and its widgets must not be
            // touched then.
            if (!this.IsAlive()) return;
            (gpsBusy, gpsFailed) = (false, !found);
            if (found) OnSelectionChanged();
            else Redraw();
        });
    }

    void Redraw()
    {
        SupabaseBootstrap backend = SupabaseBootstrap.Instance;
        // A region can be picked only once a country is set. An active row also proves that
        // backend isn't null, which the country name below relies on.
        regionRow.Active = !string.IsNullOrEmpty(backend?.CountryCode);
        countryButton.LeadsOn = !regionRow.Active;
        countryValue.Value = regionRow.Active ? RegionDatabase.CountryName(backend!.CountryCode).ToUpperInvariant() : Unset;
        regionValue.Value = string.IsNullOrEmpty(backend?.RegionName) ? Unset : backend.RegionName.ToUpperInvariant();
        // Busy is tested first, so a retry after a failure reads "LOCATING..." although gpsFailed
        // is still set.
        gpsLabel.Value = gpsBusy ? "LOCATING..." : gpsFailed ? "NO COUNTRY FOUND" : "USE MY TIME ZONE";
        gpsButton.Interactable = !gpsBusy && backend != null;
    }
}
