/*
 * Lists countries or regions, filters them as the player types and stores the one picked. OnBound
 * takes the mode from the payload, connects the search field and builds the first list. BuildList
 * and PickTyped both search through Found, so Enter chooses among the same options that are
 * listed. A tap or Enter ends in Pick, which sets the locale, notifies the opener and closes the
 * top popup.
 */
using Vantor.App;
using Vantor.Online;

namespace Vantor.UI.Popups;

/// <summary>The countries, or the regions of the player's country, under a search field.</summary>
public sealed class LocationOptionsPopupContent : PopupContentView
{
    [Authored] UiRect listRoot;
    [Authored] Template rowTemplate;
    [Authored] Text emptyLabel;

    /// <summary>
    /// Grows to the longest list shown so far; surplus rows are hidden and used again, not
    /// destroyed.
    /// </summary>
    readonly List<LocationOptionRowView> rows = [];
    LocationPickerPopup.OptionsModel model;

    static string CountryCode => SupabaseBootstrap.Instance?.CountryCode ?? "";

    string? ChosenCode => model.RegionMode ? SupabaseBootstrap.Instance?.RegionCode : CountryCode;

    IEnumerable<(string Code, string Name)> Options => model.RegionMode
        ? RegionDatabase.RegionsFor(CountryCode).Select(region => (region.Code, region.Name))
        : RegionDatabase.Countries.Select(country => (country.Code, country.Name));

    protected override void OnBound()
    {
        // Without the expected payload nothing is subscribed, so model isn't read while it is
        // unset.
        if (Request.Payload is not LocationPickerPopup.OptionsModel options) return;
        model = options;
        InputField.Changed += BuildList;
        InputField.Submitted += PickTyped;
        BuildList(InputValue);
    }

    /// <summary>
    /// Matches part of a name or a whole code, then tries simplified spellings. An empty search
    /// matches everything. The length check is needed because a filter that simplifies to nothing
    /// would otherwise be contained in every name.
    /// </summary>
    static bool Matches(string name, string code, string filter) =>
        name.Contains(filter, StringComparison.OrdinalIgnoreCase) || code.Equals(filter, StringComparison.OrdinalIgnoreCase)
        || (RegionDatabase.Simplify(filter) is { Length: > 0 } plain && RegionDatabase.Simplify(name).Contains(plain));

    IEnumerable<(string Code, string Name)> Found(string search) =>
        Options.Where(option => Matches(option.Name, option.Code, search.Trim()));

    /// <summary>Enter means the only one that is left, or the one with that very name.</summary>
    void PickTyped(string search)
    {
        (string Code, string Name)[] found = [.. Found(search)];
        // "Niger" also finds Nigeria, so with several matches only the exact name counts. If none
        // has it, the index is -1 and Enter does nothing.
        int index = found.Length == 1 ? 0 : Array.FindIndex(found, option => Ids.SameIgnoringCase(option.Name, search.Trim()));
        if (index >= 0) Pick(found[index].Code, found[index].Name);
    }

    void BuildList(string search)
    {
        int count = 0;
        foreach ((string code, string name) in Found(search))
        {
            if (count == rows.Count) rows.Add(rowTemplate.Instantiate<LocationOptionRowView>(listRoot.Node)!);
            // Each pass of the loop has its own code and name, so the action keeps the option of
            // its row.
            rows[count++].Bind(name, code == ChosenCode, () => Pick(code, name));
        }
        for (int i = 0; i < rows.Count; i++) rows[i].Node.Active = i < count;
        // Returns the list to its start, since a shorter result could otherwise lie outside the
        // scrolled view.
        listRoot.Position = listRoot.Position.WithY(0f);
        (emptyLabel.Value, emptyLabel.Node.Active) = (model.RegionMode ? "NO REGIONS FOUND" : "NO COUNTRIES FOUND", count == 0);
    }

    void Pick(string code, string name)
    {
        if (SupabaseBootstrap.Instance is not { } backend) return;
        // A new country is stored with an empty region, because the old region belonged to the
        // former country. Picking the current code stores nothing but still notifies and closes.
        if (code != ChosenCode && model.RegionMode) backend.SetLocaleManual(CountryCode, code, name, null);
        else if (code != ChosenCode) backend.SetLocaleManual(code, "", "", null);
        model.SelectionChanged.Raise();
        PopupService.Instance.CloseTop();
    }
}
