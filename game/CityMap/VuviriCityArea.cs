/*
 * Builds and enters the map when the menu activates this area, and enters it again when the area
 * is enabled without having been deactivated through OnDeactivated.
 */
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.CityMap;

/// <summary>The city and its passes behind the career's map screen.</summary>
public sealed class VuviriCityArea : MenuArea
{
    [Authored] VuviriCityMapPresenter presenter;

    bool deactivatedByManager;

    public VuviriCityMapPresenter Presenter => presenter;

    protected override void OnActivated()
    {
        HologramGateSharedResources.ReadAhead();
        deactivatedByManager = false;
        presenter.Build();
        presenter.Enter();
    }

    protected override void OnDeactivated() => deactivatedByManager = true;

    protected override void OnEnable()
    {
        // The first enabling may come before Build, so an unbuilt map is passed over.
        if (!deactivatedByManager && presenter is { IsBuilt: true }) presenter.Enter();
    }
}
