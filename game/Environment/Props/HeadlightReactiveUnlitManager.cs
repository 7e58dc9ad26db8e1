/*
 * Spreads the beam checks of all registered props over the frames and moves the fades of those
 * whose target changed. Props register when they are enabled, and the first one to find no living
 * manager makes its node. Each frame OnFrame first advances the fading props, then evaluates as
 * many others as its credit allows, going round the list. The static lists and the one instance
 * belong together, so a reset of the game loop clears them all.
 */
namespace Vantor.Environment;

/// <summary>Asks each reactive prop ten times a second, in turn, what it should show, and fades those that changed.</summary>
public sealed class HeadlightReactiveUnlitManager : Component
{
    const int EvaluationsPerSecond = 10;
    const float LongestFrame = 0.1f;

    static readonly List<HeadlightReactiveUnlit> instances = [];
    /// <summary>
    /// Where each prop stands in instances. The two must change together, so that Unregister can
    /// find a place without a search.
    /// </summary>
    static readonly Dictionary<HeadlightReactiveUnlit, int> instanceIndices = [];
    static readonly List<HeadlightReactiveUnlit> fading = [];
    static readonly HashSet<HeadlightReactiveUnlit> fadingSet = [];
    static HeadlightReactiveUnlitManager? instance;

    int nextEvaluationIndex;
    float evaluationCredit;

    static HeadlightReactiveUnlitManager() => GameLoop.Resetting += static () =>
    {
        instances.Clear();
        instanceIndices.Clear();
        fading.Clear();
        fadingSet.Clear();
        instance = null;
    };

    public static int Count => instances.Count;

    public static void Register(HeadlightReactiveUnlit prop)
    {
        if (prop == null || !instanceIndices.TryAdd(prop, instances.Count)) return;
        instances.Add(prop);
        if (instance.IsAlive()) return;
        instance = new Node("HeadlightReactiveUnlitManager").Add<HeadlightReactiveUnlitManager>();
        instance.Node.KeepAcrossScenes();
    }

    public static void Unregister(HeadlightReactiveUnlit prop)
    {
        if (prop == null || !instanceIndices.Remove(prop, out int place)) return;

        // The last one takes the free place.
        var last = instances[^1];
        instances.RemoveAt(instances.Count - 1);
        // With A, B and C, removing A leaves C, B and gives C place 0. If the prop was itself the
        // last, its place is now past the end and nothing may be written there.
        if (last != prop) instanceIndices[instances[place] = last] = place;
        if (fadingSet.Remove(prop)) fading.Remove(prop);
        if (!instance.IsAlive()) return;
        if (place < instance.nextEvaluationIndex) instance.nextEvaluationIndex--;
        if (instance.nextEvaluationIndex >= instances.Count) instance.nextEvaluationIndex = 0;
    }

    protected override void OnFrame()
    {
        // Backwards, so that RemoveAt shifts only entries already visited.
        for (int i = fading.Count - 1; i >= 0; i--)
        {
            if (fading[i] is { IsRunning: true } prop && prop.ManagedAnimate(Time.Frame)) continue;
            fadingSet.Remove(fading[i]);
            fading.RemoveAt(i);
        }

        // With 30 props, a frame of 1/60 s earns 5 evaluations, and a fraction is kept for later
        // frames. The longest frame of 0.1 s earns exactly one full round.
        evaluationCredit += Math.Min(Time.UnscaledFrame, LongestFrame) * instances.Count * EvaluationsPerSecond;
        int due = Math.Min(instances.Count, (int)evaluationCredit);
        evaluationCredit -= due;
        for (; due > 0; due--)
        {
            if (nextEvaluationIndex >= instances.Count) nextEvaluationIndex = 0;
            var prop = instances[nextEvaluationIndex++];
            // Add refuses a prop that is already fading, so it is never listed twice; its running
            // fade follows the new target.
            if (prop.IsRunning && prop.ManagedEvaluate() && fadingSet.Add(prop)) fading.Add(prop);
        }
    }
}
