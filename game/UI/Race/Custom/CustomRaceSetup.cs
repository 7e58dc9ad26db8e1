/*
 * Keeps the choices for a custom race in static state and turns them into a RaceConfig. The
 * setters store what was picked, and the getters for the cars check it against the cars that can
 * be chosen now and answer with a substitute if it is not among them. EnsureTrack and EnsureCar do
 * the same for SelectionState but write the substitute back, so they belong before a read of the
 * selection. BuildConfig then gathers everything, and returns null if a needed rival is missing.
 */
using Vantor.Car.Preview;
using Vantor.Story;

namespace Vantor.UI.Race;

/// <summary>
/// The free race that the player puts together, kept until the game closes. Track, stage and own car are the selection's.
/// A choice that is no longer valid is passed over, not forgotten.
/// </summary>
public static partial class CustomRaceSetup
{
    /// <summary>What a picker screen is choosing.</summary>
    public enum Pick { None, PlayerCar, Track, Opponent, RivalCar, VersusCar }

    /// <summary>
    /// These hold the raw picks, where null means that nothing was picked. Read them through the
    /// properties, which supply the fallbacks.
    /// </summary>
    static BotDriverDefinition? opponent;
    static CarDefinition? rivalCar, versusCar;

    /// <summary>
    /// A static constructor runs once, so the handler is attached a single time. A new choice needs
    /// a line here too, or it would survive a reset of the game.
    /// </summary>
    static CustomRaceSetup() => GameLoop.Resetting += static () =>
    {
        (opponent, rivalCar, versusCar) = (null, null, null);
        Mode = CustomRaceMode.TimeTrial;
        Reversed = false;
        FullLoop = false;
        ActivePick = Pick.None;
        (TimeOfDay, Weather) = (TrackTimeOfDay.Day, TrackWeather.Clear);
    };

    public static CustomRaceMode Mode { get; set; }
    public static bool Reversed { get; set; }
    public static bool FullLoop { get; set; }
    public static TrackTimeOfDay TimeOfDay { get; set; }
    public static TrackWeather Weather { get; set; }
    public static Pick ActivePick { get; set; }

    /// <summary>
    /// The first read without a pick stores the first beaten rival. If there is none yet, the field
    /// stays null and the next read tries again.
    /// </summary>
    public static BotDriverDefinition? Opponent { get => opponent ??= BeatenRivals.First; set => opponent = value; }

    public static CarDefinition? RivalCar
    {
        get
        {
            // The choices depend on the opponent, so a new opponent can invalidate the stored car.
            // The first choice then stands in, which is the driver's preferred car if he has one.
            CarDefinition[] choices = RivalCarChoices;
            return choices.Contains(rivalCar) ? rivalCar : choices.FirstOrDefault();
        }
        set => rivalCar = value;
    }

    public static CarDefinition? VersusCar
    {
        get
        {
            CarDefinition[] choices = OwnedCarsOrCatalogue;
            if (choices.Contains(versusCar)) return versusCar;
            // Prefers a car that differs from the player's. With A selected and A, B, C to choose
            // from, the answer is B; with only A, it is A.
            return Array.Find(choices, car => car != SelectionState.SelectedCar) ?? choices.FirstOrDefault();
        }
        set => versusCar = value;
    }

    public static CarDefinition[] OwnedCarsOrCatalogue =>
        CarSelectView.OwnedCarDefinitions is { Length: > 0 } owned ? owned : CarSelectView.Catalogue;

    /// <summary>
    /// The preferred car comes first because RivalCar falls back to the first entry, and Distinct
    /// drops its second appearance. With B preferred and A, B, C owned, the list is B, A, C.
    /// </summary>
    public static CarDefinition[] RivalCarChoices => Opponent?.PreferredCar is { } preferred
        ? [.. CarSelectView.OwnedCarDefinitions.Prepend(preferred).Distinct()]
        : OwnedCarsOrCatalogue;

    public static bool RivalCarIsDriverDefault => BotCarSetup.UsesAuthoredLoadout(Opponent, RivalCar);

    /// <summary>A rival who drives any car but his own drives it as the player has built it.</summary>
    public static bool RivalDrivesPlayerBuild => RivalCar != null && !RivalCarIsDriverDefault;

    public static TrackConditions Conditions => new(TimeOfDay, Weather);
    public static WeatherOverride WeatherOverride => Weather == TrackWeather.Rain ? WeatherOverride.Rain : WeatherOverride.Clear;

    public static TimeOfDayOverride TimeOfDayOverride => TimeOfDay switch
    {
        TrackTimeOfDay.Sunset => TimeOfDayOverride.Sunset,
        TrackTimeOfDay.Night => TimeOfDayOverride.Night,
        _ => TimeOfDayOverride.Day,
    };

    /// <summary>
    /// Asks about the car that is passed in, not about RivalCar, so a car can be previewed before
    /// it is picked.
    /// </summary>
    public static CarPreviewRequest RivalCarPreview(CarDefinition car) => BotCarSetup.UsesAuthoredLoadout(Opponent, car)
        ? CarPreviewRequest.ForBotDriver(Opponent, car)
        : CarPreviewRequest.ForPlayersBuild(car);

    public static void EnsureTrack()
    {
        if (SelectionState.SelectedTrack is { } track && TrackUnlocks.IsUnlocked(track)) return;
        // Tries the first unlocked track, then the default track, then the first registered one.
        // The result is still null if the registry has no tracks.
        SelectionState.SelectedTrack = (TrackUnlocks.UnlockedTracks.FirstOrDefault()
            ?? ContentRegistry.GetTrackById(TrackUnlocks.DefaultTrackId) ?? ContentRegistry.Tracks.FirstOrDefault())!;
    }

    public static void EnsureCar()
    {
        // The list pattern matches only a list with at least one car, so an empty one leaves the
        // selection as it is.
        if (OwnedCarsOrCatalogue is [var first, ..] cars && !cars.Contains(SelectionState.SelectedCar)) SelectionState.SelectedCar = first;
    }

    /// <summary>The race of every mode but two players in turn.</summary>
    public static RaceConfig? BuildConfig(TrackDefinition track)
    {
        // FullLoop may still be set from an earlier track, so it counts only if this one is a
        // closed loop. A full loop also drops the stage id, since the race is then not limited to
        // one stage.
        bool fullLoop = FullLoop && track.IsClosedLoop;
        var config = new RaceConfig
        {
            IsCustomRace = true,
            IsPlayerCustomRace = true,
            IsEndless = IsEndless,
            IsChase = IsChase,
            Mode = RaceMode,
            Track = track,
            TrackStageId = fullLoop ? null : SelectionState.SelectedStage?.Id,
            UseFullLoop = fullLoop,
            Title = ModeName(Mode),
            Subtitle = Reversed ? "CUSTOM RACE · REVERSE" : "CUSTOM RACE",
            ReverseDirection = Reversed,
            TimeOfDay = TimeOfDayOverride,
            Weather = WeatherOverride,
            StartLayout = RequiresOpponent ? RaceStartLayout.SideBySide : RaceStartLayout.LeadFollow,
        };
        if (!RequiresOpponent) return config;
        // Null tells the caller that there is no race to start. Modes without an opponent have
        // already returned above.
        if (Opponent == null || RivalCar == null) return null;

        config.Opponents.Add(new RaceOpponent { Driver = Opponent, Car = RivalCar, UsePlayerBuild = RivalDrivesPlayerBuild });
        RaceConfigFactory.ApplySideBySideGrid(config);
        return config;
    }
}
