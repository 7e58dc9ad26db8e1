using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Vantor.Online;

/// <summary>What came back; without a status nothing did, and <paramref name="Error"/> says why.</summary>
/// <param name="Text">The body, unless it is a file.</param>
public readonly record struct HttpAnswer(int Status, byte[] Body, string? Error, string Text = "");

/// <summary>The way to one server: finds its address, and sends to that origin and no other.</summary>
public sealed class ServerLink : IDisposable
{
    const string AddressVaultKey = "server_address";
    const int LargestAnswer = 32 << 20;

    // An older connection may have died unnoticed, while the computer slept or found another network, and would swallow the next request.
    static readonly TimeSpan longestIdle = TimeSpan.FromSeconds(5);

    readonly PrivateServer? privateServer;
    bool remembers;
    HttpClient? http;

    ServerLink(ServerAddress? address, PrivateServer? privateServer = null) => (Address, this.privateServer) = (address, privateServer);

    public ServerAddress? Address { get; private set; }

    /// <summary>Requests wait while this is true.</summary>
    public bool IsPreparing { get; private set; } = true;

    /// <summary>The game runs it for itself, and nobody else plays there.</summary>
    public bool IsPrivate => privateServer != null;

    /// <summary>A server on this computer needs no network.</summary>
    public bool IsLocal => privateServer != null || Address?.IsLoopback == true;

    /// <summary>Goes between the client and the network; tests put faults in with it.</summary>
    public DelegatingHandler? Interceptor { get; set; }

    /// <summary>Chooses this server, for this launch and the next.</summary>
    public static ServerLink To(ServerAddress address)
    {
        if (!ServerScope.IsPrivate && !ServerScope.IsNoted) Recall();
        ServerScope.Choose(address);
        return new ServerLink(address) { remembers = true };
    }

    public static ServerLink To(PrivateServer server)
    {
        ServerScope.Current = ServerScope.Private;
        return new ServerLink(null, server);
    }

    /// <summary>The server chosen in an earlier launch, whose key lies in the vault.</summary>
    public static ServerLink ToRemembered() => new(null);

    /// <summary>Starts the private server, anew if it has died, or fetches the address from the vault.</summary>
    public IEnumerator Prepare()
    {
        if (privateServer is { ProcessId: 0 })
        {
            IsPreparing = true;
            Task<ServerAddress?> starting = privateServer.Start();
            yield return starting;
            Address = starting.Result;
        }
        else if (remembers)
        {
            yield return SupabaseCredentialVault.Open();
            remembers = !RememberAddress();
        }
        else if (Address == null && privateServer == null)
        {
            yield return SupabaseCredentialVault.Open();
            Address = Recall();
        }
        IsPreparing = false;
    }

    /// <summary>Keeps the address of a chosen server in the vault, for the next launch. False if the vault takes nothing.</summary>
    public bool RememberAddress() => IsPrivate || Address == null || SupabaseCredentialVault.TryWrite(AddressVaultKey, Address.Text);

    /// <summary>Whether a path, or a whole address, stays on this server.</summary>
    public bool Owns(string? path) => path != null && (path.StartsWith('/') || Address != null && path.StartsWith(Address.Origin + "/"));

    public string UrlOf(string path) => path.StartsWith('/') ? Address?.Origin + path : path;

    /// <summary>Runs on another thread and never throws.</summary>
    public Task<HttpAnswer> Send(NetRequest request, string[] headers)
    {
        if (Address == null) return Task.FromResult(new HttpAnswer(0, [], "the server has no address"));
        string url = UrlOf(request.Path);
        return Task.Run(async () =>
        {
            try
            {
                using var timeout = new CancellationTokenSource();
                Task<HttpAnswer> answer = Ask(url, request, headers, timeout.Token);
                if (!await Patience.Outlasts(answer, TimeSpan.FromSeconds(request.TimeoutSeconds))) timeout.Cancel();
                return await answer;
            }
            catch (Exception exception)
            {
                return new HttpAnswer(
                    0, [], exception is OperationCanceledException ? "Request timeout" : exception.GetBaseException().Message);
            }
        });
    }

    /// <summary>The chosen server's address, from the vault.</summary>
    static ServerAddress? Recall()
    {
        SupabaseCredentialVault.TryRead(AddressVaultKey, out string text);
        if (ServerAddress.Parse(text) is not { } address) return null;
        ServerScope.Note(address);
        return address;
    }

    async Task<HttpAnswer> Ask(string url, NetRequest request, string[] headers, CancellationToken cancel)
    {
        using var message = new HttpRequestMessage(new HttpMethod(request.Method), url);
        if (request.Body != null) message.Content = new ByteArrayContent(request.Body) { Headers = { ContentType = new(request.ContentType) } };
        for (int i = 0; i + 1 < headers.Length; i += 2) message.Headers.Add(headers[i], headers[i + 1]);
        using HttpResponseMessage response = await Client().SendAsync(message, cancel);
        byte[] body = await response.Content.ReadAsByteArrayAsync(cancel);
        string text = request.BinaryResponse && response.IsSuccessStatusCode ? "" : Encoding.UTF8.GetString(body);
        return new HttpAnswer((int)response.StatusCode, body, response.ReasonPhrase, text);
    }

    public void Dispose()
    {
        lock (this) http?.Dispose();
        privateServer?.Dispose();
    }

    HttpClient Client()
    {
        lock (this) return http ??= new HttpClient(NewHandler())
        {
            MaxResponseContentBufferSize = LargestAnswer,
            Timeout = Timeout.InfiniteTimeSpan,    // each request has its own
        };
    }

    HttpMessageHandler NewHandler()
    {
        var handler = new SocketsHttpHandler
        {
            AllowAutoRedirect = false,
            UseCookies = false,
            UseProxy = !IsLocal,
            PooledConnectionIdleTimeout = longestIdle,
        };
        if (Address?.Pin is { Length: > 0 } pin)
        {
            handler.SslOptions.RemoteCertificateValidationCallback = (_, certificate, _, _) =>
                certificate is X509Certificate2 shown && ServerAddress.PinOf(shown) == pin;
        }
        if (Interceptor == null) return handler;
        Interceptor.InnerHandler = handler;
        return Interceptor;
    }
}
