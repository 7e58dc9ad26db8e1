/*
 * Gathers counts from the text code and writes them into one report. Callers pass a counter by
 * reference to Increment or TrackLargest, which change it atomically, so several threads may count
 * at once. The Pool counters are fields of their own, apart from the statistics in ArrayPool.
 */
namespace Vantor.Localization.Shaping;

/// <summary>Counters for investigating the text code, and their report. They count only while switched on.</summary>
public static class Diagnostics
{
    /// <summary>
    /// Both must be true for anything to be counted; as CountersEnabled starts true, setting
    /// Enabled is enough.
    /// </summary>
    public static bool Enabled, CountersEnabled = true;

    public static int TextProcessor_ProcessCount, TextProcessor_EnsureShapingCount, TextProcessor_DoFullShapingCount;
    public static int Buffers_InstanceCount, Buffers_RentCount;
    public static int Bidi_ProcessCount, Bidi_BuildIsoRunSeqCount, Bidi_BuildIsoRunSeqForParagraphCount;
    public static int Pool_TotalRents, Pool_PoolHits, Pool_PoolMisses, Pool_SharedHits, Pool_TotalReturns;
    public static int Pool_ReturnRejectedTooLarge, Pool_ReturnRejectedWrongSize, Pool_ReturnRejectedPoolFull;
    public static int Pool_CumulativeRents, Pool_CumulativeReturns, Pool_CumulativeAllocations, Pool_LargestRentRequested;

    /// <summary>
    /// Hits of both kinds as a share of all rents: 6 and 2 out of 10 give 80. No rents give 0,
    /// which avoids dividing by zero.
    /// </summary>
    static float PoolEfficiency => Pool_TotalRents < 1 ? 0f : (Pool_PoolHits + Pool_SharedHits) * 100f / Pool_TotalRents;

    public static void Increment(ref int counter)
    {
        if (Enabled && CountersEnabled) Interlocked.Increment(ref counter);
    }

    public static void TrackLargest(ref int counter, int value)
    {
        if (!Enabled || !CountersEnabled) return;
        // Tries again when another thread was faster: for value 9 over 5, a 7 stored in between
        // fails the exchange and the loop goes on, while a 12 ends it. The counter is never
        // lowered.
        for (int seen = counter; seen < value; seen = counter) Interlocked.CompareExchange(ref counter, value, seen);
    }

    public static void ResetAllCounters()
    {
        // Finds the counters by reflection, so a new public static int is reset without being
        // listed here. The switches are bool and keep their values. A public int constant would be
        // picked up too, and setting it would throw.
        foreach (var counter in typeof(Diagnostics).GetFields().Where(field => field.FieldType == typeof(int))) counter.SetValue(null, 0);
    }

    public static void LogReport() => Log.Info(GetReport());

    /// <summary>
    /// Line endings are made the same whatever the source file uses.
    /// </summary>
    public static string GetReport() => $"""
        === Debug Report ===

            TextProcessor:
              Process calls: {TextProcessor_ProcessCount}
              EnsureShaping calls: {TextProcessor_EnsureShapingCount}
              DoFullShaping calls: {TextProcessor_DoFullShapingCount}

            Buffers:
              Instances: {Buffers_InstanceCount}
              Rent calls: {Buffers_RentCount}

            BidiEngine:
              Process calls: {Bidi_ProcessCount}
              BuildIsoRunSeq calls: {Bidi_BuildIsoRunSeqCount}
              BuildIsoRunSeqForParagraph calls: {Bidi_BuildIsoRunSeqForParagraphCount}

            ArrayPool:
              Total rents: {Pool_TotalRents}
              Pool hits: {Pool_PoolHits}
              Pool misses: {Pool_PoolMisses}
              Shared hits: {Pool_SharedHits}
              Total returns: {Pool_TotalReturns}
              Rejected (too large): {Pool_ReturnRejectedTooLarge}
              Rejected (wrong size): {Pool_ReturnRejectedWrongSize}
              Rejected (pool full): {Pool_ReturnRejectedPoolFull}
              Cumulative rents: {Pool_CumulativeRents}
              Cumulative returns: {Pool_CumulativeReturns}
              Cumulative allocations: {Pool_CumulativeAllocations}
              Largest rent requested: {Pool_LargestRentRequested}

            Pool efficiency: {PoolEfficiency:F1}%
        """.ReplaceLineEndings("\r\n") + "\r\n    ";
}
