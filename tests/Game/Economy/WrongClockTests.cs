/*
 * Checks that a device clock set wrong, late or early, neither costs the player time nor stops the
 * days. Shift moves the clock's reading and Wait lets time pass; Relaunch starts a new session in
 * between. The story's day index, the time left to buy back a car, the silver booster and the rim
 * shelf are then compared with the time really spent.
 */
using Vantor.Story;

namespace Vantor.Tests.Economy;

public class WrongClockTests : EconomyTest
{
    [Theory]
    [InlineData(30), InlineData(48), InlineData(11 * 365 * 24)]
    public void AClockThatWasLateCostsNothingWhenItIsRightAgain(int hours)
    {
        StartCareer();
        CarSale.Sell(AddCar(), stripped: false);
        long today = StoryClock.DayIndex;
        Clock.Shift(-hours);
        Relaunch();
        Assert.Single(CarSale.SoldCars);
        Clock.Wait(0.5);
        Clock.Shift(hours);
        // Of the 24 hours for buying the car back only the half hour waited is gone, however far
        // the clock was moved.
        Assert.Equal((today, 23.5), (StoryClock.DayIndex, CarSale.TimeLeft(CarSale.SoldCars.Single()).TotalHours));
    }

    [Fact]
    public void AfterAYearAheadEachDayBringsTheNext()
    {
        StartCareer();
        Clock.Shift(365 * 24);
        BoosterWallet.Grant(BoosterType.Silver, 1, "test");
        Assert.True(BoosterService.TryActivateSilver());
        long day = StoryClock.DayIndex;
        Relaunch();
        Clock.Wait(0.1);
        Clock.Shift(-365 * 24);
        for (int start = 0; start < 3; start++)
        {
            BoosterClock.Restart(Clock);
            // The day reached under the wrong date is held after the clock goes back. The booster
            // still runs after 0.1 hours but has ended by the second session, at 0.6 hours.
            Assert.Equal((day, start == 0), (StoryClock.DayIndex, BoosterService.IsSilverActive));
            Clock.Wait(0.5);
            StorySave.Save();
            Relaunch();
        }

        var shelf = RimShopService.CurrentStockDefinitions;
        for (int days = 1; days <= 3; days++)
        {
            Clock.Wait(24);
            Relaunch();
            Assert.False(BoosterService.IsSilverActive);
            Assert.Equal(day + days, StoryClock.DayIndex);
            Assert.NotEqual(shelf, shelf = RimShopService.CurrentStockDefinitions);
            StorySave.Save();
        }
    }

    /// <summary>Whose booster ended under the wrong date, in a version that kept the booster's last moment.</summary>
    [Fact]
    public void ABoosterThatEndedAYearAheadHoldsNoDay()
    {
        const int yearHours = 365 * 24;
        StartCareer();
        Clock.Shift(yearHours);
        // Plants a last moment that lies a year ahead once the clock is right. Were the day to
        // wait for it, the index would stand still in the loop below.
        Story.boosters.lastObservedUtcUnixSeconds = StoryClock.NowUnixSeconds;
        long day = StoryClock.DayIndex;
        StorySave.Save();
        Clock.Shift(-yearHours);
        for (int days = 0; days < 3; days++)
        {
            Relaunch();
            Assert.False(BoosterService.IsSilverActive);
            Assert.Equal(day + days, StoryClock.DayIndex);
            StorySave.Save();
            Clock.Wait(24);
        }
    }
}
