/*
 * Opens the two location popups: the overview of country and region, and the searchable list for
 * one of them. Each Show method wraps its callback in a model, which travels as the popup's
 * payload and is read by the content when it binds. Both go through Open, which returns null if
 * the popup can't be shown.
 */
namespace Vantor.UI.Popups;

/// <summary>Lets the player choose the country and region under which their records are ranked.</summary>
public static class LocationPickerPopup
{
    const string LocationContentPath = "UI/Menu/Popups/LocationPickerPopupContent";
    const string OptionsContentPath = "UI/Menu/Popups/LocationOptionsPopupContent";
    const int LongestSearch = 64;

    public sealed record PickerModel(Action Changed);

    /// <summary>
    /// RegionMode chooses between regions and countries; SelectionChanged is raised after a pick,
    /// just before the list closes.
    /// </summary>
    public sealed record OptionsModel(bool RegionMode, Action SelectionChanged);

    public static PopupHandle? Show(Action changed) => Open("YOUR LOCATION", LocationContentPath, new PickerModel(changed), null);

    public static PopupHandle? ShowOptions(bool regionMode, Action selectionChanged) => Open(
        regionMode ? "SELECT REGION" : "SELECT COUNTRY", OptionsContentPath, new OptionsModel(regionMode, selectionChanged),
        new PopupInputDefinition("SEARCH...", characterLimit: LongestSearch));

    /// <summary>
    /// Only the last branch shows anything. The others log the missing service or template and fall
    /// through to null.
    /// </summary>
    static PopupHandle? Open(string title, string contentPath, object model, PopupInputDefinition? input)
    {
        if (PopupService.Instance is not { } popups) Log.Warning("[LocationPicker] PopupService is not active.");
        else if (Assets.Load<Template>(contentPath) is not { } content)
            Log.Error($"[LocationPicker] The template {contentPath} is missing.");
        else return popups.Show(new PopupRequest(title, "", input: input, contentPrefab: content, payload: model));
        return null;
    }
}
