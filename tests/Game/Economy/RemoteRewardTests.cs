/*
 * Checks that remotely set reward values take hold only at the next launch, that a failed fetch or
 * a damaged store leaves the defaults, and that ad offers stop at a daily cap. The tests work
 * through the base class: Stage keeps values for later, Relaunch starts the next session, and
 * Retune brings a new set into force in one call.
 */
using static Vantor.Economy.RemoteTuning;

namespace Vantor.Tests.Economy;

public class RemoteRewardTests : EconomyTest
{
    [Fact]
    public void RemoteValuesHoldFromTheNextLaunchUntilTheServerWithdrawsThem()
    {
        Stage(new Dictionary<string, string> { [RacePayScaleKey] = " 3 ", [TuningIdKey] = "winter.1", [RaceAdBonusShareKey] = "0.5" });
        // Staging alone changes nothing, so the win is still 1000 here. After Relaunch it is 2000,
        // as the 3 is held at 2, and the share of 0.5 becomes the label x1.5.
        Assert.Equal(1000, EconomyFormulas.TypicalWin(2.5f));
        Assert.Contains("Ignored 'tuning_id'", Assert.Single(Warnings));
        Relaunch();
        Assert.Equal((2000, "spec", "x1.5"), (EconomyFormulas.TypicalWin(2.5f), TuningId, ClubEconomy.PostRaceAdMultiplierLabel));

        // NaN leaves the pay scale at the 2 already held, while the share, missing from this set,
        // reads 1 again.
        Retune((RacePayScaleKey, "NaN"));
        Assert.Equal((2, 1), (RacePayScale, RaceAdBonusShare));
        Stage(new Dictionary<string, string>());
        Retune((RacePayScaleKey, "3"));
        Assert.Equal(2, RacePayScale);
    }

    [Fact]
    public void AFailedFetchAndADamagedStoreLeaveTheSheetsValues()
    {
        var source = Source;
        int fetches = 0;
        Preferences.SetString(PendingPrefsKey, "{ \"values\": [ 7");
        Source = () => throw new IOException($"offline {++fetches}");
        FetchForNextLaunch();
        // A second call must not ask the source again, even after a failure, so the counter stays
        // at 1.
        FetchForNextLaunch();
        Source = source;
        Assert.Equal((1, 1, false), (fetches, RacePayScale, AdsEnabled));
    }

    [Fact]
    public void OffersNeedTheSwitchAndThePrologueAndStopAtTheirDailyCap()
    {
        AdPlacement[] Offered() => [.. Enum.GetValues<AdPlacement>().Where(AdRewards.Offered)];
        Retune((AdsEnabledKey, "1"));
        Assert.Equal([AdPlacement.RaceBonus], Offered());
        StartCareer();
        Assert.Equal(5, Offered().Length);

        string refusal = null;
        void Claim(bool pays = true) => AdRewards.Watch(
            AdPlacement.DailyBonus, () => ClubEconomy.TryGrantRewardedCash(1000, "daily bonus") && pays, text => refusal = text);
        // The callback grants the cash before it returns false, so a balance of 0 shows that the
        // grant is undone and no use is counted.
        Claim(pays: false);
        Assert.Equal((0, 0, null), (Story.cash, AdRewards.UsedToday, refusal));
        // Setting the clock back a day and forward again must not open a second claim; waiting 24
        // hours does.
        foreach (int hours in new[] { 0, -24, 24 })
        {
            Clock.Shift(hours);
            Relaunch();
            Claim();
        }
        Assert.Equal((1000, "That reward has been used for today."), (Story.cash, refusal));
        Clock.Wait(24);
        Claim();
        Assert.True(Story.cash == 2000 && AdRewards.UsedUpToday(AdPlacement.DailyBonus));

        Retune();
        Assert.Equal([AdPlacement.RaceBonus], Offered());
    }

    [Fact]
    public void WithoutANetworkEveryLoadFailsAndThePrivacyFormStillCloses()
    {
        Assert.Null(MonetizationPlatformSettings.Instance.MediationAndroidAppKey);
        List<string> heard = [];
        AdsService.RewardedAdUnavailable += heard.Add;
        using var network = new MediationRewardedNetwork(AdsService.EnsureInstance(), "key", "unit", new());
        network.Initialize();
        network.Load();
        AdsService.ShowPrivacyOptions(() => heard.Add("closed"));
        Assert.Empty(heard);
        GameLoop.Advance();
        AdsService.RewardedAdUnavailable -= heard.Add;
        Assert.Equal(["no ad network", "closed"], heard);
        Assert.False(network.Show() || AdsService.PrivacyOptionsRequired);
    }
}
