/*
 * Moves the player between garage and map through the menu navigator, and runs the caller's action
 * on the way. Enter comes before a garage scene and Leave after it.
 */
using Vantor.UI.Framework;

namespace Vantor.Story;

/// <summary>Takes the player into the garage for the scenes that are set there, and back to the map.</summary>
public static class GarageTalk
{
    public const string LocationId = "garage";

    static MenuNavigator? Navigator => MenuNavigator.Instance.OrNull();

    public static bool Applies(MapEventDefinition? pin) => pin?.Location == LocationId;

    public static void LandNow() => Navigator?.ReturnToIntroGarage(immediate: true);

    public static bool Enter(Action inGarage)
    {
        // The caller has to go on by itself here, as inGarage is not run.
        if (Navigator is not { } navigator) return false;
        // When the garage is already open no wipe is needed. Otherwise LandNow stands first in the
        // combined delegate, so the garage is there before the scene begins.
        if (navigator.CurrentScreen != null && navigator.CurrentScreen == MenuNavigator.Garage) inGarage?.Invoke();
        else navigator.LeaveRunUnderWipe(LandNow + inGarage);
        return true;
    }

    public static void Leave(Action beforeMap)
    {
        // beforeMap runs ahead of the return, and also when there is no navigator.
        if (Navigator is { } navigator) navigator.LeaveRunUnderWipe(beforeMap + navigator.ReturnToPrologueMap);
        else beforeMap?.Invoke();
    }
}
