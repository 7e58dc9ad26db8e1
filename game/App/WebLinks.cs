using System.ComponentModel;
using System.Diagnostics;

namespace Vantor.App;

/// <summary>The game's pages on the web. One without an address is not offered.</summary>
public sealed class WebLinks : Asset
{
    public string terms = "", privacy = "", community = "";

    public static WebLinks Current => Assets.Load<WebLinks>("Legal/WebLinks") ?? new WebLinks();

    /// <summary>Only HTTPS addresses count, since the system would run anything else that it is handed.</summary>
    public static bool IsSet([NotNullWhen(true)] string? address) => Uri.TryCreate(address, UriKind.Absolute, out Uri? page) && page.Scheme == Uri.UriSchemeHttps;

    /// <summary>Opens a page in the system's browser.</summary>
    public static bool Open(string? address)
    {
        if (!IsSet(address)) return false;
        try
        {
            Process.Start(new ProcessStartInfo(new Uri(address).AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Win32Exception exception)
        {
            Log.Warning($"[WebLinks] {address} could not be opened. {exception.Message}");
            return false;
        }
    }
}
