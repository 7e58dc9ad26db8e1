/*
 * A tile's place in the array is taken as the number of its WheelSpinType, so the authored order
 * must follow that enum. OnBound ties the tiles to the payload, and each change of the wallet runs
 * Refresh again.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Rewards;

public sealed record WheelSpinTypePickerData(WheelSpinType Current, Action<WheelSpinType> Picked);

/// <summary>PICK A SPIN: a tile for each kind, kept current.</summary>
public sealed class WheelSpinTypePickerContent : PopupContentView
{
    [Authored] WheelSpinTypeTile[] tiles = [];

    WheelSpinTypePickerData? data;
    float nextClock;

    protected override void OnBound()
    {
        // With another payload this is null: no tile is marked and a tap does nothing.
        data = Request.Payload as WheelSpinTypePickerData;
        for (int i = 0; i < tiles.Length; i++) tiles[i].Bind((WheelSpinType)i, type => data?.Picked?.Invoke(type));
        Refresh();
    }

    protected override void OnEnable() => WheelSpinWallet.Changed += Refresh;

    protected override void OnDisable() => WheelSpinWallet.Changed -= Refresh;

    protected override void OnFrame()
    {
        // Rewrites the clock at most once a second.
        if (!tiles[0].ShowsTimer || Time.UnscaledNow < nextClock) return;
        nextClock = Time.UnscaledNow + 1f;
        tiles[0].ShowTimer(WheelSpinTexts.FormatTimer(WheelSpinWallet.DailyTimeRemaining));
    }

    void Refresh()
    {
        for (int i = 0; i < tiles.Length; i++) tiles[i].Show(WheelSpinWallet.Count((WheelSpinType)i), data?.Current == (WheelSpinType)i);
        // Lets the next frame write the clock at once, as the tile may just have begun to show it.
        nextClock = 0f;
    }
}
