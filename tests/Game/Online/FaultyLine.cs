using System.Collections.Concurrent;
using System.Net;

namespace Vantor.Tests.Online;

/// <summary>Lies between the client and the server: notes each call, and spoils those that a test names.</summary>
public sealed class FaultyLine
{
    readonly List<Fault> faults = [];

    /// <summary>Each call's path, and for a submission its body too.</summary>
    public ConcurrentQueue<string> Calls { get; } = [];

    public int Count(string what) => Calls.Count(call => call.Contains(what));

    /// <summary>The server does its work, but the game never hears of it.</summary>
    public void LoseAnswer(string what) => Add(new(what, null, null) { Left = 1 });

    /// <summary>The game gets this in place of the server's answer.</summary>
    public void Answer(string what, int status, string body = "{}", int times = 1) => Add(new(what, status, body) { Left = times });

    /// <summary>The server does its work, but the game hears of it only after this.</summary>
    public void HoldAnswer(string what, Task until) => Add(new(what, null, null) { Left = 1, Until = until });

    public DelegatingHandler NewHandler() => new Handler(this);

    void Add(Fault fault)
    {
        lock (faults) faults.Add(fault);
    }

    Fault Take(string call)
    {
        Calls.Enqueue(call);
        lock (faults) return faults.Find(fault => call.Contains(fault.What) && fault.Left-- > 0);
    }

    sealed record Fault(string What, int? Status, string Body)
    {
        public int Left;
        public Task Until;
    }

    sealed class Handler(FaultyLine line) : DelegatingHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            string call = $"{request.Method} {request.RequestUri.AbsolutePath}";
            if (call.EndsWith("submit-result")) call += await request.Content.ReadAsStringAsync(cancel);
            Fault fault = line.Take(call);
            if (fault?.Status is { } status)
                return new HttpResponseMessage((HttpStatusCode)status) { Content = new StringContent(fault.Body) };
            HttpResponseMessage response = await base.SendAsync(request, cancel);
            if (fault is { Until: null }) throw new HttpRequestException("The answer was lost.");
            if (fault != null) await fault.Until;
            return response;
        }
    }
}
