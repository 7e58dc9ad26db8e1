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
}
