/*
 * Runs the shower from the request to the last sound. Play and PlayXp choose sheet, count, sounds
 * and target; Start ends any earlier shower, takes coins from the pool and starts the Shower
 * routine. That routine ages all coins by one clock and calls Land as each reaches the wallet.
 * Clear ends both a finished and a cancelled shower: it hides the coins, empties the shared fields
 * and hands back the completion, which the caller raises or drops.
 */
using Vantor.Audio;
using Vantor.UI.Widgets;

namespace Vantor.UI.Animation;

/// <summary>Shows a reward being paid: spinning coins spring out of it and fly into the wallet. One shower runs at a time.</summary>
public sealed partial class CurrencyFlyout : Component
{
    const float SealAfterLastArrival = 0.13f;

    /// <summary>
    /// The last figure is the least time in seconds between two arrival sounds; Land turns it into
    /// a number of coins.
    /// </summary>
    static readonly ShowerSound SilverSound = new(UICue.SilverRelease, UICue.SilverArrive, UICue.SilverBank, UICue.SilverTravel, 0.073f);
    static readonly ShowerSound GoldSound = new(UICue.GoldRelease, UICue.GoldArrive, UICue.GoldBank, UICue.GoldTravel, 0.105f);
    static readonly ShowerSound XpSound = new(UICue.XpStart, UICue.XpTick, UICue.XpFinish, null, 0.12f);

    [Authored] UiRect layer;
    [Authored] RawImage coinTemplate;
    [Authored] Texture silverSpinSheet, goldSpinSheet, xpSpinSheet;
    [Authored] int silverCoinCount = 13, goldCoinCount = 10, xpOrbCount = 10;
    [Authored] float coinStaggerSeconds = 0.025f, scatterSeconds = 0.26f, travelSeconds = 0.72f;

    /// <summary>
    /// Grows to the largest shower so far. Coins are switched off between showers and not
    /// destroyed.
    /// </summary>
    readonly List<RawImage> pool = [];
    Routine? shower;
    Action? completed, firstArrival;

    public bool Playing => shower is { IsDone: false };

    public bool Play(WheelSpinPrizeKind kind, UiRect source, Action? onCompleted = null, Action? onFirstArrival = null) =>
        source != null && Play(kind, source.ScreenRect.Center, onCompleted, onFirstArrival);

    /// <summary>
    /// From a point of the screen. False when nothing flies, as without a wallet: the caller then releases what it holds.
    /// </summary>
    public bool Play(WheelSpinPrizeKind kind, Vector2 source, Action? onCompleted = null, Action? onFirstArrival = null)
    {
        // Without a target it leaves before Start, so a shower already in flight goes on and
        // neither callback is kept.
        if (!CurrencyWallet.TryGetFlyoutTarget(kind, out var target)) return false;
        // Every kind other than gold flies as silver.
        bool started = kind == WheelSpinPrizeKind.Gold
            ? Start(goldSpinSheet, source, target, goldCoinCount, onCompleted, GoldSound)
            : Start(silverSpinSheet, source, target, silverCoinCount, onCompleted, SilverSound);
        // Only now, because Start clears the field on its way through Cancel. The first coin lands
        // after at least one frame, so this is still in time.
        if (started) firstArrival = onFirstArrival;
        return started;
    }

    public bool PlayXp(UiRect source, UiRect target, Action? onCompleted = null) => source != null && target != null
        && Start(xpSpinSheet, source.ScreenRect.Center, target.ScreenRect.Center, xpOrbCount, onCompleted, XpSound);

    /// <summary>
    /// Drops the pending completion unless asked to raise it. The first-arrival callback is dropped
    /// in either case.
    /// </summary>
    public void Cancel(bool invokeCompletion = false)
    {
        if (shower != null) UIAudio.CancelDelayed();
        StopRoutine(shower);
        // The fields are emptied before the callback runs, so it may start a new shower without
        // having it wiped.
        var pending = Clear();
        if (invokeCompletion) pending.Raise();
    }

    bool Start(Texture sheet, Vector2 source, Vector2 target, int count, Action? onCompleted, ShowerSound sound)
    {
        // Tested before Cancel, so a refused start leaves the running shower alone.
        if (layer == null || coinTemplate == null || sheet == null || !IsRunning) return false;
        Cancel();
        completed = onCompleted;
        if (Node.Parent != null) Node.SiblingIndex = Node.Parent.ChildCount - 1;

        // Coins are children of the layer, so both ends of the flight must be in its local space.
        Vector2 start = layer.ScreenToLocal(source), destination = layer.ScreenToLocal(target);
        // At least one coin, since Shower reads the last one's delay.
        var coins = new CoinMotion[Math.Max(count, 1)];
        for (int i = 0; i < coins.Length; i++)
            coins[i] = Launch(Coin(i, sheet), i, coins.Length, start, destination);
        shower = StartRoutine(Shower(coins, sound));
        return true;
    }

    RawImage Coin(int index, Texture sheet)
    {
        // Start asks for indexes from 0 upwards, so one that is missing is always the next to add.
        if (index == pool.Count) pool.Add(coinTemplate.Node.Clone(layer.Node).Get<RawImage>()!);
        var coin = pool[index];
        coin.Node.Name = "Currency Coin";
        coin.Touchable = false;
        coin.Picture = sheet;
        coin.Tint = Color.White;
        coin.Node.LocalScale = Vector3.Zero;
        coin.Node.Active = true;
        return coin;
    }

    IEnumerator Shower(CoinMotion[] coins, ShowerSound sound)
    {
        // The last coin sets the length. For 13 silver coins that is 0.26 + 0.72 + 12 * 0.025 =
        // 1.28 seconds, and each lands about 0.82 seconds after its own delay.
        float total = scatterSeconds + travelSeconds + coins[^1].Delay, contact = scatterSeconds + ContactPoint * travelSeconds;
        int landed = 0;
        UIAudio.PlayDetail(sound.Release);
        for (float elapsed = 0f; elapsed < total;)
        {
            yield return null;
            // Read before the clock moves on, so the travel sound plays just once, in the frame
            // that crosses the end of the scatter.
            bool scattering = elapsed < scatterSeconds;
            elapsed += Time.UnscaledFrame;
            foreach (var coin in coins)
                Animate(coin, elapsed - coin.Delay);
            if (scattering && elapsed >= scatterSeconds && sound.Travel is { } travel) UIAudio.PlayDetail(travel);
            // Delays rise with the index, so one cursor is enough. A long frame may land several
            // coins, and all have landed before the loop ends, as contact comes before the end of
            // a flight.
            for (; landed < coins.Length && elapsed >= coins[landed].Delay + contact; landed++)
                Land(landed, coins.Length, sound);
        }

        Clear().Raise();
    }

    void Land(int index, int count, ShowerSound sound)
    {
        (var first, firstArrival) = (firstArrival, null);
        // The field was emptied in the same step that read it, so later coins find nothing to
        // raise.
        first.Raise();

        // Silver gives 0.073 / 0.025 = 2.92, so every third coin sounds; gold gives 4.2, so every
        // fifth. The last coin sounds regardless, even if the gap is then shorter.
        int stride = Math.Max(1, Maths.CeilToInt(sound.MinGap / Math.Max(coinStaggerSeconds, 0.001f)));
        bool last = index == count - 1;
        if (last || index % stride == 0) UIAudio.PlayDetail(sound.Arrive);
        if (last) UIAudio.PlayDelayed(sound.Close, SealAfterLastArrival);
    }

    /// <summary>Puts the coins away and answers the completion that was pending.</summary>
    Action? Clear()
    {
        foreach (var coin in pool)
            coin.Node.Active = false;
        var pending = completed;
        (shower, completed, firstArrival) = (null, null, null);
        return pending;
    }

    readonly record struct ShowerSound(UICue Release, UICue Arrive, UICue Close, UICue? Travel, float MinGap);
}
