using Vantor.AI;
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.Story;

namespace Vantor.UI.Race;

/// <summary>Who stands on the versus card, in which car.</summary>
static class VersusSides
{
    public static VersusSide Player(RaceConfig? config)
    {
        string name = LocalPlayerProfile.HasDisplayName ? LocalPlayerProfile.DisplayName : "Player";
        if (config is { IsDrivingTutorial: true, TutorialCarOffer: { Car: not null } offer })
            return new VersusSide(name, CarPreviewRequest.ForStarterOffer(offer, default), offer.Car, []);
        if (config is { HasDressedLoaner: true }) return Bot(name, config.LoanerLoadout, config.LoanerCar, difficulty: null);
        VersusSide own = Local(name, config?.LoanerCar ?? SelectionState.SelectedCar);
        return own.Car == null ? own : own with { Build = PlayerEntry.For(config).Build };
    }

    /// <summary>In one of the player's cars, as it stands in the garage.</summary>
    public static VersusSide InPlayersCar(string? name, CarDefinition? car)
    {
        using var loadout = CarLoadoutKey.Use(CarInventory.OfModel(car?.Id));
        return Local(name, car);
    }

    static VersusSide Local(string? name, CarDefinition? car) =>
        car == null
            ? new VersusSide(name)
            : new VersusSide(name, CarPreviewRequest.ForLocalSetup(car), car, CarPerformanceStore.GetInstalled(car));

    public static VersusSide Rival(RaceConfig config, RaceOpponent opponent)
    {
        string? name = opponent.UnknownFace != null ? "Unknown"
            : Array.Find([opponent.DisplayName, opponent.Driver?.DisplayName, "Rival"], text => !string.IsNullOrWhiteSpace(text));
        if (opponent.UsePlayerBuild) return InPlayersCar(name, opponent.Car);
        // In a drift match a rival drives their own car just as it is.
        return Bot(name, opponent.Driver, CarOf(opponent), config.IsDriftBattle ? null : RaceDifficultyResolver.ForRacing(config, opponent));
    }

    /// <summary>
    /// The other driver of a drift match, who does not start beside the player and so is no opponent on the grid. A lesson's stretch names its
    /// teacher.
    /// </summary>
    public static RaceOpponent? DriftRival(RaceConfig config)
    {
        var teacher = config.IsDriftBattle ? DriftBattlePrototypeController.Instance?.RivalDriver : null;
        if ((config.DriftRival ?? teacher) is not { } driver) return null;
        string faceKey = config.IsSideWork ? SideWork.FaceKey(config.SideOfferId) : config.MapEventId;
        return new RaceOpponent
        {
            Driver = driver,
            Car = driver.PreferredCar,
            UnknownFace = driver.IsGenerated ? DriverArtwork.UnknownFace(faceKey, 0) : null,
        };
    }

    public static CarDefinition? CarOf(RaceOpponent opponent) => opponent.Car ?? opponent.Driver?.PreferredCar;

    static VersusSide Bot(string? name, BotDriverDefinition? driver, CarDefinition? car, RaceDifficultyProfile? difficulty)
    {
        if (car == null) return new VersusSide(name);
        CarPreviewRequest photo = driver == null ? CarPreviewRequest.ForStockCar(car) : CarPreviewRequest.ForBotDriver(driver, car);
        return new VersusSide(name, photo, car, BotCarSetup.ResolveBuild(driver!, car, difficulty));
    }
}
