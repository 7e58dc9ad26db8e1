/*
 * Answers a browser's GET for a few fixed paths with small HTML pages. Gateway.Handle asks TryShow
 * first: true means that the response is written and the call is over, false that the response is
 * untouched and the call goes on to the key check. The pages are shown without a key, and so they
 * use only fixed text and the query.
 */
using System.Net;
using Microsoft.AspNetCore.Http;

namespace Vantor.Server;

/// <summary>What a browser shows for an invite link, and what this server stores.</summary>
public static class Pages
{
    /// <summary>
    /// The two hours rest on the longest limiter window in Gateway, one hour, and on the hourly
    /// sweep in ServerHost. Whoever changes either must look at this text too.
    /// </summary>
    const string Privacy = """
        <h1>What this server stores</h1>
        <p>Your driver name, the country and region that your game names, your profile card, badges and showcase car, the times, scores
        and ghosts that you publish, your daily and ranked results, and your friends, blocks and reports. Other players see your name,
        card, records and ghosts.</p>
        <p>Sign-in tokens and your device's secret are kept only as hashes. Your network address is only held in memory: for two hours at
        most, to slow down floods, and while you are in a two-player race. Analytics and crash reports never leave your computer.</p>
        <p>Deleting your account in the game removes all of it at once.</p>
        """;

    public static async Task<bool> TryShow(HttpContext http)
    {
        // A '#' would start the address's fragment, which browsers do not send, so a hyphen stands
        // for it: "Max-1234" is shown as "Max#1234". The cut to 32 characters comes before the
        // encoding, so it cannot split an HTML entity.
        string Shown(string name) => WebUtility.HtmlEncode(string.Concat($"{http.Request.Query[name]}".Replace('-', '#').Take(32)));
        // Without its trailing slashes "/friend/" equals "/friend", and the root becomes the empty
        // text.
        string? body = !HttpMethods.IsGet(http.Request.Method) ? null : http.Request.Path.Value!.TrimEnd('/') switch
        {
            // What ./serve prints looks like a page's address, and is tried in a browser.
            "" => "<p>A Vantor server. To race here, start the game with this page's whole address, in quotes:</p><h1>./play --server 'ADDRESS'</h1>",
            "/friend" => $"<p>Add this driver under Friends in Vantor, or drop this link on the game's window.</p><h1>{Shown("name")}</h1>",
            "/lobby" => $"<p>Join with this code in Vantor, or drop this link on the game's window.</p><h1>{Shown("code")}</h1>",
            "/privacypolicy" => Privacy,
            _ => null,
        };
        if (body == null) return false;
        http.Response.ContentType = "text/html; charset=utf-8";
        // Lets the page load and run nothing; inline styles stay allowed because the body tag has
        // one.
        http.Response.Headers.ContentSecurityPolicy = "default-src 'none'; style-src 'unsafe-inline'";
        await http.Response.WriteAsync($"""
            <!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>Vantor</title>
            <body style="max-width: 36em; margin: 4em auto; padding: 0 1em; font: 18px/1.5 sans-serif; color: #eef; background: #10121c">
            {body}</body></html>
            """);
        return true;
    }
}
