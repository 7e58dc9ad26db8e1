/*
 * Shows the third-party notices as a chain of popups, starting at a summary on page 0. The text
 * asset is split into titled pages on first use and kept in a static field, and the turn buttons
 * reopen OpenLicences with a neighbouring page number.
 */
using Vantor.App;
using Vantor.UI.Popups;

namespace Vantor.UI.FrontEnd;

// The legal notices: a summary, and behind it the full texts page by page.
public sealed partial class MainMenuScreenView
{
    const string NoticesResource = "Legal/ThirdPartyNotices", NoticesPageMarker = "@@page ";

    static (string Title, string Body)[] notices;

    public static string TermsUrl => WebLinks.Current.terms;

    public static void ShowThirdPartyNotices() => OpenLicences(0);

    public static (string Title, string Body)[] SplitNotices(string text) =>
    [
        .. text.Split(NoticesPageMarker, StringSplitOptions.RemoveEmptyEntries)
            .Select(page => page.Split('\n', 2))
            .Select(parts => (parts[0].Trim(), parts.Length > 1 ? parts[1].TrimEnd() : "")),
    ];

    static bool LoadNotices()
    {
        // Null means not yet loaded and an empty array means loaded without result, so a missing
        // asset is looked up and warned about once.
        if (notices != null) return notices.Length > 0;
        notices = SplitNotices(Assets.Load<DataAsset>(NoticesResource)?.Text ?? "");
        if (notices.Length == 0) Log.Warning($"[Settings] Third-party notices missing: {NoticesResource}");
        return notices.Length > 0;
    }

    static void OpenLicences(int page)
    {
        if (!LoadNotices()) return;
        (string title, string body) = notices[page];
        List<PopupButtonDefinition> buttons =
            [page == 0 ? new("Close", style: PopupButtonStyle.Cancel) : TurnTo(page - 1, "Back", PopupButtonStyle.Cancel)];
        if (page + 1 < notices.Length) buttons.Add(TurnTo(page + 1, page == 0 ? "Full text" : "Next", PopupButtonStyle.Act));
        // The summary is not counted: with four entries, page 2 reads "2/3". The noparse tag keeps
        // angle brackets in licence texts from being read as markup.
        if (page > 0)
            (title, body) = ($"{title} {page}/{notices.Length - 1}", $"<align=left><size=88%><noparse>{body}</noparse></size></align>");
        // The default is the last button, which leads onward until the final page, where Back or
        // Close is the one left. Index 0 holds Close or Back on every page.
        PopupService.Instance.Show(new PopupRequest(title, body, buttons, defaultButtonIndex: buttons.Count - 1) { BackButtonIndex = 0 });
    }

    static PopupButtonDefinition TurnTo(int page, string label, PopupButtonStyle style) =>
        new(label, _ => OpenLicences(page), style: style);
}
