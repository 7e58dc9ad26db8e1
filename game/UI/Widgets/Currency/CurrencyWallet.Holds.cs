/*
 * Keeps the Gold and Silver holds that every wallet subtracts from its balance, and finds where
 * flying coins should land. A caller holds an amount as it is granted, then releases it when the
 * coins arrive; HoldChanged makes the enabled wallets redraw. With a balance of 500 and 100 held,
 * they show 400.
 */
namespace Vantor.UI.Widgets;

// Holds outlive the wallets of single screens.
public sealed partial class CurrencyWallet
{
    static readonly CurrencyHold goldHold = new(), silverHold = new();
    static readonly List<CurrencyWallet> Shown = [];
    static CurrencyWallet instance;

    static CurrencyWallet() => GameLoop.Resetting += ResetHolds;

    public static event Action? HoldChanged;

    public static void HoldGold(int amount) => Hold(goldHold, amount);
    public static void HoldSilver(int amount) => Hold(silverHold, amount);

    /// <summary>Lets the shown balance count up by the amount.</summary>
    public static void ReleaseGold(int amount) => Release(goldHold, amount);

    public static void ReleaseSilver(int amount) => Release(silverHold, amount);
    public static void ReleaseGoldNow() => ReleaseNow(goldHold);
    public static void ReleaseSilverNow() => ReleaseNow(silverHold);

    public static void ResetHolds()
    {
        goldHold.Clear();
        silverHold.Clear();
        // This drops every subscriber too; a wallet subscribes again in OnEnable.
        HoldChanged = null;
    }

    /// <summary>Where on the screen coins should land: on their icon as it stands when the wallet is not slid away.</summary>
    public static bool TryGetFlyoutTarget(WheelSpinPrizeKind kind, out Vector2 position)
    {
        position = default;
        if (!instance.IsAlive() || kind is not (WheelSpinPrizeKind.Gold or WheelSpinPrizeKind.Silver)) return false;
        if ((kind == WheelSpinPrizeKind.Gold ? instance.goldIcon : instance.silverIcon) is not { } icon) return false;

        position = icon.Rect.ScreenRect.Center;
        // Adds the way back from the root's present place to its authored one. TransformNormal
        // applies the parent's scale and rotation without its translation, as suits an offset.
        if (instance.positionRoot is { Parent: { } parent } root)
            position += Vector2.TransformNormal(instance.authoredRootPosition - root.Position, parent.ToScreen);
        return true;
    }

    static void Hold(CurrencyHold hold, int amount)
    {
        hold.Hold(amount);
        HoldChanged.Raise();
    }

    static void Release(CurrencyHold hold, int amount)
    {
        if (amount < 1 || hold.Held < 1) return;
        hold.Release(amount, Time.UnscaledNow);
        HoldChanged.Raise();
    }

    static void ReleaseNow(CurrencyHold hold)
    {
        // Held is already 0 while the last release still counts up, so Counting is tested too, and
        // the count can be cut short.
        if (hold.Held < 1 && !hold.Counting) return;
        hold.Clear();
        HoldChanged.Raise();
    }
}
