using System.Diagnostics;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Vantor.Server;

/// <summary>
/// Takes in what callers send. Only so much is under way at once, in all and for each login and address, and whatever stands still
/// or takes longer than the game itself would wait is let go.
/// </summary>
public sealed class Intake
{
    const long MostForAll = 128 << 20, MostForEach = 16 << 20;
    const int Block = 64 << 10;

    static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(10), LongestInAll = TimeSpan.FromMinutes(1);

    readonly Dictionary<string, long> underWay = [];

    /// <summary>Makes room for a request's body until the answer is there.</summary>
    public IDisposable MakeRoom(HttpRequest request, int largest, string? login, string address)
    {
        bool hasBody = request.HttpContext.Features.Get<IHttpRequestBodyDetectionFeature>()?.CanHaveBody != false;
        long size = request.ContentLength ?? (hasBody ? largest : 0);
        var room = new Room(this, size, size == 0 ? [] : login == null ? ["", address] : ["", address, login]);
        lock (underWay)
        {
            if (room.Shares.Any(share => underWay.GetValueOrDefault(share) + room.Size > (share == "" ? MostForAll : MostForEach)))
                throw Refusal.RateLimited;
            foreach (string share in room.Shares) underWay[share] = underWay.GetValueOrDefault(share) + room.Size;
        }
        return room;
    }

    public static async Task<byte[]> Read(HttpRequest request, int largest)
    {
        long start = Stopwatch.GetTimestamp();
        using var patience = new CancellationTokenSource();
        using var body = new MemoryStream((int)(request.ContentLength ?? 0));
        byte[] block = new byte[Math.Min(request.ContentLength ?? Block, Block)];
        while (true)
        {
            patience.CancelAfter(LongestPause);
            int read = await request.Body.ReadAsync(block, patience.Token);
            if (read == 0) return body.Length == body.Capacity ? body.GetBuffer() : body.ToArray();
            if (body.Length + read > largest) throw Refusal.TooLarge;
            if (Stopwatch.GetElapsedTime(start) > LongestInAll) throw new OperationCanceledException();
            body.Write(block, 0, read);
        }
    }

    sealed record Room(Intake Intake, long Size, string[] Shares) : IDisposable
    {
        public void Dispose()
        {
            lock (Intake.underWay)
            {
                foreach (string share in Shares)
                    if ((Intake.underWay[share] -= Size) == 0) Intake.underWay.Remove(share);
            }
        }
    }
}
