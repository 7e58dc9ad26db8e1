/*
 * Serves the remotely tuned values to the rest of the game, each with a fallback. A property asks
 * Number, which gets the saved text through ActiveValue, and TryParse checks it and holds it to
 * its key's Rule. The first such read loads the saved values through EnsureLoaded, so no separate
 * start-up call is needed.
 */
using System.Globalization;

namespace Vantor.Economy;

/// <summary>The few values that the server may retune. What is fetched now holds from the next launch, never in this one.</summary>
public static partial class RemoteTuning
{
    public const string RacePayScaleKey = "race_pay_scale";
    public const string RaceAdBonusShareKey = "race_ad_bonus_share";
    public const string TodaysFindDiscountKey = "todays_find_discount";
    public const string AdsEnabledKey = "ads_enabled";
    public const string TuningIdKey = "tuning_id";

    const int LongestTuningId = 36;

    /// <summary>
    /// A numeric key must have a rule here: without one it is neither staged nor read back, and its
    /// property returns the fallback.
    /// </summary>
    static readonly Dictionary<string, Rule> NumberRules = new()
    {
        [RacePayScaleKey] = new(0.5f, 2),
        [RaceAdBonusShareKey] = new(0, 1),
        [TodaysFindDiscountKey] = new(0, 0.3f),
        [AdsEnabledKey] = new(0, 1),
    };

    /// <summary>
    /// Null means not loaded yet, which is what makes EnsureLoaded do its work.
    /// </summary>
    static Dictionary<string, string>? active;
    static bool fetchStarted;
    static bool? adsEnabled;

    static RemoteTuning() => GameLoop.Resetting += ResetStatics;

    public static float RacePayScale => Number(RacePayScaleKey, 1);
    public static float RaceAdBonusShare => Number(RaceAdBonusShareKey, EconomyFormulas.Spec.ads.RaceBonusShare);
    public static float TodaysFindDiscount => Number(TodaysFindDiscountKey, EconomyFormulas.Spec.market.TodaysFindDiscount);
    /// <summary>
    /// Off unless the server turns it on. The first answer is kept until ResetStatics.
    /// </summary>
    public static bool AdsEnabled => adsEnabled ??= Number(AdsEnabledKey, 0) >= 0.5f;
    public static string TuningId => ActiveValue(TuningIdKey) ?? "spec";

    /// <summary>
    /// Acts like a new launch: the next read loads again and merges pending values, and one more
    /// fetch may start.
    /// </summary>
    public static void ResetStatics() => (active, fetchStarted, adsEnabled) = (null, false, null);

    /// <summary>
    /// The fallback is returned as given, without the key's range.
    /// </summary>
    public static float Number(string key, float fallback) => TryParse(key, ActiveValue(key), out float value) ? value : fallback;

    public static bool IsKnown([NotNullWhen(true)] string? key) => key == TuningIdKey || (key != null && NumberRules.ContainsKey(key));

    /// <summary>
    /// A number out of range still passes, because TryParse clamps it rather than refusing it.
    /// </summary>
    public static bool Valid(string key, [NotNullWhen(true)] string? value)
    {
        if (string.IsNullOrEmpty(value)) return false;
        if (key != TuningIdKey) return TryParse(key, value, out _);
        return value.Length <= LongestTuningId && value.All(letter => char.IsLetterOrDigit(letter) || letter is '_' or '-');
    }

    /// <summary>A number outside its key's range is moved to the nearest end.</summary>
    public static bool TryParse(string key, string? raw, out float value)
    {
        value = 0;
        if (key == null || !NumberRules.TryGetValue(key, out var rule)) return false;
        // The invariant culture reads "1.5" alike on any device. Missing text, NaN and infinity
        // fail, while 3 for the race pay scale becomes 2.
        if (!float.TryParse(raw, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) || !float.IsFinite(number))
            return false;
        value = Math.Clamp(number, rule.Min, rule.Max);
        return true;
    }

    static string? ActiveValue(string key)
    {
        EnsureLoaded();
        return active.GetValueOrDefault(key);
    }

    readonly record struct Rule(float Min, float Max);
}
