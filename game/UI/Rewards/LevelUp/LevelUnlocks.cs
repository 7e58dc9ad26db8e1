/*
 * Works out what opens at exactly one level and turns it into pages of tiles. Collect asks one
 * query per category, most of which compare a required level from ContentLocks with the given one,
 * and AddTitled cuts the results into pages. The queries are lazy and run only when they are
 * paged. Look, FinishTile, Swatch and PhotoIn supply the appearance of the tiles, and
 * LevelUnlockTile calls PhotoIn for its car photo.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>Lists what a level unlocks, in pages for the level-up.</summary>
public static class LevelUnlocks
{
    /// <summary>
    /// The most tiles on one page: 45 entries make pages of 20, 20 and 5 under the same title.
    /// </summary>
    public const int PageCapacity = 20;

    // Paint opens at this level, so it brings the finishes of the first too.
    const int PaintLevel = 2;
    const int PhotoPixels = 768;

    /// <summary>
    /// The order of the calls is the order of the pages. A category with nothing new adds no page,
    /// so the list may be empty.
    /// </summary>
    public static List<UnlockPage> Collect(int level)
    {
        List<UnlockPage> pages = [];
        Add(pages, "ui.levelup.category.features", "NEW FEATURES", Features(level));
        // Each finish gets a page to itself, since the page's title carries its name.
        foreach (PaintPreset finish in Finishes(level))
        {
            var values = new { finish = finish.DisplayName.ToUpperInvariant() };
            string title = LocalizationService.Format("ui.levelup.category.paint_finish_new", "NEW FINISH: {finish}", values);
            AddTitled(pages, title, [FinishTile(finish)]);
        }
        // At the level where paint itself opens, the colours are left out, and only the finishes
        // speak for it.
        if (level != PaintLevel) Add(pages, "ui.levelup.category.paint_colors", "NEW PAINT COLORS", Colors(level));
        Add(pages, "ui.levelup.category.exhausts", "NEW EXHAUSTS", Exhausts(level));
        Add(pages, "ui.levelup.category.mufflers", "NEW EXHAUST SOUNDS", Mufflers(level));
        Add(pages, "ui.levelup.category.exhaust_finishes", "NEW PIPE FINISHES", PipeFinishes(level));
        Add(pages, "ui.levelup.category.spoilers", "NEW SPOILERS", Spoilers(level));
        return pages;
    }

    /// <summary>What the opening leads to anyway is never announced.</summary>
    public static bool IsPlumbing(FeatureId feature) =>
        feature is <= FeatureId.GaragePaintAdvanced or FeatureId.MainMenu or FeatureId.PlayMap
            or FeatureId.ClubStore or FeatureId.CarShop or FeatureId.Storage;

    /// <summary>
    /// The key joins kind and id, as in "pipe:Titanium". Mufflers and pipe finishes pass their enum
    /// names, so renaming such a value drops it to the neutral look at the end.
    /// </summary>
    public static (Color Top, Color Bottom, float Sheen) Look(string kind, string id) => $"{kind}:{id}" switch
    {
        "paint:gloss" => (new(0.95f, 0.25f, 0.22f), new(0.55f, 0.06f, 0.1f), 1f),
        "muffler:SportCatBack" => (new(1f, 0.8f, 0.35f), new(0.55f, 0.3f, 0.05f), 0.6f),
        "muffler:RaceExhaust" => (new(1f, 0.5f, 0.25f), new(0.5f, 0.12f, 0.04f), 0.6f),
        "muffler:StraightPipe" => (new(1f, 0.28f, 0.22f), new(0.45f, 0.04f, 0.06f), 0.6f),
        "pipe:Titanium" => (new(0.45f, 0.55f, 1f), new(0.7f, 0.45f, 0.15f), 1f),
        "pipe:Burnt" => (new(0.62f, 0.62f, 0.66f), new(0.24f, 0.24f, 0.28f), 0.8f),
        _ => (new(0.8f, 0.84f, 0.9f), new(0.4f, 0.44f, 0.52f), 0.6f),
    };

    /// <summary>Its page is named after it, so the tile needs no name.</summary>
    public static UnlockEntry FinishTile(PaintPreset finish) => new(Label: "", Icon: null) { Finish = finish };

    /// <summary>The player's car as it leaves the paint booth, in a finish and in its nearest colour.</summary>
    public static CarPreviewRequest PhotoIn(PaintPreset finish)
    {
        // Without a valid car of the player's own the request is the default one, which callers
        // must expect.
        if (CarPreviewCards.OwnCar is not { IsValid: true, Customization: var look } own) return default;
        // The car's present colour may not be offered in this finish, so it is resolved against
        // the finish first.
        PaintColor color = PaintColorCatalog.Resolve(finish.Id, look.PaintColor.Id);
        // The copy changes paint, colour and wear for the photo alone and leaves the car's own
        // look as it is.
        look = look with { PaintPreset = finish, PaintColor = color, Wear = VehicleWearSettings.Clean };
        return own.Wearing(own.Wheel, look).WithDetail(PhotoPixels);
    }

    /// <summary>
    /// Shades the colour from a fifth towards white at the top to three tenths towards black at the
    /// bottom. Paint is set as well, which makes the tile draw a ball.
    /// </summary>
    public static UnlockEntry Swatch(PaintColor color, float sheen) =>
        new("", (Color.Lerp(color.Color, Color.White, 0.2f), Color.Lerp(color.Color, Color.Black, 0.3f), sheen)) { Paint = color.Color };

    /// <summary>
    /// Chunk yields nothing for an empty sequence, and that is what keeps empty categories from
    /// getting a page.
    /// </summary>
    public static void AddTitled(List<UnlockPage> pages, string title, IEnumerable<UnlockEntry> entries) =>
        pages.AddRange(entries.Chunk(PageCapacity).Select(page => new UnlockPage(title, page)));

    static void Add(List<UnlockPage> pages, string key, string english, IEnumerable<UnlockEntry> entries) =>
        AddTitled(pages, LocalizationService.Get(key, english), entries);

    /// <summary>
    /// Asks for the step from the level before to this one, then drops what is plumbing or still
    /// held back as coming soon. IsPlumbing compares by enum order, so a FeatureId added before
    /// GaragePaintAdvanced is hidden too.
    /// </summary>
    static IEnumerable<UnlockEntry> Features(int level) => LevelUpPopup.UnlockFeatures(level - 1, level)
        .Where(feature => !IsPlumbing(feature) && !ComingSoonNotice.Holds(feature))
        .Select(feature => new UnlockEntry(LevelUpPopup.FeatureLabel(feature), Assets.Load<Sprite>(FeatureIcon(feature))));

    /// <summary>
    /// A feature without a case of its own gets the body icon.
    /// </summary>
    static string FeatureIcon(FeatureId feature) => feature switch
    {
        FeatureId.GarageWheels => "UI/Garage/rim",
        FeatureId.GaragePerformanceParts => "UI/Garage/performance",
        FeatureId.GarageStickers => "UI/Garage/sticker",
        FeatureId.PlayCustom => "UI/Signs/custom",
        FeatureId.PlayDailyRace => "UI/Signs/daily",
        FeatureId.PlayOnline => "UI/Signs/online",
        FeatureId.WheelSpin => "UI/Prizes/spin",
        FeatureId.DailyMissions => "UI/Signs/mission",
        _ => "UI/Garage/body",
    };

    /// <summary>
    /// A finish that requires level 1 counts as level 2 here, because paint is not open before.
    /// Level 1 therefore lists none, and a finish for level 5 stays at 5.
    /// </summary>
    static IEnumerable<PaintPreset> Finishes(int level) =>
        PaintPresetCatalog.All.Where(finish => Math.Max(PaintLevel, ContentLocks.RequiredLevelForPaintFinish(finish.Id)) == level);

    // Column by column, which is from light to dark; the greys have two.
    static IEnumerable<UnlockEntry> Colors(int level) => PaintColorCatalog.PaletteFor(PaintPresetCatalog.Default.Id)
        .Where(color => ContentLocks.RequiredLevelForPaintColor(color.Id) == level)
        .OrderBy(color => PaintColorCatalog.TryParseCell(color.Id, out int column, out _) ? column : 0)
        .Select(color => Swatch(color, Look("paint", PaintPresetCatalog.Default.Id).Sheen));

    /// <summary>
    /// The default exhaust is skipped whatever level it requires, as it is not news.
    /// </summary>
    static IEnumerable<UnlockEntry> Exhausts(int level) => ContentRegistry.Exhausts
        .Where(exhaust => !exhaust.IsDefault && ContentLocks.RequiredLevel(exhaust) == level)
        .Select(exhaust => new UnlockEntry(exhaust.DisplayName, exhaust.PreviewImage));

    /// <summary>
    /// Every enum value is asked, so a new muffler is announced without a change here.
    /// </summary>
    static IEnumerable<UnlockEntry> Mufflers(int level) => Enum.GetValues<ProceduralEngineAudio.MufflerVariant>()
        .Where(muffler => ContentLocks.RequiredLevelForMuffler(muffler) == level)
        .Select(muffler => new UnlockEntry(GarageExhaustOptionsPanel.MufflerName(muffler), Look("muffler", $"{muffler}")));

    static IEnumerable<UnlockEntry> PipeFinishes(int level) => Enum.GetValues<ExhaustFinish>()
        .Where(finish => ContentLocks.RequiredLevelForExhaustFinish(finish) == level)
        .Select(finish => new UnlockEntry(GarageExhaustOptionsPanel.FinishName(finish), Look("pipe", $"{finish}")));

    /// <summary>
    /// Spoilers exclusive to a car are left out at every level.
    /// </summary>
    static IEnumerable<UnlockEntry> Spoilers(int level) => ContentRegistry.Spoilers
        .Where(spoiler => !spoiler.CarExclusive && ContentLocks.RequiredLevel(spoiler) == level)
        .Select(spoiler => new UnlockEntry(spoiler.DisplayName, spoiler.PreviewImage));
}
