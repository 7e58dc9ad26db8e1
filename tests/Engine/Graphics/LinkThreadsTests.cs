/*
 * Checks that Hurry puts a waiting task before those queued earlier. Blocked tasks first occupy
 * the threads, so that all three entries are still waiting when Hurry is called.
 */
namespace Vantor.Engine.Tests;

public class LinkThreadsTests
{
    /// <summary>
    /// Must not be lower than the number of threads that LinkThreads runs, or a free one would take
    /// "early" at once.
    /// </summary>
    const int MostThreads = 3;

    [Fact]
    public async Task WhatIsNeededNextIsDoneBeforeAllThatWaited()
    {
        LinkThreads threads = LinkThreads.All;
        Assert.True(threads.CanHelp);
        using var gate = new SemaphoreSlim(0);
        Task[] busy = [.. Enumerable.Range(0, MostThreads).Select(_ => new Task(gate.Wait))];
        var order = new List<string>();
        Task Entry(string name) => new(() => { lock (order) order.Add(name); });
        Task early = Entry("early"), late = Entry("late"), next = Entry("next");
        foreach (Task task in (Task[])[.. busy, early, late, next]) task.Start(threads);
        threads.Hurry(next);

        // A single thread goes on, and the others once it is through.
        gate.Release();
        await next;
        gate.Release(MostThreads);
        await Task.WhenAll([.. busy, early, late, next]);

        Assert.Equal("next", order[0]);
        Assert.Equal(3, order.Count);
    }
}
