/*
 * Lays out the current category from top to bottom: opener, feature, lineup by maker and, if
 * enough room is left, a closing photo. FillPage drives it from the page list that BuildPage has
 * sorted, and each step hands the next the height reached so far. Headers and entries are pooled
 * and reused from page to page. FillPage also records the size it laid out for, which Tick
 * compares to notice a resize.
 */
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// A page: its opener, the first rim large, and the others in two columns under their makers.
public sealed partial class RimCatalogScreenView
{
    static readonly string[] ClosingPictures = ["UI/Tiles/DriftTrial", "UI/Tiles/Sprint", "UI/Tiles/VantorBattle", "UI/Tiles/TimeTrial"];

    [Authored] Text folioLabel, sectionLabel, kanaLabel, deckLabel;
    [Authored] RimCatalogFeature feature;
    [Authored] Node emptyNotice;
    [Authored] Template brandTemplate, entryTemplate;
    [Authored] float sectionSideGap = 24f, lineupTop = 714f, brandHeight = 152f, entryHeight = 446f;
    [Authored] float columnGap = 36f, sectionGap = 22f, bottomPadding = 40f;
    [Authored] float leastPhotoHeight = 480f;
    [Authored] CutImage closingPhoto;
    [Authored] Color stockColor = new(0.12f, 0.48f, 0.23f), orderColor = new(0.38f, 0.35f, 0.32f);

    /// <summary>
    /// The running appearance of the closing photo, kept so that a later arrival can stop it first.
    /// </summary>
    Routine? photoArrival;
    /// <summary>
    /// Pools in the order of use down the page. FillLineup switches off whatever a shorter page
    /// leaves over.
    /// </summary>
    readonly List<RimBrandHeader> headers = [];
    readonly List<RimCatalogEntry> entries = [];

    /// <summary>
    /// Whole minutes, cut off rather than rounded. Tick compares this with shownMinutes, so the
    /// opener is refilled when the displayed minute changes.
    /// </summary>
    static int MinutesLeft => (int)RimShopService.TimeUntilRefresh.TotalMinutes;

    static string RefreshCountdown()
    {
        TimeSpan left = RimShopService.TimeUntilRefresh;
        // Hours are the total, not the hours of a day, so 1 day, 2 hours and 5 minutes reads "NEW
        // STOCK IN 26H 05M".
        return $"NEW STOCK IN {(int)left.TotalHours:N0}H {left.Minutes:00}M";
    }

    static string ModelOf(WheelDefinition rim)
    {
        RimBrands.Split(NameOf(rim), out _, out string model);
        return model.ToUpperInvariant();
    }

    static string OwnedFlag(WheelDefinition rim) =>
        RimInventory.CountOf(rim) switch { < 1 => "", 1 => "OWNED", var owned => $"OWNED ×{owned:N0}" };

    static void Beside(Text label, float x) => label.Rect.Position = label.Rect.Position.WithX(x);

    /// <summary>
    /// Tests in the same order as OnTileTapped, club before stock before order. The two must agree,
    /// or a tile would show one price and open a popup for another.
    /// </summary>
    Terms Describe(WheelDefinition rim)
    {
        if (ClubContentAccess.IsClubItem(rim.Id)) return new("CLUB", "CLUB", orderColor, ClubItemPurchase.PriceText(rim.Id));
        if (!RimShopService.IsInStock(rim.Id)) return new("ORDER", "SPECIAL ORDER", orderColor, CurrencyIcons.Gold(RimPricing.Gold(rim)));
        return new("IN STOCK", "TODAY'S SHELF", stockColor, CurrencyIcons.Silver(RimPricing.Silver(rim)), true, RimShopService.IsNewStock(rim.Id));
    }

    void FillPage()
    {
        emptyNotice.Active = page.Count == 0;
        feature.Node.Active = page.Count > 0;
        FillOpener();
        if (page.Count > 0) FillFeature(page[0]);
        // What is left of the view below the lineup. It is negative when the page is longer than
        // the view, and then no photo is shown.
        float end = FillLineup(), left = ViewHeight - bottomPadding - end;
        ShowClosingPhoto(end, left);
        // With a view of 1400 and a single rim, the lineup ends at 714 and leaves 646, enough for
        // a photo, so the content is 714 + 646 + 40 = 1400 high and just fills the view.
        content.Height = end + (closingPhoto.Node.Active ? left : 0f) + bottomPadding;
        (laidOutWidth, laidOutHeight) = (content.Width, ViewHeight);
    }

    /// <summary>A short page ends with a photo, as magazines fill theirs.</summary>
    void ShowClosingPhoto(float top, float height)
    {
        closingPhoto.Node.Active = page.Count > 0 && height >= leastPhotoHeight;
        if (!closingPhoto.Node.Active) return;
        Place(closingPhoto.Rect, pageMargin, top, content.Width - 2f * pageMargin, height);
        // Clears the previous picture, which would otherwise stand there until the new one has
        // loaded.
        closingPhoto.ShowSprite(null);
        int shown = categoryIndex;
        Assets.LoadAside<Sprite>(ClosingPictures[shown % ClosingPictures.Length], art =>
        {
            // The player may have turned to another category while the picture was loading. A late
            // one is dropped here.
            if (shown != categoryIndex) return;
            closingPhoto.ShowSprite(art);
            StopRoutine(photoArrival);
            photoArrival = StartRoutine(MenuMotion.Appear(closingPhoto));
        });
    }

    void FillOpener()
    {
        shownMinutes = MinutesLeft;
        SetText(folioLabel, categories.Count > 0 ? $"P. {categoryIndex + 1:00} / {categories.Count:00}" : "");
        SetText(sectionLabel, categories.Count > 0 ? TitleOf(Category) : "NOTHING LISTED");
        SetText(kanaLabel, RimCategoryNames.Kana(Category));
        SetText(deckLabel, $"{page.Count:N0} {(page.Count == 1 ? "set" : "sets")} · {RefreshCountdown().ToLowerInvariant()}");
        // Measured after the title is set, because the two labels beside it start where its text
        // ends. A title wider than its box counts as the width of the box.
        float x = sectionLabel.Rect.Position.X + MathF.Min(sectionLabel.Rect.Width, sectionLabel.PreferredWidth) + sectionSideGap;
        Beside(kanaLabel, x);
        Beside(deckLabel, x);
    }

    void FillFeature(WheelDefinition rim)
    {
        Terms terms = Describe(rim);
        string owned = OwnedFlag(rim);
        // An owned rim is not announced as new, since the owned flag takes precedence.
        feature.Fill(rim.PreviewImage, RimBrands.MarkOf(NameOf(rim)), $"No. 01 · {terms.Source}", owned, ModelOf(rim), rim.Description,
            terms.Price, terms.How, terms.Color, terms.OnShelf, isNew: terms.IsNew && owned == "");
    }

    /// <returns>How far down the page the lineup ends.</returns>
    float FillLineup()
    {
        float top = lineupTop, width = content.Width - 2f * pageMargin, entryWidth = (width - columnGap) / 2f;
        int usedHeaders = 0, usedEntries = 0;
        // The first rim is already the feature. GroupBy keeps the order of first appearance, so
        // makers with a rim in stock come before those without, and within a maker the stocked
        // rims come first.
        foreach (var brand in page.Skip(1).GroupBy(rim => RimBrands.MarkOf(NameOf(rim))))
        {
            int count = brand.Count(), stocked = brand.Count(rim => GroupRank(rim) == 0);
            string supply = stocked == count ? "IN STOCK" : stocked > 0 ? "IN STOCK + ORDER" : "SPECIAL ORDER";
            RimBrandHeader header = HeaderAt(usedHeaders++);
            header.Show(brand.Key, "OTHER MAKERS", $"{count:N0} {(count == 1 ? "SET" : "SETS")}\n{supply}", count == 1 ? brand.First().PreviewImage : null);
            Place(header.Rect, pageMargin, top, width, brandHeight);
            top += brandHeight;
            foreach (var (k, rim) in brand.Index())
            {
                RimCatalogEntry entry = EntryAt(usedEntries++);
                // EntryAt has already raised usedEntries, so the first entry gets 1 + 1 = No. 02,
                // following the feature's No. 01.
                FillEntry(entry, number: usedEntries + 1, rim);
                Place(entry.Rect, pageMargin + (entryWidth + columnGap) * (k % 2), top + entryHeight * (k / 2), entryWidth, entryHeight);
            }
            // An odd count still takes a full last row: 3 rims need (3 + 1) / 2 = 2 rows, or 892,
            // plus the gap of 22.
            top += (count + 1) / 2 * entryHeight + sectionGap;
        }
        for (int i = 0; i < headers.Count; i++) headers[i].Node.Active = i < usedHeaders;
        for (int i = 0; i < entries.Count; i++) entries[i].Node.Active = i < usedEntries;
        return top;
    }

    void FillEntry(RimCatalogEntry entry, int number, WheelDefinition rim)
    {
        Terms terms = Describe(rim);
        string flag = OwnedFlag(rim).OrIfEmpty(terms.IsNew ? "NEW" : "");
        // The entry carries its place in the page list, not its printed number, as grouping can
        // make them differ. For a page of A1, B1, C1, B2 the lineup runs B1, B2, C1, so C1 is No.
        // 04 but has index 2.
        entry.Fill(page.IndexOf(rim), $"No. {number:00}", flag, rim.PreviewImage, ModelOf(rim), rim.Description, terms.How, terms.Color, terms.Price);
    }

    RimBrandHeader HeaderAt(int index)
    {
        // Grows by one at a time, so indices must be asked for in sequence from 0.
        if (index == headers.Count) headers.Add(brandTemplate.Instantiate<RimBrandHeader>(content.Node));
        return headers[index];
    }

    RimCatalogEntry EntryAt(int index)
    {
        if (index < entries.Count) return entries[index];
        var entry = entryTemplate.Instantiate<RimCatalogEntry>(content.Node);
        entry.Node.Name = $"Entry_{index:00}";
        // Bound once, when the entry is made. The index is read at the moment of the tap, so a
        // reused entry opens the rim it shows now.
        entry.Bind(tapped => OnTileTapped(tapped.Index));
        entries.Add(entry);
        return entry;
    }

    /// <summary>How a rim is to be had today.</summary>
    readonly record struct Terms(string How, string Source, Color Color, string? Price, bool OnShelf = false, bool IsNew = false);
}
