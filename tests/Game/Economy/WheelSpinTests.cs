/*
 * Checks the prize wheel, from the odds of a single draw to the daily supply of spins.
 * WheelSpinPool draws prizes from a seeded source of luck, so runs repeat; Pity carries the counts
 * of spins since the last rare prize and the last car from one draw to the next. WheelSpinTurn
 * takes a spin from the player and grants what was drawn, while WheelSpinWallet hands out the
 * daily ones.
 */
using Vantor.Car.Preview;
using Vantor.UI.Rewards;
using Pity = Vantor.Economy.WheelSpinPool.Pity;

namespace Vantor.Tests.Economy;

public class WheelSpinTests : EconomyTest
{
    const int Spins = 100_000;

    public WheelSpinTests() => WheelSpinPool.Luck = new(1);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PrizesComeAsOftenAsTheTablesSay(bool super)
    {
        // Passing the default pity to each draw keeps the counts from building up, so the plain
        // odds are measured.
        var counts = Enumerable.Range(0, Spins).Select(_ => super ? WheelSpinPool.DrawSuper() : WheelSpinPool.Draw(default))
            .CountBy(prize => prize).ToDictionary();
        void AssertOdds(int count, float percent)
        {
            // Four standard deviations, taken as the root of the expected count. A prize of 1
            // percent is expected 1000 times, give or take 126; one of 0 percent must not come at
            // all.
            double expected = Spins * percent / 100, spread = 4 * Math.Sqrt(expected);
            Assert.InRange(count, expected - spread, expected + spread);
        }

        var table = super ? EconomyFormulas.Spec.spins.Superspin : EconomyFormulas.Spec.spins.Wheel;
        Assert.Equal(100, EconomyFormulas.Value(table).TotalPercent);
        foreach (var row in table)
            AssertOdds(counts.Where(won => WheelSpinPool.SliceOf(won.Key) == row.Label).Sum(won => won.Value), row.Percent);
        foreach (var prize in super ? WheelSpinPool.SuperPrizes : WheelSpinPool.Prizes)
            AssertOdds(counts.GetValueOrDefault(prize), prize.Weight);
    }

    [Fact]
    public void NobodyWaitsLongerThanThePityAllows()
    {
        var pity = Pity.Current;
        Assert.Equal((1, 0.0625), (Math.Round(WheelSpinPool.RareChance(pity), 4), Math.Round(WheelSpinPool.CarChance(pity), 4)));
        var longest = (Rare: 0, Car: 0);
        for (int spin = 0; spin < 5000; spin++)
        {
            pity = pity.After(WheelSpinPool.Draw(pity));
            longest = (Math.Max(longest.Rare, pity.SinceRare), Math.Max(longest.Car, pity.SinceCar));
        }
        // The limits are reached but not passed: after 19 spins without a rare prize the 20th
        // brings one, and after 59 without a car the 60th does.
        Assert.Equal((19, 59), longest);
        for (int spin = 0; spin < 500; spin++)
            Assert.Contains(WheelSpinPool.DrawTripleSuper(), prize => !WheelSpinPool.IsBasicSuper(prize));
    }

    [Fact]
    public void EveryPrizeReachesThePlayer()
    {
        long Holdings() => Story.cash + ClubEconomy.Gold + CarInventory.Count + ItemInventory.Count + Story.boosters.silverOwned
            + CouponWallet.Categories.Sum(CouponWallet.GetCount);
        using var oneWrite = Vantor.Save.SaveCoordinator.BeginMutation(default);
        foreach (var prize in WheelSpinPool.Prizes.Concat(WheelSpinPool.SuperPrizes))
        {
            long before = Holdings();
            Assert.True(prize.CanGrant);
            // The comparison goes by the order in which the enum declares its kinds, so moving or
            // inserting one changes which prizes need an icon.
            if (prize.Kind is WheelSpinPrizeKind.Gold or >= WheelSpinPrizeKind.TuningKit) Assert.True(prize.TryResolveIcon(out _, out _));
            prize.Grant();
            // Holdings adds up money and item counts alike, so a grant must raise the total by the
            // prize's amount, whatever its kind, and touch nothing else counted there.
            Assert.Equal(before + prize.Amount, Holdings());
            Assert.True(WheelSpinPool.ValueOf(WheelSpinPool.DrawFiller(prize, super: false)) <= WheelSpinPool.ValueOf(prize));
        }
        Assert.Equal(5, WheelSpinPool.Prizes.Count(prize => prize.Kind == WheelSpinPrizeKind.Coupon));
    }

    [Fact]
    public void ATripleSpinCountsEachReelTowardsThePity()
    {
        (Story.welcomeSpinTaken, Story.wheelSpinsSinceCar, Story.tripleWheelSpins) = (true, 58, 1);
        Assert.Null(WheelSpinTurn.Take(WheelSpinType.Super));
        // Starting at 58 spins without a car, the first reel brings the count to 59, so the second
        // must be a car. That resets it to 0, and the third reel leaves it at 1.
        Assert.Equal(WheelSpinPrizeKind.Car, WheelSpinTurn.Take(WheelSpinType.Triple)[1].Kind);
        Assert.Equal((0, 1, 1), (Story.tripleWheelSpins, Story.wheelSpinsSinceCar, CarInventory.Count));
        var reels = Events.FindAll(report => report.Name == "spin_reward");
        Assert.Equal([false, true, false], reels.Select(report => report.Fields["pity_hit"]));
    }

    [Fact]
    public void ACarIsPicturedInTheRimsThatItIsWonWith()
    {
        foreach (var prize in WheelSpinPool.Prizes.Where(prize => prize.Kind == WheelSpinPrizeKind.Car))
        {
            prize.Grant();
            // The won car is read as the last one owned, so this relies on new cars being added at
            // the end.
            var (pictured, won) = (PrizePictures.PhotoOf(prize), CarPreviewRequest.ForOwnedCar(CarInventory.OwnedCars[^1]));
            Assert.Equal(RimsOf(won), RimsOf(pictured));
        }
        static (string, string, PaintColor) RimsOf(CarPreviewRequest car) =>
            (car.Wheel.Id, car.Customization.RimFinish.Id, car.Customization.RimColor);
    }

    [Fact]
    public void TwoSpinsComeEachDayAndSettingTheClockBackBringsNoMore()
    {
        StartCareer();
        WheelSpinWallet.Add(1);
        Assert.True(WheelSpinTurn.Take(WheelSpinType.Regular)[0].CountsAsRare);
        Clock.Wait(23);
        Assert.Equal((0, TimeSpan.FromHours(1)), (WheelSpinWallet.Spins, WheelSpinWallet.DailyTimeRemaining));
        Clock.Wait(50);
        // 73 hours have passed since the start, yet only two spins wait: missed days do not add
        // up. The full 24 hours left show that the next wait runs from the collection, as fixed
        // days would leave 23.
        Assert.Equal((2, TimeSpan.FromHours(24)), (WheelSpinWallet.Spins, WheelSpinWallet.DailyTimeRemaining));

        foreach (int hours in new[] { -48, 48, -48, 48 })
        {
            Clock.Shift(hours);
            Relaunch();
            Assert.Equal(2, WheelSpinWallet.Spins);
        }
    }
}
