using Vantor.App;

namespace Vantor.Tests.App;

public class CodeWarmupTests
{
    [Fact]
    public void WhatWasRecordedIsStillThere()
    {
        var (compiled, missed) = CodeWarmup.Compile(Assets.Load<DataAsset>(CodeWarmup.Path).Text);
        Assert.True(missed < compiled / 10, $"{missed} of {compiled + missed} methods are gone: record them again with ./tool code");
    }

    [Fact]
    public void WhatEnumsTakeIsThere()
    {
        var (compiled, missed) = CodeWarmup.Compile(CodeWarmup.EnumLines());
        Assert.True(compiled > 0 && missed == 0, $"{missed} of {compiled + missed} methods are gone");
    }
}
