namespace Vantor.Economy;

/// <summary>One turn of a wheel. The spin is spent and its prizes are paid together, before any reel has moved.</summary>
public static class WheelSpinTurn
{
    /// <summary>A prize for each reel; nothing, with the spin kept, when there is none to spend or a prize cannot be paid.</summary>
    public static WheelSpinPrize[]? Take(WheelSpinType type)
    {
        if (SaveCoordinator.Current.WritesBlocked) return null;
        WheelSpinWallet.EnsureInitialized();
        using var scope = SaveCoordinator.BeginMutation(SaveReason.WheelReward);
        var prizes = Draw(type);
        if (!prizes.All(prize => prize is { CanGrant: true }) || !WheelSpinWallet.TrySpend(type, out _)) return null;

        EconomyTelemetry.SpinOpened(type, WheelSpinPool.Pity.Current);
        foreach (var (reel, prize) in prizes.Index())
        {
            prize.Grant();
            EconomyTelemetry.SpinReward(type, prize, WheelSpinPool.Pity.Current, reel);
            if (!WheelSpinWallet.IsSuper(type)) WheelSpinPool.RecordWin(prize);
        }
        scope.Complete();
        return prizes;
    }

    static WheelSpinPrize[] Draw(WheelSpinType type)
    {
        if (type == WheelSpinType.TripleSuper) return WheelSpinPool.DrawTripleSuper();
        if (type == WheelSpinType.Super) return [WheelSpinPool.DrawSuper()];

        var prizes = new WheelSpinPrize[WheelSpinWallet.IsTriple(type) ? 3 : 1];
        var pity = WheelSpinPool.Pity.Current;
        for (int reel = 0; reel < prizes.Length; reel++)
        {
            prizes[reel] = WheelSpinPool.Draw(pity);
            pity = pity.After(prizes[reel]);
        }
        return prizes;
    }
}
