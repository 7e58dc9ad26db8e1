/*
 * Fills one row with a place, a name and a result, coloured by whether it is the player's own.
 * ShowPlace serves the top rows and ShowOwn the separate player row. Both go through Show, which
 * sets every text and colour anew, so a reused row keeps nothing of its last record.
 */
using Vantor.Online;

namespace Vantor.UI.Widgets;

/// <summary>One place on the records card.</summary>
public sealed class OnlineRecordsRow : Component
{
    [Authored] Graphic plate;
    [Authored] Text rank, driver, result;
    [Authored] Color leaderRowColor = new(1f, 0.749f, 0f), playerRowColor = new(0.349f, 1f, 0.749f);
    [Authored] Color otherRowColor = new(0.349f, 0.851f, 1f);
    [Authored] Color valueColor = new(0.933f, 0.965f, 0.984f);
    [Authored] Color[] podiumColors = [new(1f, 0.749f, 0f), new(0.867f, 0.902f, 0.933f), new(0.878f, 0.541f, 0.235f)];

    static string You => LocalizationService.Get(LocKey.UiOnlineRecordsYou, "YOU");

    public void ShowPlace(BestRecordRow row, string value)
    {
        Show(LocaleFormatting.Integer(row.rank), row.is_me ? You : Handle(row.username), value, row.is_me);
        // These colours must come after Show, which would overwrite them. A player in first place
        // keeps the own plate but still gets the podium colour on the rank.
        if (!row.is_me && row.rank == 1) plate.Color = leaderRowColor;
        if (row.rank >= 1 && row.rank <= podiumColors.Length) rank.Color = podiumColors[row.rank - 1];
    }

    /// <summary>The player's place, when it lies below the top rows.</summary>
    public void ShowOwn(long place, string value) => Show("#" + LocaleFormatting.Integer(place), You, value, own: true);

    /// <summary>
    /// "anna#12" becomes "ANNA". A mark at the very start cuts nothing, so the name is not left
    /// empty.
    /// </summary>
    static string Handle(string? username) =>
        string.IsNullOrEmpty(username) ? "-" : (username.IndexOf('#') is > 0 and int mark ? username[..mark] : username).ToUpperInvariant();

    void Show(string place, string name, string value, bool own)
    {
        (rank.Value, result.Value, plate.Color) = (place, value, own ? playerRowColor : otherRowColor);
        UserTextFont.Apply(driver, name);
        rank.Color = driver.Color = result.Color = own ? playerRowColor : valueColor;
    }
}
