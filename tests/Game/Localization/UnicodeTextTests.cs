/*
 * Covers the Unicode data and the text algorithms built on it, then the array pools and diagnostic
 * counters beneath them. The data tests pack a tiny blob with UnicodeRecipe and load it through
 * UnicodeDataProvider, while the algorithm tests feed code points to the breakers, the script
 * analyzer and the bidi engine. The pools and counters are static, so each pool test uses an
 * element type of its own and the counter tests reset what they set.
 */
using Vantor.Bakery.Unicode;
using Vantor.Localization.Shaping;

namespace Vantor.Tests.Localization;

public sealed class UnicodeTextTests : SceneTest
{
    /// <summary>
    /// Takes UTF-16 units one by one, so it suits only text without surrogate pairs.
    /// </summary>
    static int[] Codes(string text) => [.. text.Select(unit => (int)unit)];

    static byte[] SmallBlob() => UnicodeRecipe.Pack("""
        [GeneralCategory]
        0041..005A Lu
        [ScriptExtensions]
        0030..0030 Latin Greek Arabic Han
        0031..0031 Thai
        """, (_, fault) => Assert.Fail(fault));

    [Fact]
    public void WhatTheDataLeavesOutIsUnassigned()
    {
        var data = new UnicodeDataProvider(SmallBlob());
        Assert.Equal(GeneralCategory.Lu, data.GetGeneralCategory('A'));
        // Gaps in the data and numbers outside Unicode, below zero or past 0x10FFFF, get the same
        // answer as unassigned characters instead of an exception.
        Assert.All((int[])[0x378, 0x50000, -1, 0x110000], code => Assert.Equal(GeneralCategory.Cn, data.GetGeneralCategory(code)));
        Assert.Equal((true, true), (data.HasScriptExtension('0', UnicodeScript.Han), data.HasScriptExtension('1', UnicodeScript.Thai)));
        Assert.Equal('(', data.GetBidiMirroringGlyph('('));
    }

    [Fact]
    public void ADamagedBlobLoadsOrIsRefusedPlainly()
    {
        byte[] sound = SmallBlob();
        for (int at = 0; at < sound.Length; at++)
        {
            // Every shorter prefix, the empty one included, must be refused as ended too soon.
            // With one byte overwritten the blob may still load, but if it is refused, only the
            // two named exceptions will do.
            Assert.Throws<EndOfStreamException>(() => new UnicodeDataProvider(sound[..at]));
            Exception refusal = Record.Exception(() => new UnicodeDataProvider([.. sound[..at], 0xFF, .. sound[(at + 1)..]]));
            Assert.True(refusal is null or EndOfStreamException or InvalidDataException, $"byte {at}: {refusal}");
        }
    }

    [Theory]
    [InlineData("a\u2010b", "..o!")]
    [InlineData("\u2010b", "..!")]
    [InlineData("a \u2013\u05D0", "..o.!")]
    [InlineData("\u05D0\u05BEa", "...!")]
    [InlineData("\u05D0\u05BE\u05D1", "..o!")]
    [InlineData("a\u2010\u00A0b", "..o.!")]
    public void UnambiguousHyphensBreakLikeHyphens(string text, string breaks) =>
        Assert.Equal(breaks, string.Concat(new LineBreakAlgorithm().GetBreakOpportunities(Codes(text)).Select(type => ".o!"[(int)type])));

    [Fact]
    public void NeutralsTakeTheScriptOfTheirNeighboursButNotAcrossAnUnknown()
    {
        var scripts = new UnicodeScript[6];
        // The digit has no script before it and takes Greek from the letter after it; the comma
        // takes it from the letter before. The space follows the unassigned U+0378 and so takes
        // Han from what comes next.
        new ScriptAnalyzer().Analyze(Codes("1α,\u0378 中"), scripts);
        Assert.Equal("Greek Greek Greek Unknown Han Han", string.Join(' ', scripts));
    }

    [Fact]
    public void HostileTextGetsASoundAnswer()
    {
        int[] text = [.. Enumerable.Repeat(UnicodeData.RightToLeftEmbedding, 200), 'a', 0xD800, -5, 0x110000, .. Enumerable.Repeat('(', 70)];
        // Index 200 is the "a" behind 200 embeddings. They stop at the deepest level, which is
        // odd, and a left-to-right letter there rises by one.
        Assert.Equal(BidiEngine.MaxExplicitLevel + 1, new BidiEngine().Process(text, BidiParagraphDirection.Auto).levels[200]);
        // Sorted, the visual order must give each index exactly once.
        Assert.Equal(Enumerable.Range(0, text.Length), new BidiEngine().GetVisualOrder(text, BidiParagraphDirection.Auto).Order());
        Assert.Equal(text.Length, new GraphemeBreaker(UnicodeData.Provider).CountGraphemeClusters(text));
        Assert.Equal(LineBreakType.Mandatory, new LineBreakAlgorithm().GetBreakOpportunities(text)[^1]);
    }

    [Fact]
    public void WarmSegmentingAllocatesNothing()
    {
        Action segment = UnicodeBench.Segmenting();
        // The first run may still allocate what later runs reuse; only the second is measured.
        segment();
        Assert.Equal(0, AllocatedBy(segment));
    }

    [Fact]
    public void APooledListGrowsInOrderAndGivesItsArrayBack()
    {
        var list = new PooledList<short>();
        for (short value = 0; value < 40; value++) list.Add(value);
        list.Insert(0, -1);
        // The list holds -1 and then 0 to 39, so removing 36 from index 3 takes out 2 to 37.
        // RemoveAt at Count lies past the end and changes nothing.
        list.RemoveRange(3, 36);
        list.RemoveAt(list.Count);
        Assert.Equal([-1, 0, 1, 38, 39], list);

        list.Return();
        // The 41 values had grown the array to 64, the size that a request for 33 also gets.
        // Finding 38 at index 3 shows that it is the same array, handed back with its contents.
        Assert.Equal(38, ArrayPool<short>.Rent(33)[3]);
        // Sizes rise to the next power of two, from 32 up to 65,536; a larger request gets exactly
        // its own length.
        Assert.Equal([32, 32, 64, 65_536, 65_537], ((int[])[-5, 32, 33, 65_536, 65_537]).Select(size => ArrayPool<long>.Rent(size).Length));
    }

    [Fact]
    public void WhoeverInvestigatesThePoolsHearsOfThemAndEmptiesThem()
    {
        List<bool> hasCached = [];
        PoolStats.Register(() => hasCached.Add(ArrayPool<double>.GetStats().Contains("[64]: ThreadLocal=1 Shared=0")));
        PoolStats.RegisterReset(ArrayPool<double>.Clear);
        ArrayPool<double>.Return(ArrayPool<double>.Rent(64));
        PoolStats.LogAll();
        PoolStats.ResetAll();
        PoolStats.LogAll();
        Assert.Equal([true, false], hasCached);
    }

    /// <summary>
    /// The first and last LogAll meet zero counters and write nothing, hence the single entry.
    /// Active is the cumulative rents less the returns, 5 - 4 = 1.
    /// </summary>
    [Fact]
    public void APoolReportsWhatWasCountedAndIsSilentBefore()
    {
        using var log = new LogCapture();
        PoolStats.Register(ArrayPool<ulong>.LogStats);
        PoolStats.RegisterReset(ArrayPool<ulong>.ResetStats);
        PoolStats.LogAll();
        (ArrayPool<ulong>.totalRents, ArrayPool<ulong>.poolHits, ArrayPool<ulong>.cumulativeRents) = (5, 3, 5);
        (ArrayPool<ulong>.totalReturns, ArrayPool<ulong>.cumulativeReturns, ArrayPool<ulong>.returnRejectedWrongSize) = (4, 4, 1);
        PoolStats.LogAll();
        PoolStats.ResetAll();
        PoolStats.LogAll();
        Assert.Equal("[Pool<UInt64>] Rents:5 Hits:3 SharedHits:0 Misses:0 | Returns:4 Active:1 | Rejected: TooLarge:0 WrongSize:1 PoolFull:0",
            Assert.Single(log.Entries, entry => entry.Text.StartsWith("[Pool<")).Text);
    }

    [Fact]
    public void DiagnosticsCountOnlyWhileSwitchedOn()
    {
        // Tracked while switched off, the 8 must leave no trace. One hit over the 2 tracked later
        // gives 50%; with the 8 it would be 12.5%.
        Diagnostics.TrackLargest(ref Diagnostics.Pool_TotalRents, 8);
        Diagnostics.Enabled = true;
        Diagnostics.TrackLargest(ref Diagnostics.Pool_TotalRents, 2);
        Diagnostics.Increment(ref Diagnostics.Pool_PoolHits);
        Diagnostics.Enabled = false;
        Assert.EndsWith("    Pool efficiency: 50.0%\r\n    ", Diagnostics.GetReport());
        Diagnostics.ResetAllCounters();
        Assert.Contains("Total rents: 0\r\n", Diagnostics.GetReport());
    }
}
