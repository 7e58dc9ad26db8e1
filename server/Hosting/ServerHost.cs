/*
 * Runs a Backend behind a Kestrel listener for as long as the object lives. The constructor does
 * all the starting: it leads connections through a Doorman and then optional TLS, gives the
 * requests to one Gateway, waits until the port is bound, and only then sets up the relay and the
 * sweep. Dispose goes the other way, from the sweep through the relay to the web application.
 */
using System.Data.Common;
using System.Net;
using System.Security.Cryptography.X509Certificates;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;

namespace Vantor.Server;

/// <summary>A backend that listens.</summary>
public sealed class ServerHost : IDisposable
{
    readonly WebApplication app;
    readonly Timer sweeper;
    readonly Relay relay;

    /// <param name="port">0 for any free one.</param>
    /// <param name="certificate">Null for plain HTTP, which games speak only to their own computer.</param>
    public ServerHost(Backend backend, string key, IPAddress address, int port, X509Certificate2Collection? certificate = null)
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new() { ContentRootPath = backend.Folder });
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxConcurrentConnections = 4096;
            var doorman = new Doorman(peer => peer.ToString() == backend.Settings.TrustedProxy);
            kestrel.Listen(address, port, listener =>
            {
                // Comes before UseHttps, so the doorman has a connection before its TLS handshake
                // begins.
                listener.Use(next => connection => doorman.Receive(connection, next));
                if (certificate != null) listener.UseHttps(new Microsoft.AspNetCore.Server.Kestrel.Https.HttpsConnectionAdapterOptions
                {
                    ServerCertificate = certificate[0],
                    ServerCertificateChain = [.. certificate.Skip(1)],
                });
            });
        });
        app = builder.Build();
        var gateway = new Gateway(backend, key);
        app.Run(gateway.Handle);
        app.StartAsync().GetAwaiter().GetResult();
        // With port 0 the system picks one during the start, so the real number is read back from
        // the bound address.
        Port = new Uri(app.Urls.First()).Port;
        // Needs the bound port, hence after the start. A private backend gets no relay, and the
        // field stays null.
        if (!backend.IsPrivate) backend.Rooms.Relay = relay = new Relay(backend.Rooms, () => backend.Now, address, Port);
        if (relay != null && relay.Port != Port)
            Journal.Note($"UDP port {Port} is taken: two-player races need UDP port {relay.Port} to be open instead.");
        sweeper = new Timer(_ => Sweep(backend, gateway), null, TimeSpan.FromMinutes(1), TimeSpan.FromHours(1));
    }

    public int Port { get; }

    /// <summary>Cancelled by Ctrl+C, or when the system asks the program to end.</summary>
    public CancellationToken Stopping => app.Lifetime.ApplicationStopping;

    public void Dispose()
    {
        // Unlike a plain Dispose, this waits for a sweep that is still running, so none can meet a
        // relay or an application that is already gone.
        sweeper.DisposeAsync().AsTask().GetAwaiter().GetResult();
        relay?.Dispose();
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(3));
        app.StopAsync(patience.Token).GetAwaiter().GetResult();
        ((IDisposable)app).Dispose();
    }

    /// <summary>
    /// An exception that leaves a timer's callback ends the process, so a database error is only
    /// noted, and the next hourly run is the new try.
    /// </summary>
    static void Sweep(Backend backend, Gateway gateway)
    {
        gateway.Sweep();
        try
        {
            backend.Sweep();
        }
        catch (DbException exception)
        {
            Journal.Note($"The sweep failed and will be tried again: {exception.Message}");
        }
    }
}
