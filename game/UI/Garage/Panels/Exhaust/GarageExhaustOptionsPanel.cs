/*
 * Shows either the mufflers or the exhaust finishes as a row of cells, as mode decides. Cells,
 * pictures, names and values are matched by index alone. OnEnter fills in names and pictures, and
 * Sync marks which cell is on the car and which are locked. A press goes to Pick, which applies an
 * open choice at once and offers to skip the level of a locked one; both ways end in Apply and
 * another Sync.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;
using static Vantor.Audio.ProceduralEngineAudio;

namespace Vantor.UI.Garage;

/// <summary>The exhaust's sound or its finish. Both are free once their level is reached, and what the car came with always is.</summary>
public sealed class GarageExhaustOptionsPanel : GaragePanel
{
    /// <summary>
    /// The order gives both the cell and the loudness, so a new muffler must go in at its place
    /// here, in MufflerNames and in the authored cells and pictures.
    /// </summary>
    static readonly MufflerVariant[] Mufflers =
        [MufflerVariant.Stock, MufflerVariant.SportCatBack, MufflerVariant.RaceExhaust, MufflerVariant.StraightPipe];

    static readonly ExhaustFinish[] Finishes = [ExhaustFinish.Plain, ExhaustFinish.Burnt, ExhaustFinish.Titanium];

    static readonly (string Key, string English)[] MufflerNames =
    [
        (LocKey.UiGarageMufflerStock, "STOCK"),
        (LocKey.UiGarageMufflerSportCatBack, "SPORT CAT-BACK"),
        (LocKey.UiGarageMufflerRaceExhaust, "RACE EXHAUST"),
        (LocKey.UiGarageMufflerStraightPipe, "STRAIGHT PIPE"),
    ];

    static readonly (string Key, string English)[] FinishNames =
    [
        (LocKey.UiGarageExhaustFinishPlain, "PLAIN STEEL"),
        (LocKey.UiGarageExhaustFinishBurnt, "BURNT STEEL"),
        (LocKey.UiGarageExhaustFinishTitanium, "BURNT TITANIUM"),
    ];

    [Authored] Mode mode;
    [Authored] PartGridCard[] cells = [];
    /// <summary>
    /// One for each cell, in the same order, since OnEnter reads a picture for every cell.
    /// </summary>
    [Authored] Sprite[] pictures = [];

    public enum Mode { Muffler, Finish }

    /// <summary>
    /// Is -1 when the fitted value is not in the table, and then no cell is marked as on the car.
    /// </summary>
    int CurrentIndex => mode == Mode.Finish
        ? Array.IndexOf(Finishes, SelectionState.SelectedExhaustFinishForCurrentCar)
        : Array.IndexOf(Mufflers, SelectionState.SelectedMufflerForCurrentCar);

    /// <summary>From 1 to 4.</summary>
    public static int Loudness(MufflerVariant muffler) => 1 + Math.Max(0, Array.IndexOf(Mufflers, muffler));

    /// <summary>
    /// A finish that is not in the table counts as the first, plain.
    /// </summary>
    public static int FinishIndex(ExhaustFinish finish) => Math.Max(0, Array.IndexOf(Finishes, finish));

    /// <summary>
    /// Loudness less one is the index again: RaceExhaust stands at 2, has loudness 3 and so reads
    /// name 2. A muffler not in the table reads as stock.
    /// </summary>
    public static string MufflerName(MufflerVariant muffler) => Translated(MufflerNames[Loudness(muffler) - 1]);

    public static string FinishName(ExhaustFinish finish) => Translated(FinishNames[FinishIndex(finish)]);

    protected override void OnBind()
    {
        foreach (var (index, cell) in cells.Index()) Wire(cell.Button, () => Pick(index));
    }

    protected override void OnEnter()
    {
        foreach (var (index, cell) in cells.Index())
        {
            cell.SetDetails(null, NameAt(index));
            cell.SetArtwork(pictures[index]);
        }
        Sync();
    }

    static string Translated((string Key, string English) name) => LocalizationService.Get(name.Key, name.English);

    string NameAt(int index) => Translated(mode == Mode.Finish ? FinishNames[index] : MufflerNames[index]);

    int RequiredLevel(int index)
    {
        // What is fitted now is open whatever its level, as is everything when there is no owned
        // car or no selected car to judge by.
        if (index == CurrentIndex || Garage.InventoryOwnedCar == null || SelectionState.SelectedCar is not { } car)
            return ContentLocks.Unlocked;
        // The factory muffler is looked up by car, but the factory finish belongs to the selected
        // exhaust. With no exhaust selected, no finish counts as stock.
        var (stock, level) = mode == Mode.Muffler
            ? (FactoryParts.Muffler(car) == Mufflers[index], ContentLocks.RequiredLevelForMuffler(Mufflers[index]))
            : (SelectionState.SelectedExhaustForCurrentCar?.StockFinish == Finishes[index],
                ContentLocks.RequiredLevelForExhaustFinish(Finishes[index]));
        return stock ? ContentLocks.Unlocked : level;
    }

    void Pick(int index)
    {
        int level = RequiredLevel(index);
        if (ContentLocks.IsUnlocked(level))
        {
            Apply(index);
            return;
        }
        // The id is the enum member's name, so renaming a member would change the key its lifted
        // lock goes by.
        var (noun, kind, id) = mode == Mode.Finish
            ? ("finish", ContentLocks.ExhaustFinishKey, Finishes[index].ToString())
            : ("muffler", ContentLocks.MufflerKey, Mufflers[index].ToString());
        // Accepting lifts the lock and fits the choice in one go, so no second press is needed.
        LockedContentNotice.OfferSkip(level, $"The {NameAt(index)} {noun}", NameAt(index), silverPrice: 0, () =>
        {
            ContentLocks.Lift(kind, id);
            Apply(index);
            return true;
        }, icon: pictures[index]);
    }

    void Apply(int index)
    {
        if (mode == Mode.Finish) Garage.SetExhaustFinish(Finishes[index]);
        else Garage.SetMuffler(Mufflers[index]);
        // All cells are painted again, since the one that was on the car must lose its mark and
        // may now show a lock.
        Sync();
    }

    void Sync()
    {
        foreach (var (index, cell) in cells.Index())
        {
            int level = RequiredLevel(index);
            // Being on the car is tested first, so the fitted cell never shows as locked.
            var state = index == CurrentIndex ? PartGridCard.State.OnCar
                : ContentLocks.IsUnlocked(level) ? PartGridCard.State.None
                : PartGridCard.State.Locked;
            cell.SetPart(state, ContentLocks.Label(level), picked: false, copies: 0);
        }
    }
}
