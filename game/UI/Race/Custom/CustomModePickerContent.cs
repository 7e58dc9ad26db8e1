/*
 * Fills a popup with one tile for each mode, marks the current one, and hands a tapped mode to the
 * callback in the request's payload.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

public sealed record CustomModePickerData(CustomRaceMode Current, Action<CustomRaceMode> Picked);

/// <summary>The popup with a tile for each mode of the custom race.</summary>
public sealed class CustomModePickerContent : PopupContentView
{
    [Authored] Node tileRoot;
    [Authored] Template tileTemplate;

    readonly List<ModeTileView> tiles = [];

    CustomModePickerData? Data => Request.Payload as CustomModePickerData;

    protected override void OnBound()
    {
        // Tiles and modes are paired by position below, so the list must first have one tile for
        // each mode.
        tiles.Fit(CustomRaceSetup.Modes.Length, tileTemplate, tileRoot, tile => tile.Bind(OnTile));
        foreach ((ModeTileView tile, CustomRaceMode mode) in tiles.Zip(CustomRaceSetup.Modes))
            tile.Show((int)mode, CustomRaceSetup.ModeName(mode), CustomRaceSetup.Artwork(mode), mode == Data?.Current);
    }

    /// <summary>
    /// The tile carries its mode as a number, cast back here. Without a payload or callback a tap
    /// does nothing.
    /// </summary>
    void OnTile(ModeTileView tile) => Data?.Picked?.Invoke((CustomRaceMode)tile.Mode);
}
