/*
 * Narrows the sticker library by one chosen filter and by a search in the names; Matches lets a
 * sticker through only if it passes both. BuildFilters offers a filter only if the source holds a
 * sticker for it, ALL aside, and makes new pills only when that list has changed. SetFilter and
 * OnSearch store the choice and call RefreshLibrary, which builds the filters again before it
 * applies Matches.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// What the library is narrowed to.
public sealed partial class GarageStickerPanel
{
    const string AllFilter = "ALL", FavoriteFilter = "FAVORITES", OwnedFilter = "OWNED", NewFilter = "NEW";

    /// <summary>These categories stand before the others.</summary>
    static readonly string[] FirstCategories = ["SHAPES", "TEXT"];

    static readonly Color NameOn = new(0.357f, 0.91f, 1f), NameOff = new(0.933f, 0.965f, 0.984f);

    [Authored] TextField searchField;
    [Authored] Node filterRow;
    [Authored] Template filterPrefab;

    /// <summary>
    /// Runs in step with filters: the pill at an index shows the name at the same index, so both
    /// are filled and cleared together.
    /// </summary>
    readonly List<Button> filterPills = [];
    readonly List<string> filters = [];
    string filter = AllFilter, query = "";

    static string CategoryOf(StickerDefinition sticker) => sticker.IsText ? "TEXT" : sticker.CategoryName.ToUpperInvariant();

    bool Matches(StickerDefinition sticker) =>
        (query.Length == 0 || (sticker.DisplayName ?? "").Contains(query, StringComparison.OrdinalIgnoreCase))
        && filter switch
        {
            AllFilter => true,
            FavoriteFilter => IsFavorite(sticker),
            OwnedFilter => !sticker.IsFree && Owned(sticker) > 0,
            NewFilter => IsNew(sticker),
            _ => CategoryOf(sticker).Equals(filter, StringComparison.OrdinalIgnoreCase),
        };

    void BuildFilters(StickerDefinition[] source)
    {
        List<string> wanted = [AllFilter];
        if (Array.Exists(source, IsFavorite)) wanted.Add(FavoriteFilter);
        if (Array.Exists(source, sticker => !sticker.IsFree && Owned(sticker) > 0)) wanted.Add(OwnedFilter);
        if (Array.Exists(source, IsNew)) wanted.Add(NewFilter);
        string[] categories = [.. source.Select(CategoryOf).Distinct()];
        // Intersect keeps the order of its first sequence, so SHAPES stands before TEXT whatever
        // the source's order. The other categories follow by ordinal order.
        wanted.AddRange(FirstCategories.Intersect(categories));
        wanted.AddRange(categories.Except(FirstCategories).Order(StringComparer.Ordinal));

        // The chosen filter can vanish, as FAVORITES does when the last favourite is unmarked.
        // Falling back to ALL keeps the library from showing nothing with no pill lit.
        if (!wanted.Contains(filter)) filter = AllFilter;
        if (!wanted.SequenceEqual(filters))
        {
            // This clears filters as well as the pills, so the new names are added to an empty
            // list.
            DestroyFilterPills();
            filters.AddRange(wanted);
            foreach (string name in filters) AddPill(name);
        }
        foreach (var (pill, name) in filterPills.Zip(filters)) SetTool(pill, on: name == filter);
    }

    void AddPill(string name)
    {
        Node node = filterPrefab.Instantiate(filterRow);
        (node.Name, node.Active) = ("Filter" + name, true);
        node.FindInChildren<Text>()!.Value = name;
        filterPills.Add(node.Get<Button>()!);
        BindButton(filterPills[^1], () => SetFilter(name));
    }

    void DestroyFilterPills()
    {
        foreach (Button pill in filterPills) pill.OrNull()?.Node.Destroy();
        filterPills.Clear();
        filters.Clear();
    }

    void SetFilter(string name)
    {
        if (name == filter) return;
        filter = name;
        RefreshLibrary();
    }

    void OnSearch(string value)
    {
        query = (value ?? "").Trim();
        RefreshLibrary();
    }

    void ClearSearch()
    {
        query = "";
        // Set without notice, so clearing the field does not start a refresh through OnSearch; the
        // caller refreshes when it needs to.
        searchField.SetWithoutNotice("");
    }

    /// <summary>Whoever opens the library again does not want to find it empty.</summary>
    void DropVainSearch()
    {
        // libraryItems still holds the result of the last refresh, so this has to run before the
        // next one.
        if (libraryItems.Count == 0) ClearSearch();
    }

    /// <summary>Shows a chip, a pill or a tool as on or off.</summary>
    void SetTool(Button button, bool on)
    {
        button.Node.Get<Graphic>().Wear(on ? chipOn : chipOff);
        button.Node.FindInChildren<Text>()?.Color = on ? NameOn : NameOff;
    }
}
